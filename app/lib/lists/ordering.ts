/** In which order the user's lists and watchlists stand, and where a tap on a star goes. */
import type { ListSortOrder } from '@app/store/slices/list';
import type { EntriesByItem, ListRecord, WatchlistRecord } from '@app/lib/userData/records';

/** Taps that follow an accepted one sooner than this are slips. Milliseconds. */
export const STAR_TAP_GUARD_MS = 350;

type Order = ListSortOrder | (string & {});
type Key = string | number;
type KeyOf = (id: string) => Key;
type Listed = Partial<Pick<ListRecord, 'name' | 'createdAt' | 'updatedAt'>>;
type Totals = ReadonlyMap<string, number>;
type Watchlists = ReadonlyMap<string, WatchlistRecord>;

interface Keys {
  name: KeyOf;
  cardtotal: KeyOf;
  dateCreated: KeyOf;
  dateUpdated: KeyOf;
}

/** Equal ones keep their places; an unknown order gives undefined. */
function sortBy(ids: readonly string[], order: Order, keys: Keys): string[] | undefined {
  const [, field, direction] = /^(name|cardtotal|dateCreated|dateUpdated)(asc|desc)$/.exec(order) ?? [];
  if (!field) return undefined;
  // Dates "ascend" from the newest.
  const sign = (direction === 'asc') === field.startsWith('date') ? -1 : 1;
  // Each key is computed once, since counting may be expensive.
  const keyOf = new Map(ids.map((id) => [id, keys[field as keyof Keys](id)]));
  return ids.toSorted((a, b) => sign * compare(keyOf.get(a)!, keyOf.get(b)!));
}

const compare = (a: Key, b: Key) => (a < b ? -1 : Number(a > b));

const keysOf = (record: (id: string) => Listed | undefined, total: (id: string) => number): Keys => ({
  name: (id) => (record(id)?.name ?? '').toLowerCase(),
  cardtotal: total,
  dateCreated: (id) => record(id)?.createdAt ?? 0,
  dateUpdated: (id) => record(id)?.updatedAt ?? 0,
});

/** Whether the order goes by the numbers of copies; others need none. */
export const isByTotal = (order: Order): boolean => order.startsWith('cardtotal');

/** In an unknown order lists stay as they are. */
export function sortLists(
  ids: readonly string[],
  order: Order,
  records: ReadonlyMap<string, Listed>,
  totals: Totals,
): string[] {
  const keys = keysOf(
    (id) => records.get(id),
    (id) => totals.get(id) ?? 0,
  );
  return sortBy(ids, order, keys) ?? [...ids];
}

/** In an unknown order watchlists go by their names. */
export function sortWatchlistIds(
  watchlists: Watchlists,
  entries: ReadonlyMap<string, EntriesByItem>,
  order: Order,
  count: (watchlistId: string) => number = (id) => entries.get(id)?.size ?? 0,
): string[] {
  const ids = [...watchlists.keys()];
  const keys = keysOf((id) => watchlists.get(id), count);
  return sortBy(ids, order, keys) ?? sortBy(ids, 'nameasc', keys)!;
}

/**
 * Today's ids in the places that they are shown in: none moves, and new ones come last. One that was made on this device
 * keeps its place when the backend gives it another id.
 */
export function keepPlaces(shown: readonly string[], ids: readonly string[]): string[] {
  const added = ids.filter((id) => !shown.includes(id));
  const kept = shown.flatMap((id) => {
    if (ids.includes(id)) return id;
    return id.startsWith('-') ? added.splice(0, 1) : [];
  });
  return [...kept, ...added];
}

/** The watchlist that takes an item without asking: the default one, or the only one. */
export function quickTarget(watchlists: Watchlists): WatchlistRecord | undefined {
  const all = [...watchlists.values()];
  return all.find(({ isDefault }) => isDefault) ?? (all.length === 1 ? all[0] : undefined);
}

export type StarTap =
  | { kind: 'signIn' | 'loading' | 'createAndAdd' | 'picker' }
  | { kind: 'add' | 'remove'; watchlistId: string };

interface StarTapInput {
  isLoggedIn: boolean;
  watchlists: Watchlists;
  /** The user's data is here and complete: what isn't there doesn't exist. */
  dataReady: boolean;
  /** The watchlists that hold the item, with the number of its versions there. */
  containing: readonly { listId: string; count: number }[];
  itemId?: string;
}

export function decideStarTap({ isLoggedIn, watchlists, dataReady, containing }: StarTapInput): StarTap {
  if (!isLoggedIn) return { kind: 'signIn' };
  if (watchlists.size === 0) return { kind: dataReady ? 'createAndAdd' : 'loading' };
  const target = quickTarget(watchlists);
  if (!target) return { kind: 'picker' };
  if (containing.length === 0) return { kind: 'add', watchlistId: target.id };
  const [only] = containing;
  const isThere = containing.length === 1 && only!.listId === target.id && only!.count === 1;
  return isThere ? { kind: 'remove', watchlistId: target.id } : { kind: 'picker' };
}

type BulkWatchlistTarget =
  { kind: 'create' | 'loading' | 'choose' } | { kind: 'watchlist'; watchlistId: string };

/** Where many selected items go; those selected on a watchlist's own screen stay with that watchlist. */
export function pickBulkWatchlistTarget(
  watchlists: Watchlists,
  dataReady: boolean,
  watchlistId?: string,
): BulkWatchlistTarget {
  if (watchlistId !== undefined && watchlists.has(watchlistId)) return { kind: 'watchlist', watchlistId };
  if (watchlists.size === 0) return { kind: dataReady ? 'create' : 'loading' };
  const target = quickTarget(watchlists);
  return target ? { kind: 'watchlist', watchlistId: target.id } : { kind: 'choose' };
}
