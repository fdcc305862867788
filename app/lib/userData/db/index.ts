export { USER_DB_NAME } from '@app/config/userData';
export { UserDataUnavailableError } from './errors';
export { currentChangeSeq, openUserDataDb, writerDb } from './open';
export { getUserDataReader, peekUserDataReader } from './reader';
export { write } from './write';
