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

/** How a record that may be private is stored: the other way round. */
export const publicFlag = (isPrivate: boolean): number => (isPrivate ? 0 : 1);
