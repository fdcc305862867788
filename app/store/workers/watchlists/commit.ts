import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import { dismissNotice } from '@app/lib/notices';
import { getWatchlist, type WatchlistRecord } from '@app/lib/userData/reads';
import { aliasOf, beginWrite, resolveContainerId, type WriteEntry } from '../../sync/pending';
import {
  applyOptimistic,
  performWrite,
  writeContext,
  type PerformWriteOptions,
  type WriteContext,
} from '../../sync/pipeline';
import { enqueueWrite } from '../../sync/writeQueue';

export const FAILED = 'toasts:watchlist.failed';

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

interface WatchlistChange<Answer> extends Pick<PerformWriteOptions<Answer>, 'onSuccess' | 'conflictMessage'> {
  entries: WriteEntry[];
  local: () => unknown;
  /** Once it is done on the device. May answer a notice, which goes again if the backend refuses. */
  applied?: () => number | void;
  /** Gets the backend's id of the watchlist. */
  job: (watchlistId: string) => Promise<Answer>;
}

/** Changes a watchlist here and on the backend. */
export function* commitChange<Answer>(
  { ctx, watchlist }: Found,
  { entries, local, applied, job, ...outcome }: WatchlistChange<Answer>,
): SagaIterator<void> {
  const handle = beginWrite(entries);
  if (!applyOptimistic(handle, FAILED, local)) return;
  const notice = applied?.();
  const promise = enqueueWrite(ctx.gen, async () => job(await resolveContainerId(watchlist.id)));
  const options = { ctx, handle, promise, errorMessage: FAILED, ...outcome };
  const isConfirmed: boolean = yield call(performWrite<Answer>, options);
  if (!isConfirmed && notice !== undefined) dismissNotice(notice);
}
