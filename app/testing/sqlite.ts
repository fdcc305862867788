/** Databases in memory in the place of files: every connection to a name shares one. `attach` is left to the browser. */
import type { Connection, Place, Queries, ResidentDatabase } from '@platform/sqlite';
import { vi } from 'vitest';

const actual = await vi.importActual<typeof import('@platform/sqlite')>('@platform/sqlite');

export const { openTemporary, SqliteError } = actual;

const databases = new Map<Place, Promise<ResidentDatabase>>();

export const deleteDatabase = async (name: string): Promise<void> => void databases.delete(name);

export async function openDatabase(place: Place): Promise<Connection> {
  const opened = databases.get(place) ?? openTemporary();
  databases.set(place, opened);
  const database = await opened;
  const queries: Queries = {
    script: async (sql) => database.script(sql),
    run: async (sql, parameters) => database.run(sql, parameters),
    runMany: async (sql, rows) => rows.forEach((parameters) => database.run(sql, parameters)),
    first: async (sql, parameters) => database.first(sql, parameters),
    all: async (sql, parameters) => database.all(sql, parameters),
  };
  const unsupported = () => Promise.reject(new Error('Only a browser has other files'));
  return {
    ...queries,
    async transaction(work) {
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
    close: async () => {},
  };
}
