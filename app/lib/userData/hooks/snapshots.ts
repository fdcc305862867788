/**
 * Lets components read the user's data while they draw. What was read is shared by all who ask the same, and is read
 * again only when its version has moved: a write costs those it doesn't concern a comparison of two texts.
 */
import { useCallback, useSyncExternalStore } from 'react';
import { addSystemListener } from '../changes';
import { isOwnData, subscribeOwnData } from './ownData';

export interface Question<Value> {
  /** The cache key: the question's name with all its arguments. */
  key: string;
  /** A text that changes whenever the answer may have changed. */
  version(): string;
  /** Gets the last answer, to keep what still holds. */
  read(previous: Value | undefined): Value;
}

/** A question about one list, item or row; null without an id. */
export const about = <Value>(
  name: string,
  id: string | null | undefined,
  versionOf: (id: string) => string,
  read: (id: string) => Value,
): Question<Value> | null =>
  id ? { key: `${name}:${id}`, version: () => versionOf(id), read: () => read(id) } : null;

interface SnapshotEntry {
  /** Empty as long as nothing was read. */
  version: string;
  value: unknown;
  /** How many mounted components use the snapshot. */
  holders: number;
}

const snapshots = new Map<string, SnapshotEntry>();

/** Returns `empty` when there is no question, and while the data on the device is another user's. */
export const useCachedSnapshot = <Value, Empty = Value>(
  question: Question<Value> | null,
  empty: Empty,
): Value | Empty => useCachedSnapshotPart(question, (value) => value, empty);

/** Draws the component again only when that part of the answer has become another. */
export function useCachedSnapshotPart<Value, Part, Empty = Part>(
  question: Question<Value> | null,
  select: (value: Value) => Part,
  empty: Empty,
): Part | Empty {
  const key = question?.key;
  const subscribe = useCallback((listener: () => void) => hold(key, listener), [key]);
  return useSyncExternalStore(subscribe, () => (question && isOwnData() ? select(answer(question)) : empty));
}

function hold(key: string | undefined, listener: () => void): () => void {
  if (key === undefined) return () => {};
  const snapshot = snapshotOf(key);
  snapshot.holders++;
  const leave = subscribeOwnData(listener);
  return () => {
    leave();
    snapshot.holders--;
    if (!snapshot.holders) snapshots.delete(key);
  };
}

function answer<Value>({ key, version, read }: Question<Value>): Value {
  const snapshot = snapshotOf(key);
  const now = version();
  if (snapshot.version !== now) {
    snapshot.value = read(snapshot.value as Value | undefined);
    snapshot.version = now;
  }
  return snapshot.value as Value;
}

function snapshotOf(key: string): SnapshotEntry {
  const known = snapshots.get(key);
  if (known) return known;
  const made: SnapshotEntry = { version: '', value: undefined, holders: 0 };
  snapshots.set(key, made);
  return made;
}

// Drops snapshots that were read for a component that was never mounted.
addSystemListener(() => {
  for (const [key, { holders }] of snapshots) if (!holders) snapshots.delete(key);
});
