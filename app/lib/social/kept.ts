/** What the device keeps of a user's social life, under their id. Only copies: a device without room does without. */
import { keyValueStore } from '@platform/keyValue';

export function readKept(prefix: string, userId: string): Record<string, unknown> | null {
  try {
    const kept: unknown = JSON.parse(keyValueStore().getText(prefix + userId) || 'null');
    const isTheirs = kept instanceof Object && (kept as { userId?: unknown }).userId === userId;
    return isTheirs ? (kept as Record<string, unknown>) : null;
  } catch {
    return null;
  }
}

/** Null removes it. */
export function keep(prefix: string, userId: string, content: object | null): void {
  try {
    if (content) keyValueStore().set(prefix + userId, JSON.stringify({ userId, ...content }));
    else keyValueStore().remove(prefix + userId);
  } catch {
    // The next answer brings it again.
  }
}

/** The elements that name a user. */
export const usersOf = <User extends { userId: string }>(list: unknown): User[] =>
  Array.isArray(list) ? list.filter((user) => typeof user?.userId === 'string') : [];
