import { keyValueStore } from '@platform/keyValue';

/** Removes stored values whose key is the prefix and a user's id, except this user's; without a user, all of them. */
export function forgetOtherUsers(prefix: string, userId = ''): void {
  const values = keyValueStore();
  for (const key of values.keys(prefix)) if (key !== prefix + userId) values.remove(key);
}
