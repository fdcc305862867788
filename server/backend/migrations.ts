// Brings the database up to date at each start.
import { CannotStart } from '../settings.js';
import type { Transact } from './database.ts';

/** Migrations for what the hosted service has by itself, followed by the app's own, which build on them. */
export const MIGRATIONS: Record<string, string> = {
  ...import.meta.glob<string>('./hosted/*.sql', { query: '?raw', import: 'default', eager: true }),
  ...import.meta.glob<string>('./sql/*.sql', { query: '?raw', import: 'default', eager: true }),
};

/** A lock for servers that start on the same database at the same moment: each waits until the other has migrated. */
const WAIT = `select pg_advisory_xact_lock(hashtextextended('migrations', 0))`;

/** Applies the missing migrations in order, each in a transaction of its own. */
export async function migrate(transact: Transact, migrations = MIGRATIONS) {
  const { rows } = await transact(async (transaction) => {
    await transaction.exec(WAIT);
    await transaction.exec(`
      create schema if not exists migrations;
      create table if not exists migrations.applied (path text primary key, applied_at timestamptz default now());
    `);
    return transaction.query<{ path: string }>('select path from migrations.applied');
  });
  const applied = new Set(rows.map(({ path }) => path));
  const unknown = [...applied].find((path) => !(path in migrations));
  if (unknown) {
    throw new CannotStart(`The backend's data was written by a newer Varnelle (${unknown}): start that one.`);
  }
  for (const [path, sql] of Object.entries(migrations)) {
    if (applied.has(path)) continue;
    try {
      await transact(async (transaction) => {
        await transaction.exec(WAIT);
        const { rows } = await transaction.query('select from migrations.applied where path = $1', [path]);
        if (rows.length) return;
        await transaction.exec(sql);
        await transaction.query('insert into migrations.applied (path) values ($1)', [path]);
      });
    } catch (error) {
      throw new Error(`The migration ${path} failed: ${(error as Error).message}`, { cause: error });
    }
  }
}
