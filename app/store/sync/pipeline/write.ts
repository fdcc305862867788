/**
 * An optimistic update of the user's data: written on the device at once, then sent to the backend, and rolled back if
 * that refuses it.
 */
import type { SagaIterator } from 'redux-saga';
import { call, put } from 'redux-saga/effects';
import { syncUserData, userDataWriteConfirmed } from '@app/actions/collectionActions';
import { setOffline } from '@app/actions/tempActions';
import { notify } from '@app/lib/notices';
import { write } from '@app/lib/userData/db';
import {
  clearUnsettledWrites,
  markUnsettledWrites,
  requireFullSync,
  type RestoreOp,
} from '@app/lib/userData/writes';
import { toUserDataError } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { mergeItemPage } from '../merge';
import {
  hasUnsettledWrites,
  isPending,
  settleWrite,
  StaleWriteError,
  TempInsertFailedError,
  type KeyRestore,
  type PendingWrite,
  type StashedRows,
} from '../pending';
import { clearSelectionIf, isStale, type WriteContext } from './context';
import { reportWriteFailure, type FailureTexts } from './failures';
import { applyRestores, bringUnbacked } from './restores';

/** Changes the device's data. False when that fails: the user has been told, and nothing may be sent. */
export function applyOptimistic(
  handle: PendingWrite,
  messageKey: string,
  localWrite: () => unknown,
): boolean {
  try {
    write(() => {
      markUnsettledWrites();
      localWrite();
    });
    return true;
  } catch (error) {
    attempt(() => applyRestores(settleWrite(handle, false).restores));
    attempt(clearMark);
    recordErrorOnce(error);
    notify({ messageKey }, 'error');
    return false;
  }
}

export interface PerformWriteOptions<Answer> extends FailureTexts {
  ctx: WriteContext;
  handle: PendingWrite;
  /** The backend's answer. */
  promise: Promise<Answer>;
  /** What else is to be undone when the backend refuses. */
  revert?: () => RestoreOp[];
  /** Synchronous, so that no reader sees half of what the answer changes. */
  onSuccess?: (answer: Answer) => void;
  onFailure?: (error: unknown) => void;
}

/** Waits for the backend. True when it has confirmed the change. */
export function* performWrite<Answer>(options: PerformWriteOptions<Answer>): SagaIterator<boolean> {
  let answer: Answer;
  try {
    answer = yield call(() => options.promise);
  } catch (error) {
    yield call(undo<Answer>, options, error);
    return false;
  }
  return yield call(confirm<Answer>, options, answer);
}

function* undo<Answer>(options: PerformWriteOptions<Answer>, error: unknown): SagaIterator<void> {
  const { ctx, handle, revert, onFailure } = options;
  const { restores, stashed } = settleWrite(handle, false);
  if (error instanceof StaleWriteError || isStale(ctx)) return;
  onFailure?.(error);

  const isOrphan = error instanceof TempInsertFailedError;
  const restored = restore(restores, isOrphan ? [] : revert?.());
  // Other syncs hear nothing of what the backend doesn't have, and would leave it here for good.
  if (bringUnbacked(restores)) attempt(requireFullSync);
  const merged = attemptOrSyncAll(() => mergeStash(ctx.userId, stashed));
  // The user already knows that the list or watchlist couldn't be created.
  const isKnown = isOrphan && error.registered;
  if (!isOrphan) reportWriteFailure(toUserDataError(error), error, options);
  else if (!isKnown) notify({ messageKey: options.errorMessage }, 'error');
  // Only now: if the page dies before it has told of the failure, the next one does.
  attempt(clearMark);
  if (!isKnown || !restored || !merged) yield put(syncUserData('revert'));
}

function* confirm<Answer>(
  { ctx, handle, onSuccess }: PerformWriteOptions<Answer>,
  answer: Answer,
): SagaIterator<boolean> {
  const { restores } = settleWrite(handle, true);
  if (isStale(ctx)) return false;
  // An earlier change of the same thing had failed, and waited for this one.
  const restored = restore(restores);
  const recorded = attemptOrSyncAll(() => onSuccess?.(answer));
  attempt(clearMark);
  if (!restored || !recorded || restores.length > 0) yield put(syncUserData('revert'));
  if (store.getState().tempReducer.offline) yield put(setOffline(false));
  yield put(userDataWriteConfirmed());
  return true;
}

const restore = (restores: readonly KeyRestore[], extra?: readonly RestoreOp[]): boolean =>
  attemptOrSyncAll(() => clearSelectionIf(applyRestores(restores, extra)));

function mergeStash(userId: string, { collection_items, watchlist, collection_sales }: StashedRows): void {
  mergeItemPage(userId, 'collection_items', collection_items, isPending);
  mergeItemPage(userId, 'watchlist', watchlist);
  mergeItemPage(userId, 'collection_sales', collection_sales);
}

function clearMark(): void {
  if (!hasUnsettledWrites()) clearUnsettledWrites();
}

function attempt(work: () => void): boolean {
  try {
    work();
    return true;
  } catch (error) {
    recordErrorOnce(error);
    return false;
  }
}

/** After a failure here the device's data may differ from the backend's; a full sync repairs it. */
function attemptOrSyncAll(work: () => void): boolean {
  const done = attempt(work);
  if (!done) attempt(requireFullSync);
  return done;
}
