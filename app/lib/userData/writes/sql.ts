import type { ResidentDatabase, Value } from '@platform/sqlite';

/** Sets the given columns of one record; what is undefined stays. */
export function updateRecord(
  database: ResidentDatabase,
  table: 'collections' | 'watchlists',
  id: number,
  values: Readonly<Record<string, Value | undefined>>,
): void {
  const given = Object.entries(values).filter((entry): entry is [string, Value] => entry[1] !== undefined);
  if (!given.length) return;
  const assignments = given.map(([column]) => `${column} = ?`).join(', ');
  database.run(`UPDATE ${table} SET ${assignments} WHERE id = ?`, [...given.map(([, value]) => value), id]);
}

/** Gives a record the id that the backend has chosen; its times too, where they are known. */
export function renumberRecord(
  database: ResidentDatabase,
  table: 'collections' | 'watchlists',
  temporary: number,
  server: number,
  createdAt: number | null,
  updatedAt: number | null,
): void {
  database.run(
    `UPDATE ${table} SET id = ?, created_at_ms = coalesce(?, created_at_ms),
       updated_at_ms = coalesce(?, updated_at_ms) WHERE id = ?`,
    [server, createdAt, updatedAt, temporary],
  );
}

/** The stored form of `isPrivate`, which is its opposite. */
export const publicFlag = (isPrivate: boolean): number => (isPrivate ? 0 : 1);
