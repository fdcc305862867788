import { useMemo } from 'react';
import { globalVersion, watchedVersion, watchlistVersion, type OwnedMap } from '../changes';
import { getEntries, getItemEntries, getWatchedBy, getWatchlistItems, getWatchlists } from '../reads';
import type { EntriesByItem, WatchlistEntry, WatchlistRecord } from '../records';
import { useOwnedMap } from './cards';
import { about, useCachedSnapshot, useCachedSnapshotPart, type Question } from './snapshots';

type Watchlists = ReadonlyMap<string, WatchlistRecord>;
type WatchlistItems = ReadonlyMap<string, EntriesByItem>;

/** The data that tells whether an item is owned or watched; null while it isn't needed. */
export interface MembershipInputs {
  owned: OwnedMap | null;
  watchlistItems: WatchlistItems | null;
}

const NO_WATCHLISTS: Watchlists = new Map();
const NO_ITEMS: WatchlistItems = new Map();
const NO_ENTRIES: EntriesByItem = new Map();
const NO_VERSIONS: readonly WatchlistEntry[] = [];
const NOWHERE: readonly { listId: string; count: number }[] = [];

const watchlists: Question<Watchlists> = {
  key: 'watchlists',
  version: () => globalVersion('watchlistIndex'),
  read: (previous) => keepSame(previous, getWatchlists()),
};

/** Every watched card changes the version, and hardly ever a watchlist's own fields: those stay the same object. */
const keepSame = (previous: Watchlists | undefined, now: Watchlists): Watchlists =>
  new Map(
    [...now].map(([id, watchlist]) => {
      const known = previous?.get(id);
      const fields = Object.keys(watchlist) as (keyof WatchlistRecord)[];
      return [id, known && fields.every((field) => known[field] === watchlist[field]) ? known : watchlist];
    }),
  );

export const useWatchlists = (): Watchlists => useCachedSnapshot(watchlists, NO_WATCHLISTS);

/**
 * A value derived from the watchlists, for components that are drawn in great numbers: they render only when that value
 * changes.
 */
export const useOfWatchlists = <Part>(select: (watchlists: Watchlists) => Part): Part =>
  useCachedSnapshotPart(watchlists, select, select(NO_WATCHLISTS));

export const useWatchlist = (watchlistId: string | null | undefined): WatchlistRecord | undefined =>
  useCachedSnapshotPart(watchlistId ? watchlists : null, (all) => all.get(watchlistId!), undefined);

const watchlistItems: Question<WatchlistItems> = {
  key: 'watchlistItems',
  version: () => globalVersion('watchlistItems', 'watchlistIndex'),
  read: getWatchlistItems,
};

/** Watchlist id → its entries. */
export const useWatchlistItems = (enabled = true): WatchlistItems =>
  useCachedSnapshot(enabled ? watchlistItems : null, NO_ITEMS);

export const useWatchlistEntries = (watchlistId: string | null | undefined): EntriesByItem =>
  useCachedSnapshot(about('wl', watchlistId, watchlistVersion, getEntries), NO_ENTRIES);

/** The entries of one item, so that a cell renders only for its own. */
export const useItemEntries = (
  watchlistId: string | null | undefined,
  itemId: string,
): readonly WatchlistEntry[] =>
  useCachedSnapshot(
    about(
      `entries:${itemId}`,
      watchlistId,
      () => watchedVersion(itemId),
      (watchlist) => getItemEntries(watchlist, itemId),
    ),
    NO_VERSIONS,
  );

/** The watchlists that hold the item, with the number of its versions there. */
export const useWatchedBy = (itemId: string): readonly { listId: string; count: number }[] =>
  useCachedSnapshot(about('watched', itemId, watchedVersion, getWatchedBy), NOWHERE);

export function useMembershipInputs(enabled: boolean): MembershipInputs {
  const owned = useOwnedMap(enabled);
  const items = useWatchlistItems(enabled);
  return useMemo(
    () => ({ owned: enabled ? owned : null, watchlistItems: enabled ? items : null }),
    [enabled, owned, items],
  );
}
