/** Handles the backend's answer to a change: the server's ids and times are stored, or the change is rolled back. */
import type { SagaIterator } from 'redux-saga';
import { call, put } from 'redux-saga/effects';
import { syncUserData, userDataWriteConfirmed } from '@app/actions/collectionActions';
import { setOffline } from '@app/actions/tempActions';
import { notify } from '@app/lib/notices';
import { write } from '@app/lib/userData/db';
import { noteCreation, removeFromOutbox, requireFullSync } from '@app/lib/userData/writes';
import { toUserDataError, UserDataError } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { kindOf, type Change } from '../changes';
import { mergeItemPage } from '../merge';
import type { Delivery } from '../outbox/deliver';
import { reportOvertaken } from '../outbox/notice';
import {
  isPending,
  SessionOverError,
  settleWrite,
  StaleWriteError,
  TempInsertFailedError,
  type PendingWrite,
  type StashedRows,
} from '../pending';
import { clearSelectionIf, isStale, type WriteContext } from './context';
import { reportWriteFailure } from './failures';
import { applyRestores, restoresUnconfirmed } from './restores';

export interface SentChange {
  change: Change;
  handle: PendingWrite;
  /** Its place in the outbox. */
  seq: number;
  delivery: Promise<Delivery>;
}

/** Waits for the answer. True when the backend has confirmed the change. */
export function* takeAnswer(ctx: WriteContext, sent: SentChange): SagaIterator<boolean> {
  let delivery: Delivery;
  try {
    delivery = yield call(() => sent.delivery);
  } catch (error) {
    // After a session that has ended the next sign-in finds the change in the outbox.
    if (!(error instanceof SessionOverError)) yield call(undo, ctx, sent, error);
    return false;
  }
  return yield call(confirm, ctx, sent, delivery);
}

function* undo(ctx: WriteContext, { change, handle, seq }: SentChange, error: unknown): SagaIterator<void> {
  const { restores, stashed } = settleWrite(handle, false);
  if (error instanceof StaleWriteError || isStale(ctx)) return;
  const { revert, ended, ...texts } = kindOf(change);

  const isOrphan = error instanceof TempInsertFailedError;
  const restored = attemptOrSyncAll(() => {
    // In one transaction: the next start sends what it finds in the outbox.
    const removedLists = write(() => {
      removeFromOutbox(seq);
      return applyRestores(restores, isOrphan ? [] : revert?.(change.sent));
    });
    clearSelectionIf(removedLists);
  });
  if (!restored) attempt(() => removeFromOutbox(seq));
  // An incremental sync never hears of rows that the backend doesn't have, so only a full one removes them here.
  if (restoresUnconfirmed(restores)) attempt(requireFullSync);
  const merged = attemptOrSyncAll(() => mergeStash(ctx.userId, stashed));
  ended?.(ctx, change.sent, error);
  // The user already knows that the list or watchlist couldn't be created.
  const isKnown = isOrphan && error.registered;
  if (!isOrphan) reportWriteFailure(toUserDataError(error), error, texts);
  else if (!isKnown) notify({ messageKey: texts.errorMessage }, 'error');
  if (!isKnown || !restored || !merged) yield put(syncUserData('revert'));
}

function* confirm(
  ctx: WriteContext,
  sent: SentChange,
  { received, overtaken }: Delivery,
): SagaIterator<boolean> {
  const settled = settleSaved(ctx, sent, received);
  if (isStale(ctx)) return false;
  reportOvertaken(overtaken);
  if (!settled || !received) yield put(syncUserData('revert'));
  if (store.getState().tempReducer.offline) yield put(setOffline(false));
  yield put(userDataWriteConfirmed());
  return true;
}

/** Stands for an answer that was lost although the backend has the change: only the next sync shows what came of it. */
const ANSWER_LOST = new UserDataError('the answer was lost', 'timeout', '', 0);

/**
 * Settles a change that the backend has: takes it out of the outbox and stores the answer, unless that was lost.
 * Returns false when only a sync can make the device agree with the backend again.
 */
export function settleSaved(
  ctx: WriteContext,
  { change, handle, seq }: Omit<SentChange, 'delivery'>,
  received: Delivery['received'],
): boolean {
  const { restores } = settleWrite(handle, true);
  if (isStale(ctx)) return true;
  const { confirmed, creates, ended } = kindOf(change);
  // An earlier change of the same unit had failed, and its rollback waited for this one.
  const restored = attemptOrSyncAll(() => clearSelectionIf(applyRestores(restores)));
  const recorded = attemptOrSyncAll(() => received && confirmed?.(received.answer, change.sent));
  attempt(() => (creates && received ? noteCreation(seq, idOf(received.answer)) : removeFromOutbox(seq)));
  ended?.(ctx, change.sent, received ? undefined : ANSWER_LOST);
  return restored && recorded && restores.length === 0;
}

/** The id of the list or watchlist that the backend has created. */
export const idOf = (answer: unknown): string => String((answer as { id: number }).id);

function mergeStash(userId: string, { collection_items, watchlist, collection_sales }: StashedRows): void {
  mergeItemPage(userId, 'collection_items', collection_items, isPending);
  mergeItemPage(userId, 'watchlist', watchlist);
  mergeItemPage(userId, 'collection_sales', collection_sales);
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
