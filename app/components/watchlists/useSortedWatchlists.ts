import { useMemo } from 'react';
import { sortWatchlistIds } from '@app/lib/lists/ordering';
import { useWatchlistItems, useWatchlists } from '@app/lib/userData/hooks';
import type { WatchlistRecord } from '@app/lib/userData/records';
import { useAppState } from '@app/store/useAppState';

export interface SortedWatchlist {
  watchlist: WatchlistRecord;
  /** The number of items on the watchlist, however many versions of them are watched. */
  count: number;
}

/** All watchlists of the user, in the order that was chosen for lists. */
export function useSortedWatchlists(): SortedWatchlist[] {
  const watchlists = useWatchlists();
  const items = useWatchlistItems();
  const order = useAppState(({ listReducer }) => listReducer.sortOrderLists);
  return useMemo(
    () =>
      sortWatchlistIds(watchlists, items, order).map((id) => ({
        watchlist: watchlists.get(id)!,
        count: items.get(id)?.size ?? 0,
      })),
    [watchlists, items, order],
  );
}
