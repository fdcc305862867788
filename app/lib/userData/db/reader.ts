/**
 * The same database a second time, for questions that join it with the catalogue: they take long, and must not hold up
 * the page. It lags behind the writer by the moment that saving takes.
 */
import { openDatabase, type Connection } from '@platform/sqlite';
import { USER_DB_NAME } from '@app/config/userData';
import { writerDb } from './open';

let reader: Promise<Connection> | null = null;

export function getUserDataReader(): Promise<Connection> {
  if (reader) return reader;
  writerDb();
  const opening = openDatabase(USER_DB_NAME, { readOnly: true });
  reader = opening;
  opening.catch(() => {
    if (reader === opening) reader = null;
  });
  return opening;
}

/** The reader if anybody has asked for it; opens nothing. */
export const peekUserDataReader = (): Promise<Connection> | null => reader;
