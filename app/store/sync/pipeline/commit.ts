/**
 * An optimistic update of the user's data: made on the device at once and kept there until the backend has answered,
 * then sent, and rolled back if that refuses it.
 */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import { dismissNotice, notify } from '@app/lib/notices';
import { write } from '@app/lib/userData/db';
import { addToOutbox } from '@app/lib/userData/writes';
import { recordErrorOnce } from '@app/utils/logs';
import { kindOf } from '../changes';
import { deliverNew, type Delivery, type Step } from '../outbox/deliver';
import { beginWrite, registerTempInsert, settleWrite } from '../pending';
import { enqueueNewWrite } from '../writeQueue';
import { idOf, takeAnswer, type SentChange } from './answer';
import type { WriteContext } from './context';
import { applyRestores } from './restores';

interface Commit {
  /** Sent one after the other. */
  steps: readonly Step[];
  /** Applies all steps to the device's database, in one transaction with the outbox. */
  local: () => unknown;
  /**
   * Runs once the device has stored the change. It may return the id of a notice, which is dismissed if the backend
   * refuses.
   */
  applied?: () => number | void;
}

/**
 * Returns when the backend has answered. When the device can't store the change, the user is told and nothing is sent.
 */
export function* commitChanges(ctx: WriteContext, { steps, local, applied }: Commit): SagaIterator<void> {
  const kept = storeLocally(ctx, steps, local);
  if (!kept) return;
  const notice = applied?.();
  const sent = kept.map((one, place) => ({ ...one, delivery: enqueueSend(ctx, steps[place]!) }));
  let isConfirmed = true;
  for (const one of sent) {
    isConfirmed = (yield call(takeAnswer, ctx, one)) && isConfirmed;
    inFlight.delete(one.seq);
  }
  if (!isConfirmed && notice !== undefined) dismissNotice(notice);
}

/** The changes of the outbox that this page is sending, with the generation that they belong to. */
const inFlight = new Map<number, number>();

export const isInFlight = (seq: number, { gen }: WriteContext): boolean => inFlight.get(seq) === gen;

type StoredStep = Omit<SentChange, 'delivery'>;

function storeLocally(ctx: WriteContext, steps: readonly Step[], local: () => unknown): StoredStep[] | null {
  const begun = steps.map(({ change, entries }) => ({ change, entries, handle: beginWrite(entries) }));
  try {
    const kept = write(() => {
      local();
      return begun.map(({ change, entries, handle }) => ({
        change,
        handle,
        seq: addToOutbox(ctx.userId, JSON.stringify({ change, entries })),
      }));
    });
    for (const { seq } of kept) inFlight.set(seq, ctx.gen);
    return kept;
  } catch (error) {
    for (const { handle } of begun) attemptRestore(handle);
    recordErrorOnce(error);
    notify({ messageKey: kindOf(steps[0]!.change).errorMessage }, 'error');
    return null;
  }
}

function attemptRestore(handle: ReturnType<typeof beginWrite>): void {
  try {
    applyRestores(settleWrite(handle, false).restores);
  } catch (error) {
    recordErrorOnce(error);
  }
}

/** Changes of a new list or watchlist may be queued from here on: they wait for its id. */
function enqueueSend(ctx: WriteContext, step: Step): Promise<Delivery> {
  const { change } = step;
  const { creates } = kindOf(change);
  const delivery = enqueueNewWrite(ctx.gen, () => deliverNew(ctx, step));
  if (creates)
    registerTempInsert(
      creates(change.sent),
      delivery.then(({ received }) => idOf(received!.answer)),
    );
  // The error is handled once the changes before this one have been, and isn't an unhandled rejection until then.
  delivery.catch(() => {});
  return delivery;
}
