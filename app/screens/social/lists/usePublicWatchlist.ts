/*
 * Tells `useShared` how to read a watchlist in pages. Each page brings the head along with its
 * entries, so opening needs no second request and a renewal replaces the whole head.
 */
import { PAGE_LIMIT, type SharedSource } from '@app/lib/social/sharedPages';
import { getWatchlistItems, type SocialWatchlistEntry, type WatchlistPage } from '@app/services/social';
import { useShared } from './useShared';

export const MAX_PAGES = 20;

export type PublicWatchlistHead = Omit<WatchlistPage, 'items' | 'next'>;

/**
 * Picks the fields by name, so that the entries and the cursor of a page don't stay behind in the
 * head.
 */
const headOf = ({ watchlist, owner, hideValues, access }: WatchlistPage): PublicWatchlistHead => ({
  watchlist,
  owner,
  hideValues,
  access,
});

const sourceOf = (
  watchlistId: number,
  key: string | null,
): SharedSource<PublicWatchlistHead, SocialWatchlistEntry, WatchlistPage> => ({
  maxPages: MAX_PAGES,
  read: (afterId) => getWatchlistItems(watchlistId, { key, afterId, limit: PAGE_LIMIT }),
  open: headOf,
  renew: (_, page) => headOf(page),
});

/** A watchlist as others see it. */
export const usePublicWatchlist = (watchlistId: unknown, key: string | undefined) =>
  useShared(sourceOf, watchlistId, key);
