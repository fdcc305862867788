/** Adds or removes many cards of a watchlist at once, and answers the caller as soon as the device has the change. */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import type { BulkAnswer, watchlistBulkAdd, watchlistBulkRemove } from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { BARE_VERSION } from '@app/lib/userData/fields';
import { getEntries } from '@app/lib/userData/reads';
import { logWatchlistAdd } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { answerOnce, commitChanges, contextRefusal, writeContext } from '../../sync/pipeline';
import { addingEntries, newEntries, removingEntries, versionsOf } from './entries';
import { resolveWatchlist, type Found } from './find';

type Command = ReturnType<typeof watchlistBulkAdd> | ReturnType<typeof watchlistBulkRemove>;
type Answer = (answer: BulkAnswer) => void;

/** Runs either command so that its caller gets exactly one answer, whatever happens. */
function* answering(
  { watchlistId, itemIds, callback }: Command,
  work: (found: Found, itemIds: readonly string[], answer: Answer) => SagaIterator<void>,
): SagaIterator<void> {
  const answer = answerOnce(callback);
  try {
    const ctx = writeContext();
    if (!ctx) return answer(contextRefusal());
    const watchlist = resolveWatchlist(watchlistId);
    if (!watchlist) return answer('Error');
    yield call(work, { ctx, watchlist }, [...new Set(itemIds)], answer);
    // Only the first answer counts: a command that has succeeded has given it by now.
    answer('Refused');
  } catch (error) {
    recordErrorOnce(error);
    answer('Error');
  }
}

export function* watchlistBulkAddWorker(command: ReturnType<typeof watchlistBulkAdd>): SagaIterator<void> {
  yield call(answering, command, addAll);
}

/** Adds the cards that the watchlist doesn't contain in any version yet. */
function* addAll(found: Found, itemIds: readonly string[], answer: Answer): SagaIterator<void> {
  const watched = getEntries(found.watchlist.id);
  const wanted = itemIds.filter((id) => !watched.has(id)).map((itemId) => ({ itemId, ...BARE_VERSION }));
  const added = newEntries(watched, wanted, Date.now());
  if (added.length === 0) return answer('Success');
  const applied = () => {
    answer('Success');
    notify({ messageKey: 'toasts:watchlist.added', params: { name: found.watchlist.name } }, 'success');
    logWatchlistAdd('bulk', added.length);
  };
  yield call(commitChanges, found.ctx, { ...addingEntries(found, added), applied });
}

export function* watchlistBulkRemoveWorker(
  command: ReturnType<typeof watchlistBulkRemove>,
): SagaIterator<void> {
  yield call(answering, command, removeAll);
}

function* removeAll(found: Found, itemIds: readonly string[], answer: Answer): SagaIterator<void> {
  const watched = getEntries(found.watchlist.id);
  const wanted = itemIds.filter((id) => watched.has(id));
  if (wanted.length === 0) return answer('Success');
  const removed = wanted.flatMap((itemId) => versionsOf(watched, itemId));
  yield call(commitChanges, found.ctx, {
    ...removingEntries(found, removed, wanted),
    applied() {
      answer('Success');
      notify({ messageKey: 'toasts:watchlist.removed', params: { name: found.watchlist.name } }, 'success');
    },
  });
}
