/**
 * Keeps track of optimistic updates that the backend hasn't confirmed: what each unit held before, what the backend is
 * known to hold, and whether a change failed. That decides what a rollback restores and which rows a sync must skip.
 */
import { compareServerTs } from '../cursor';
import { rowItemKey, type WriteKey } from '../keys';
import type { ItemTable, ItemTableRows } from '@app/services/userData';

/** Null for a unit that isn't there, undefined when nobody knows. */
type WriteValue = unknown;

export type WriteEntry =
  | { key: WriteKey; before?: WriteValue; after: WriteValue }
  /** The unit changes as a side effect: there is nothing to roll back, but syncs leave it alone meanwhile. */
  | { key: WriteKey; hold: true };

export interface PendingWrite {
  readonly gen: number;
  keys: WriteKey[];
  after: Map<WriteKey, WriteValue>;
  settled: boolean;
}

export interface KeyRestore {
  key: WriteKey;
  value: WriteValue;
}

export type StashedRows = { [Table in ItemTable]: ItemTableRows[Table][] };

export interface SettleResult {
  restores: KeyRestore[];
  /** Rows that syncs passed over meanwhile, to be merged once the restores are done. */
  stashed: StashedRows;
}

interface PendingKeyState {
  /** Changes of the unit that are under way. */
  count: number;
  baseline?: { value: WriteValue };
  confirmed?: { value: WriteValue };
  failed: boolean;
}

interface StashedRow {
  table: ItemTable;
  row: ItemTableRows[ItemTable];
}

const HOLD = Symbol('hold');

let generation = 0;
let mark = 0;
let states = new Map<WriteKey, PendingKeyState>();
let releases = new Map<WriteKey, number>();
let stash = new Map<WriteKey, StashedRow>();
const unsettled = new Set<PendingWrite>();

/**
 * Goes up when another user's data takes the place of this one's, which makes changes of an earlier generation stale.
 */
export const getGeneration = (): number => generation;

export function startGeneration(): void {
  generation++;
  for (const book of [states, releases, stash, unsettled]) book.clear();
}

export const hasUnsettledWrites = (): boolean => unsettled.size > 0;

export function beginWrite(entries: readonly WriteEntry[]): PendingWrite {
  const handle: PendingWrite = { gen: generation, keys: [], after: new Map(), settled: false };
  for (const entry of entries) {
    const state = states.get(entry.key) ?? { count: 0, failed: false };
    states.set(entry.key, state);
    state.count++;
    if (!('hold' in entry)) state.baseline ??= { value: entry.before };
    handle.keys.push(entry.key);
    handle.after.set(entry.key, 'hold' in entry ? HOLD : entry.after);
  }
  unsettled.add(handle);
  return handle;
}

/** Only the last change of a unit to end tells what is to be put back, so that none undoes a later one. */
export function settleWrite(handle: PendingWrite, ok: boolean): SettleResult {
  const result: SettleResult = {
    restores: [],
    stashed: { collection_items: [], watchlist: [], collection_sales: [] },
  };
  const isStale = handle.settled || handle.gen !== generation;
  handle.settled = true;
  if (isStale) return result;
  unsettled.delete(handle);

  for (const key of handle.keys) {
    const state = states.get(key);
    if (!state) continue;
    state.count--;
    const after = handle.after.get(key);
    if (after !== HOLD) {
      if (ok) state.confirmed = { value: after };
      else state.failed = true;
    }
    if (state.count === 0) release(key, state, result);
  }
  return result;
}

function release(key: WriteKey, state: PendingKeyState, { restores, stashed }: SettleResult): void {
  const skipped = stash.get(key);
  states.delete(key);
  stash.delete(key);
  releases.set(key, ++mark);
  if (!state.failed) return;

  const value = (state.confirmed ?? state.baseline)?.value;
  const isItem = key.includes('|');
  if (isItem || value !== undefined) restores.push({ key, value });
  // A confirmed value is newer than the row that a sync had read.
  if (isItem && !state.confirmed && skipped) (stashed[skipped.table] as unknown[]).push(skipped.row);
}

export const isPending = (key: WriteKey): boolean => states.has(key);

export const pendingItemKeys = (container: WriteKey): WriteKey[] =>
  [...states.keys()].filter((key) => key.startsWith(`${container}|`));

/** All that the unit is known to have held or to become, the oldest first. */
export const pendingItemValues = (container: WriteKey): { key: WriteKey; values: WriteValue[] }[] =>
  pendingItemKeys(container).map((key) => {
    const { baseline, confirmed } = states.get(key)!;
    const later = [...unsettled].map(({ after }) => after.get(key)).filter((value) => value !== HOLD);
    const values = [baseline?.value, confirmed?.value, ...later];
    return { key, values: values.filter((value) => value !== undefined) };
  });

/**
 * Adds the id and times that the backend has given to the value that a later rollback would restore, or forgets that
 * value with null, when the backend turned out not to have it. Returns false when no later change is pending.
 */
export function patchConfirmedRowId(key: WriteKey, given: Record<string, unknown> | null): boolean {
  const confirmed = states.get(key)?.confirmed;
  const value = confirmed?.value;
  if (!(value instanceof Object) || typeof (value as { clientId?: unknown }).clientId !== 'string')
    return false;
  confirmed!.value = given && { ...value, ...given };
  return true;
}

/** Take this mark before asking the backend: the answer may not know of changes that end afterwards. */
export const requestMark = (): number => mark;

/** Whether rows asked for at that mark may be older than a change of the unit. */
export const isBlocked = (key: WriteKey, since: number): boolean =>
  states.has(key) || (releases.get(key) ?? -1) > since;

export function blockedContainerKeys(since: number): WriteKey[] {
  const released = [...releases].filter(([, at]) => at > since).map(([key]) => key);
  return [...new Set([...states.keys(), ...released])].filter((key) => !key.includes('|'));
}

/** Forgets changes that ended up to this mark: no answer to an earlier request is awaited any more. */
export function pruneSettled(until: number): void {
  for (const [key, at] of releases) if (at <= until) releases.delete(key);
}

/** Keeps a row that a sync must not merge yet, for the case that the change in its way fails. */
export function stashSkipped(
  table: ItemTable,
  row: ItemTableRows[ItemTable],
  since: number,
  key = rowItemKey(table, row),
): void {
  if (!states.has(key) || (releases.get(key) ?? -1) > since) return;
  stash.set(key, newer(stash.get(key), { table, row }));
}

/** Picks the newer row, and the second of two with the same time. */
const newer = (one: StashedRow | undefined, other: StashedRow): StashedRow =>
  one && compareServerTs(one.row.updated_at, other.row.updated_at) > 0 ? one : other;

/** Moves everything that is tracked of a list or watchlist from one id to another. */
export function renameKeys(from: WriteKey, to: WriteKey): void {
  const renamed = (key: WriteKey) =>
    key === from || key.startsWith(`${from}|`) ? to + key.slice(from.length) : key;
  states = rekeyed(states, renamed, joined);
  releases = rekeyed(releases, renamed, Math.max);
  stash = rekeyed(stash, renamed, newer);
  for (const handle of unsettled) {
    handle.keys = handle.keys.map(renamed);
    handle.after = rekeyed(handle.after, renamed, (_, moved) => moved);
  }
}

const joined = (there: PendingKeyState, moved: PendingKeyState): PendingKeyState => ({
  count: there.count + moved.count,
  baseline: moved.baseline ?? there.baseline,
  confirmed: there.confirmed ?? moved.confirmed,
  failed: there.failed || moved.failed,
});

function rekeyed<Value>(
  book: ReadonlyMap<WriteKey, Value>,
  renamed: (key: WriteKey) => WriteKey,
  join: (there: Value, moved: Value) => Value,
): Map<WriteKey, Value> {
  const result = new Map([...book].filter(([key]) => renamed(key) === key));
  for (const [key, value] of book) {
    const name = renamed(key);
    if (name !== key) result.set(name, result.has(name) ? join(result.get(name)!, value) : value);
  }
  return result;
}
