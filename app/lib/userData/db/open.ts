/**
 * The user's database in the page: screens read it while they draw, and every write is done when it returns. It opens
 * once. One that is damaged, or that no migration fits, is replaced by a new one with all that can still be read. For
 * any other cause the app goes on without a collection until the next start, and the file stays as it is.
 */
import {
  discardResident,
  inspectResident,
  openResident,
  SqliteError,
  type ResidentDatabase,
} from '@platform/sqlite';
import { USER_DB_NAME } from '@app/config/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { buildOwned } from '../changes';
import { UserDataUnavailableError } from './errors';
import { putBack, rescue } from './rescue';
import { migrate, SCHEMA_SQL } from './schema';

let opened: ResidentDatabase | null | undefined;

/** Null when the database can't be opened. */
export function openUserDataDb(): ResidentDatabase | null {
  if (opened === undefined) opened = openOrReplace();
  return opened;
}

export function writerDb(): ResidentDatabase {
  const database = openUserDataDb();
  if (!database) throw new UserDataUnavailableError();
  return database;
}

/** Rises with every change, here and then in the copy that the joins read. */
export function currentChangeSeq(): number | null {
  const state = openUserDataDb()?.first<{ change_seq: number }>(
    'SELECT change_seq FROM sync_state WHERE id = 1',
  );
  return state?.change_seq ?? null;
}

function openOrReplace(): ResidentDatabase | null {
  try {
    return open();
  } catch (error) {
    recordErrorOnce(error);
    if (!(error instanceof SqliteError && (error.damaged || error.unfit))) return null;
  }
  try {
    return replace();
  } catch (error) {
    recordErrorOnce(error);
    return null;
  }
}

/** The rows that don't fit the new tables are left out: the next sync reads everything again. */
function replace(): ResidentDatabase {
  const rescued = inspectResident(USER_DB_NAME, rescue);
  discardResident(USER_DB_NAME);
  return open((database) => putBack(database, rescued));
}

const open = (fill?: (database: ResidentDatabase) => void): ResidentDatabase =>
  openResident(USER_DB_NAME, {
    setUp(database) {
      database.script(SCHEMA_SQL);
      migrate(database);
      fill?.(database);
      buildOwned(database);
    },
    onTrouble: recordErrorOnce,
  });
