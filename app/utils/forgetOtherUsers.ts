import { keyValueStore } from '@platform/keyValue';

/** Of values that each user has under the prefix and their id, only this user's stay; without one, none do. */
export function forgetOtherUsers(prefix: string, userId = ''): void {
  const values = keyValueStore();
  for (const key of values.keys(prefix)) if (key !== prefix + userId) values.remove(key);
}
