/**
 * Temporary ids for lists and watchlists that the backend hasn't created yet: negative numbers, which later become
 * aliases of the backend's ids.
 */
import { SessionOverError, TempInsertFailedError } from './errors';

let last = 0;
const inserts = new Map<string, Promise<string>>();
const aliases = new Map<string, string>();

export const isTempId = (id: string): boolean => /^-\d+$/.test(id);

export const nextTempId = (): string => `-${++last}`;

/** Keeps new ids apart from those that an earlier run left behind. */
export function seedTempIds(ids: readonly string[]): void {
  for (const id of ids) if (isTempId(id)) last = Math.max(last, Number(id.slice(1)));
}

/** Changes of the new list or watchlist wait for this id. */
export function registerTempInsert(tempId: string, serverId: Promise<string>): void {
  // Callers that await the id get the error. When there are none, it must not count as an unhandled rejection.
  serverId.catch(() => {});
  inserts.set(tempId, serverId);
}

export const aliasOf = (id: string): string => aliases.get(id) ?? id;

/** The id that the backend knows the list or watchlist by. */
export async function resolveContainerId(id: string): Promise<string> {
  const known = aliasOf(id);
  if (!isTempId(known)) return known;
  const insert = inserts.get(known);
  if (!insert) throw new TempInsertFailedError(known, false);
  try {
    return await insert;
  } catch (error) {
    throw error instanceof SessionOverError ? error : new TempInsertFailedError(known, true);
  }
}

export function setAlias(tempId: string, serverId: string): void {
  aliases.set(tempId, serverId);
  inserts.delete(tempId);
}

export function forgetContainers(): void {
  inserts.clear();
  aliases.clear();
}
