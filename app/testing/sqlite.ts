/** Databases in memory in the place of files: every connection to a name shares one. `attach` is left to the browser. */
import type { Connection, Place, Queries, ResidentDatabase } from '@platform/sqlite';
import { vi } from 'vitest';

/**
 * Where this module is mocked in for the platform's, a plain import would lead back here.
 */
const actual = await vi.importActual<typeof import('@platform/sqlite')>('@platform/sqlite');

export const { openTemporary, SqliteError } = actual;

/**
 * Promises rather than databases, stored before the first await, so that two openings at once
 * share one database.
 */
const databases = new Map<Place, Promise<ResidentDatabase>>();

/** How many connections each has. */
const connections = new Map<Place, number>();
const count = (place: Place, change: 1 | -1) =>
  void connections.set(place, (connections.get(place) ?? 0) + change);

/**
 * Needs every connection closed first; the next opening of the name then starts with an empty
 * database.
 */
export async function deleteDatabase(name: string): Promise<void> {
  if (connections.get(name)) throw new Error(`${name} is still open`);
  databases.delete(name);
}

export async function openDatabase(place: Place): Promise<Connection> {
  const opened = databases.get(place) ?? openTemporary();
  databases.set(place, opened);
  const database = await opened;
  count(place, 1);
  const queries: Queries = {
    script: async (sql) => database.script(sql),
    run: async (sql, parameters) => database.run(sql, parameters),
    // Opens no transaction of its own: if the third row fails, the first two stay, unless the
    // caller wraps it in one.
    runMany: async (sql, rows) => rows.forEach((parameters) => database.run(sql, parameters)),
    first: async (sql, parameters) => database.first(sql, parameters),
    all: async (sql, parameters) => database.all(sql, parameters),
  };
  const unsupported = () => Promise.reject(new Error('Only a browser has other files'));
  return {
    ...queries,
    async transaction(work) {
      // Outside the try, because SQLite refuses a BEGIN inside a transaction, and a rollback then
      // would undo the one already running.
      database.script('BEGIN');
      try {
        const result = await work(queries);
        database.script('COMMIT');
        return result;
      } catch (error) {
        database.script('ROLLBACK');
        throw error;
      }
    },
    attach: unsupported,
    detach: unsupported,
    close: async () => count(place, -1),
  };
}
