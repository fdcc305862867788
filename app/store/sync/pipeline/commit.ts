/**
 * An optimistic update of the user's data: made on the device at once and kept there until the backend has answered,
 * then sent, and rolled back if that refuses it.
 */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import { dismissNotice, notify } from '@app/lib/notices';
import { write } from '@app/lib/userData/db';
import { keepChange } from '@app/lib/userData/writes';
import { recordErrorOnce } from '@app/utils/logs';
import { kindOf, type Change } from '../changes';
import { sendChange } from '../changes/send';
import { beginWrite, registerTempInsert, settleWrite, type WriteEntry } from '../pending';
import { enqueueWrite } from '../writeQueue';
import type { WriteContext } from './context';
import { applyRestores } from './restores';
import { idOf, performWrite, type SentChange } from './write';

/** A change for the backend, with all that it replaces on the device. */
export interface Step {
  change: Change;
  entries: readonly WriteEntry[];
}

interface Commit {
  /** Sent one after the other. */
  steps: readonly Step[];
  /** All of them on the device, in one transaction. */
  local: () => unknown;
  /** Runs once the device has them. May answer a notice, which goes again if the backend refuses. */
  applied?: () => number | void;
}

/** Ends when the backend has answered. When the device can't store it, the user is told and nothing is sent. */
export function* commitChanges(ctx: WriteContext, { steps, local, applied }: Commit): SagaIterator<void> {
  const kept = keepLocally(ctx, steps, local);
  if (!kept) return;
  const notice = applied?.();
  const sent = kept.map((one) => ({ ...one, answer: sendInTurn(ctx, one.change) }));
  let isConfirmed = true;
  for (const one of sent) {
    isConfirmed = (yield call(performWrite, ctx, one)) && isConfirmed;
    underWay.delete(one.seq);
  }
  if (!isConfirmed && notice !== undefined) dismissNotice(notice);
}

/** The changes of the outbox that this page is sending, with the generation that they belong to. */
const underWay = new Map<number, number>();

export const isUnderWay = (seq: number, { gen }: WriteContext): boolean => underWay.get(seq) === gen;

type KeptStep = Omit<SentChange, 'answer'>;

function keepLocally(ctx: WriteContext, steps: readonly Step[], local: () => unknown): KeptStep[] | null {
  const begun = steps.map(({ change, entries }) => ({ change, entries, handle: beginWrite(entries) }));
  try {
    const kept = write(() => {
      local();
      return begun.map(({ change, entries, handle }) => ({
        change,
        handle,
        seq: keepChange(ctx.userId, JSON.stringify({ change, entries })),
      }));
    });
    for (const { seq } of kept) underWay.set(seq, ctx.gen);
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
function sendInTurn(ctx: WriteContext, change: Change): Promise<unknown> {
  const { creates } = kindOf(change);
  const answer = enqueueWrite(ctx.gen, () => sendChange(ctx, change));
  if (creates) registerTempInsert(creates(change.sent), answer.then(idOf));
  // It is looked at only when the changes before it have been dealt with.
  answer.catch(() => {});
  return answer;
}
