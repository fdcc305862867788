/*
 * Reads the watchlists, their entries and the numbers of watched items. Stored rows become records
 * with string ids, and the entries of a watchlist are nested by item and then by client id, since
 * one item can be watched in several versions. Counts of items are made in SQL and take an item
 * once, however many of its versions are watched.
 */
import { groupBy } from '@app/utils/groupBy';
import type { ColumnsOf } from '../columns';
import { WATCHED_VERSION } from '../details';
import type { EntriesById, EntriesByItem, WatchlistEntry, WatchlistRecord } from '../records';
import { all, first } from './query';

interface StoredWatchlist {
  id: number;
  name: string;
  is_default: number;
  is_public: number | null;
  link_key: string | null;
  created_at_ms: number;
  updated_at_ms: number;
}

interface StoredEntry extends ColumnsOf<typeof WATCHED_VERSION> {
  watchlist_id: number;
  client_id: string;
  item_id: number;
  id: number | null;
  added_at: number;
}

const WATCHLIST_COLS = 'id, name, is_default, is_public, link_key, created_at_ms, updated_at_ms';
/**
 * The version's columns come from `WATCHED_VERSION`, as do their types in `StoredEntry` and their
 * reading in `toEntry`, so the three stay in step.
 */
const ENTRY_COLS = `watchlist_id, client_id, item_id, id, added_at, ${WATCHED_VERSION.columns.join(', ')}`;

/**
 * `isPrivate` has three states: a null `is_public` stays null, so that unknown isn't taken for
 * public or private.
 */
const toWatchlist = (watchlist: StoredWatchlist): WatchlistRecord => ({
  id: String(watchlist.id),
  name: watchlist.name,
  isDefault: watchlist.is_default === 1,
  isPrivate: watchlist.is_public === null ? null : watchlist.is_public === 0,
  linkKey: watchlist.link_key,
  createdAt: watchlist.created_at_ms,
  updatedAt: watchlist.updated_at_ms,
});

/**
 * Leaves out the watchlist's id, which a caller that needs it has to take from the stored row.
 */
const toEntry = (entry: StoredEntry): WatchlistEntry => ({
  clientId: entry.client_id,
  itemId: String(entry.item_id),
  rowId: entry.id === null ? '' : String(entry.id),
  addedAt: entry.added_at,
  ...WATCHED_VERSION.read(entry),
});

export const getWatchlists = (): ReadonlyMap<string, WatchlistRecord> =>
  new Map(
    all<StoredWatchlist>(`SELECT ${WATCHLIST_COLS} FROM watchlists ORDER BY id`).map((watchlist) => [
      String(watchlist.id),
      toWatchlist(watchlist),
    ]),
  );

export function getWatchlist(watchlistId: string): WatchlistRecord | undefined {
  const watchlist = first<StoredWatchlist>(`SELECT ${WATCHLIST_COLS} FROM watchlists WHERE id = ?`, [
    Number(watchlistId),
  ]);
  return watchlist && toWatchlist(watchlist);
}

export const getEntries = (watchlistId: string): EntriesByItem =>
  byItem(
    all<StoredEntry>(`SELECT ${ENTRY_COLS} FROM watchlist_items WHERE watchlist_id = ? ORDER BY local_id`, [
      Number(watchlistId),
    ]),
  );

/** The versions in which the watchlist watches the item, the oldest first. */
export const getItemEntries = (watchlistId: string, itemId: string): WatchlistEntry[] =>
  all<StoredEntry>(
    `SELECT ${ENTRY_COLS} FROM watchlist_items WHERE watchlist_id = ? AND item_id = ? ORDER BY added_at, local_id`,
    [Number(watchlistId), Number(itemId)],
  ).map(toEntry);

/**
 * The client id alone finds the entry, so the answer also says which watchlist holds it.
 */
export function getEntry(clientId: string): (WatchlistEntry & { watchlistId: string }) | undefined {
  const entry = first<StoredEntry>(`SELECT ${ENTRY_COLS} FROM watchlist_items WHERE client_id = ?`, [
    clientId,
  ]);
  return entry && { ...toEntry(entry), watchlistId: String(entry.watchlist_id) };
}

/** Watchlist id → its entries. */
export function getWatchlistItems(): ReadonlyMap<string, EntriesByItem> {
  // One query serves all watchlists. Both groupings keep the order of the rows, so the items of
  // each watchlist come in the order of their first entries, as in `getEntries`.
  const entries = all<StoredEntry>(`SELECT ${ENTRY_COLS} FROM watchlist_items ORDER BY local_id`);
  const byWatchlist = groupBy(entries, ({ watchlist_id }) => String(watchlist_id));
  return new Map([...byWatchlist].map(([id, own]) => [id, byItem(own)]));
}

/** The watchlists that hold the item, with the number of its versions there. */
export const getWatchedBy = (itemId: string): { listId: string; count: number }[] =>
  all<{ watchlist_id: number; n: number }>(
    'SELECT watchlist_id, COUNT(*) AS n FROM watchlist_items WHERE item_id = ? GROUP BY watchlist_id ORDER BY watchlist_id',
    [Number(itemId)],
  ).map(({ watchlist_id, n }) => ({ listId: String(watchlist_id), count: n }));

/** Watchlist id → number of different items; empty watchlists are absent. */
export const getWatchlistItemCounts = (): ReadonlyMap<string, number> =>
  new Map(
    all<{ watchlist_id: number; n: number }>(
      'SELECT watchlist_id, COUNT(DISTINCT item_id) AS n FROM watchlist_items GROUP BY watchlist_id',
    ).map(({ watchlist_id, n }) => [String(watchlist_id), n]),
  );

/**
 * Counts across all watchlists, so this can be less than the sum of `getWatchlistItemCounts`: an
 * item on two watchlists adds 1 here and 2 there.
 */
export const getWatchedItemCount = (): number =>
  first<{ n: number }>('SELECT COUNT(DISTINCT item_id) AS n FROM watchlist_items')?.n ?? 0;

/**
 * Entries of the same item share one object: two versions of item 5 and one of item 8 give two
 * keys, the first with two entries. An item is present only if it has an entry.
 */
function byItem(entries: readonly StoredEntry[]): EntriesByItem {
  const items = new Map<string, EntriesById>();
  for (const stored of entries) {
    const entry = toEntry(stored);
    const versions = items.get(entry.itemId) ?? {};
    versions[entry.clientId] = entry;
    items.set(entry.itemId, versions);
  }
  return items;
}
