import { getWatchlist, type WatchlistRecord } from '@app/lib/userData/reads';
import { aliasOf } from '../../sync/pending';
import { writeContext, type WriteContext } from '../../sync/pipeline';

export const resolveWatchlist = (id: string): WatchlistRecord | undefined => getWatchlist(aliasOf(id));

export interface Found {
  ctx: WriteContext;
  watchlist: WatchlistRecord;
}

/** Returns null when nobody is signed in, or there is no such watchlist. */
export function findWatchlist(id: string): Found | null {
  const ctx = writeContext();
  const watchlist = ctx && resolveWatchlist(id);
  return ctx && watchlist ? { ctx, watchlist } : null;
}
