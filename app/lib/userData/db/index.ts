export { UserDataUnavailableError } from './errors';
export { currentChangeSeq, openUserDataDb, writerDb } from './open';
export { getUserDataReader, peekUserDataReader } from './reader';
export { write } from './write';
