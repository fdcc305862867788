/**
 * The databases that a worker owns, in this process's memory: all connections to a name are one. Tests say
 *
 *     vi.mock('@platform/sqlite', async (original) => ({ ...(await original()), ...(await import('@app/testing/databases')) }));
 */
import type { Connection, Place, Queries, ResidentDatabase } from '@platform/sqlite';
// Past the module that this takes the place of.
import { openTemporary } from '../../platform/sqlite/opening';

const databases = new Map<Place, ResidentDatabase>();
/** How many connections each has. */
const open = new Map<Place, number>();
const count = (place: Place, change: 1 | -1) => open.set(place, (open.get(place) ?? 0) + change);

export async function openDatabase(place: Place, { readOnly = false } = {}): Promise<Connection> {
  if (!databases.has(place)) {
    if (readOnly) throw new Error(`${String(place)} doesn't exist`);
    databases.set(place, await openTemporary());
  }
  const database = databases.get(place)!;
  count(place, 1);
  const queries: Queries = {
    script: async (sql) => database.script(sql),
    run: async (sql, parameters) => database.run(sql, parameters),
    runMany: async (sql, rows) => rows.forEach((parameters) => database.run(sql, parameters)),
    first: async <Found>(sql: string, parameters?: Parameters<Queries['first']>[1]) =>
      database.first<Found>(sql, parameters),
    all: async <Found>(sql: string, parameters?: Parameters<Queries['all']>[1]) =>
      database.all<Found>(sql, parameters),
  };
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
    attach: () => Promise.reject(new Error('Needs files')),
    detach: () => Promise.reject(new Error('Needs files')),
    close: async () => void count(place, -1),
  };
}

export async function deleteDatabase(name: string): Promise<void> {
  if (open.get(name)) throw new Error(`${name} is still open`);
  databases.delete(name);
}
