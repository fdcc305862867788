import type { Parameters } from '@platform/sqlite';
import { openUserDataDb } from '../db';

/** Without a database there is nothing to find. */
export const all = <Found>(sql: string, parameters?: Parameters): Found[] =>
  openUserDataDb()?.all<Found>(sql, parameters) ?? [];

export const first = <Found>(sql: string, parameters?: Parameters): Found | undefined =>
  openUserDataDb()?.first<Found>(sql, parameters);

/** Any number of ids as one parameter, for `IN (SELECT value FROM json_each(?))`. */
export const idList = (ids: readonly string[]): string => JSON.stringify(ids.map(Number));
