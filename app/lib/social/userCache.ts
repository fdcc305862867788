/** Caches a user's social data on the device, under their id. */
import { keyValueStore } from '@platform/keyValue';
import { readStoredJson } from '@app/utils/storedJson';
import { anything, fieldsOf, type Fields } from '@app/utils/validation';

export function readUserCache(prefix: string, userId: string): Fields | null {
  const kept = fieldsOf(readStoredJson(prefix + userId, anything));
  return kept.userId === userId ? kept : null;
}

/** Null removes it. */
export function writeUserCache(prefix: string, userId: string, content: object | null): void {
  if (content) keyValueStore().set(prefix + userId, JSON.stringify({ userId, ...content }));
  else keyValueStore().remove(prefix + userId);
}

/** The elements that name a user. */
export const usersOf = <User extends { userId: string }>(list: unknown): User[] =>
  Array.isArray(list) ? list.filter((user) => typeof user?.userId === 'string') : [];
