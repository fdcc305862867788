/** The key-value store without a disk, loaded from the start. */
import type { KeyValueStore } from '@platform/keyValue';

type Value = string | number | boolean;

/**
 * Kept for the module's lifetime, so that every keyValueStore call with one name sees the same
 * values.
 */
const stores = new Map<string, Map<string, Value>>();
const watchers = new Map<string, Set<() => void>>();

export class NotLoadedError extends Error {}
export const loadKeyValues = async () => {};
export const loadLargeTexts = async () => {};
export const watchFailures = () => () => {};

export function keyValueStore(name = 'default'): KeyValueStore {
  const values = stores.get(name) ?? new Map<string, Value>();
  stores.set(name, values);
  const tell = (key: string) => watchers.get(`${name}/${key}`)?.forEach((watcher) => watcher());
  // A value of another kind reads as null, just like a missing one: getNumber on a stored '5'
  // gives null.
  const ofKind =
    <Kind extends Value>(kind: string) =>
    (key: string) =>
      typeof values.get(key) === kind ? (values.get(key) as Kind) : null;
  return {
    getText: ofKind<string>('string'),
    getNumber: ofKind<number>('number'),
    getBoolean: ofKind<boolean>('boolean'),
    has: (key) => values.has(key),
    keys: (prefix = '') => [...values.keys()].filter((key) => key.startsWith(prefix)),
    // Watchers are told after the change, so they read the new value, and even when it equals the
    // old one.
    set(key, value) {
      values.set(key, value);
      tell(key);
    },
    remove(key) {
      values.delete(key);
      tell(key);
    },
    watch(key, watcher) {
      // A Set holds a watcher once per key: if the same function watches twice, the first
      // unsubscribing ends both.
      const ofKey = watchers.get(`${name}/${key}`) ?? new Set();
      watchers.set(`${name}/${key}`, ofKey.add(watcher));
      return () => void ofKey.delete(watcher);
    },
  };
}
