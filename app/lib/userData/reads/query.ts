import type { Parameters } from '@platform/sqlite';
import { openUserDataDb } from '../db';

/** Without a database there is nothing to find. */
export const all = <Found>(sql: string, parameters?: Parameters): Found[] =>
  openUserDataDb()?.all<Found>(sql, parameters) ?? [];

export const first = <Found>(sql: string, parameters?: Parameters): Found | undefined =>
  openUserDataDb()?.first<Found>(sql, parameters);

/** Any number of ids as one parameter, for `IN (SELECT value FROM json_each(?))`. */
export const idList = (ids: readonly string[]): string => JSON.stringify(ids.map(Number));

export function groupBy<Value>(
  values: readonly Value[],
  keyOf: (value: Value) => string,
): ReadonlyMap<string, Value[]> {
  const groups = new Map<string, Value[]>();
  for (const value of values) {
    const key = keyOf(value);
    const group = groups.get(key);
    if (group) group.push(value);
    else groups.set(key, [value]);
  }
  return groups;
}
