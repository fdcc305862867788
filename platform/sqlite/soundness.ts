import type { Database } from './engine';
import { readable, SqliteError } from './errors';

const SQLITE_CORRUPT = 11;

/** Reads the whole database and tells whether any part of it is damaged. */
export function damageOf(database: Database): SqliteError | undefined {
  try {
    const verdict = String(database.selectValue('PRAGMA quick_check(1)'));
    return verdict === 'ok' ? undefined : new SqliteError(`SQLITE_CORRUPT: ${verdict}`, SQLITE_CORRUPT);
  } catch (cause) {
    const error = readable(cause);
    if (error instanceof SqliteError && error.damaged) return error;
    throw error;
  }
}
