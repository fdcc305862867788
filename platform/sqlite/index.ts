/**
 * SQLite, in two ways: databases in files that a worker owns (`openDatabase`), and databases in the page's own memory
 * with a durable copy beside those files (`openResident`).
 */
export { deleteDatabase, openDatabase, type Connection, type Queries } from './databases';
export { SqliteError } from './errors';
export type { Place } from './messages';
export {
  discardResident,
  inspectResident,
  openResident,
  openTemporary,
  prepareResident,
  type SetUp,
} from './opening';
export type { ResidentDatabase } from './resident';
export type { Parameters, Row, Value } from './statements';
