/** Caches a user's social data on the device, under their id. A device without room does without. */
import { keyValueStore } from '@platform/keyValue';

export function readUserCache(prefix: string, userId: string): Record<string, unknown> | null {
  try {
    const kept: unknown = JSON.parse(keyValueStore().getText(prefix + userId) || 'null');
    const isTheirs = kept instanceof Object && (kept as { userId?: unknown }).userId === userId;
    return isTheirs ? (kept as Record<string, unknown>) : null;
  } catch {
    return null;
  }
}

/** Null removes it. */
export function writeUserCache(prefix: string, userId: string, content: object | null): void {
  try {
    if (content) keyValueStore().set(prefix + userId, JSON.stringify({ userId, ...content }));
    else keyValueStore().remove(prefix + userId);
  } catch {
    // The cache is only a copy: the next answer brings the data again.
  }
}

/** The elements that name a user. */
export const usersOf = <User extends { userId: string }>(list: unknown): User[] =>
  Array.isArray(list) ? list.filter((user) => typeof user?.userId === 'string') : [];
