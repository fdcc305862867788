/** Saves what can still be read of a damaged database. */
import type { ResidentDatabase, Row } from '@platform/sqlite';

const TABLES = [
  'sync_state',
  'outbox',
  'collections',
  'collection_items',
  'sales',
  'watchlists',
  'watchlist_items',
];

type Rescued = ReadonlyMap<string, readonly Row[]>;

export const rescue = (database: ResidentDatabase): Rescued =>
  new Map(TABLES.map((table) => [table, readableRows(database, table)]));

/** Puts the rows into new tables; what no longer fits there is left out. */
export function putBack(database: ResidentDatabase, rescued: Rescued): void {
  database.transaction(() => {
    for (const [table, rows] of rescued) {
      const columns = database.all<{ name: string }>(`PRAGMA table_info(${table})`).map(({ name }) => name);
      for (const row of rows) insert(database, table, columns, row);
    }
    // Makes the next sync a full one, since the backend has the rows that are missing now.
    database.run('UPDATE sync_state SET cursor = NULL, last_synced_at = NULL WHERE id = 1');
    // Some changes of the outbox may have been lost with the damaged rows, and are applied again.
    database.run('UPDATE outbox SET is_applied = 0');
  });
}

function insert(database: ResidentDatabase, table: string, columns: readonly string[], row: Row): void {
  // Columns that an older database lacks get their defaults.
  const known = columns.filter((column) => column in row);
  const verb = table === 'sync_state' ? 'INSERT OR REPLACE' : 'INSERT OR IGNORE';
  database.run(
    `${verb} INTO ${table} (${known.join()}) VALUES (${known.map(() => '?').join()})`,
    known.map((column) => row[column]!),
  );
}

/** Row by row from both ends: a damaged page in the middle costs only what it held. */
function readableRows(database: ResidentDatabase, table: string): Row[] {
  const first = readUntilDamage(database, table, 'ASC');
  const last = readUntilDamage(database, table, 'DESC', first.at(-1));
  return [...first, ...last.reverse()];
}

function readUntilDamage(
  database: ResidentDatabase,
  table: string,
  order: 'ASC' | 'DESC',
  until?: Row,
): Row[] {
  const [sign, start] = order === 'ASC' ? ['>', Number.MIN_SAFE_INTEGER] : ['<', Number.MAX_SAFE_INTEGER];
  const next = `SELECT rowid AS place, * FROM ${table} WHERE rowid ${sign} ? ORDER BY rowid ${order} LIMIT 1`;
  const rows: Row[] = [];
  try {
    for (let row; (row = database.first(next, [rows.at(-1)?.place ?? start])); rows.push(row))
      if (row.place === until?.place) break;
  } catch {
    // The damaged page ends this direction.
  }
  return rows;
}
