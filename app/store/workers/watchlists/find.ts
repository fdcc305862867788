import { getWatchlist, type WatchlistRecord } from '@app/lib/userData/reads';
import { aliasOf } from '../../sync/pending';
import { writeContext, type WriteContext } from '../../sync/pipeline';

export const resolveWatchlist = (id: string): WatchlistRecord | undefined => getWatchlist(aliasOf(id));

export interface Found {
  ctx: WriteContext;
  watchlist: WatchlistRecord;
}

/** Null when there is nobody to change it for, or no such watchlist. */
export function findWatchlist(id: string): Found | null {
  const ctx = writeContext();
  const watchlist = ctx && resolveWatchlist(id);
  return ctx && watchlist ? { ctx, watchlist } : null;
}
