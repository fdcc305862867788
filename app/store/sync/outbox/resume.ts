/** Carries on with the changes that an earlier page, or a session that has ended, left in the outbox. */
import { syncUserData } from '@app/actions/collectionActions';
import { write } from '@app/lib/userData/db';
import { getOutbox, markChangesApplied } from '@app/lib/userData/writes';
import { toUserDataError } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { kindOf } from '../changes';
import {
  beginWrite,
  registerTempInsert,
  renameContainer,
  SessionOverError,
  type PendingWrite,
  type WriteEntry,
} from '../pending';
import { applyRestores, idOf, isInFlight, isStale, settleSaved, type WriteContext } from '../pipeline';
import { enqueueWrite } from '../writeQueue';
import { deliverAgain, underServerIds, type Step } from './deliver';
import { reportOvertaken } from './notice';
import { storedUnit } from './storedUnit';
import { comparable, judge } from './verdict';

interface Kept extends Step {
  seq: number;
}

interface Resumed extends Kept {
  handle: PendingWrite;
  /** Set for a list or watchlist that is still to be created: changes of it wait for its id. */
  creation: Creation | undefined;
}

interface Creation {
  succeed(serverId: string): void;
  fail(error: unknown): void;
}

let resumedGeneration: number | undefined;

/**
 * To be called once the device has the user's data, before anything else is sent. Changes that the data lacks, since it
 * was emptied meanwhile, are applied to it again.
 */
export function resumeOutbox(ctx: WriteContext): void {
  if (resumedGeneration === ctx.gen) return;
  resumedGeneration = ctx.gen;
  const left = getOutbox(ctx.userId).filter(({ seq }) => !isInFlight(seq, ctx));
  const kept = left.flatMap(({ seq, body, serverId, isApplied }) => {
    const { change, entries } = JSON.parse(body) as Step;
    if (serverId === null) return [{ seq, change, entries, isApplied }];
    const tempId = kindOf(change).creates!(change.sent);
    renameContainer(change.kind === 'createList' ? 'c' : 'w', tempId, serverId);
    return [];
  });
  if (kept.length === 0) return;
  if (kept.some(({ isApplied }) => !isApplied)) applyAgain(ctx, kept);

  const resumed = kept.map((one): Resumed => {
    const { creates } = kindOf(one.change);
    // They are never rolled back: where the backend refuses one, a sync tells what is right.
    const held = underServerIds(one.entries).map(({ key }) => ({ key, hold: true }) as const);
    const creation = creates && expectCreation(creates(one.change.sent));
    return { ...one, handle: beginWrite(held), creation };
  });
  void enqueueWrite(ctx.gen, () => deliverAll(ctx, resumed)).catch(recordErrorOnce);
}

function expectCreation(tempId: string): Creation {
  let creation!: Creation;
  registerTempInsert(tempId, new Promise((succeed, fail) => (creation = { succeed, fail })));
  return creation;
}

/** Only what is still as it was when the user changed it: the synced data may know of something newer. */
function applyAgain({ userId }: WriteContext, kept: readonly Kept[]): void {
  write(() => {
    for (const { change, entries } of kept) {
      const isDivisible = kindOf(change).only !== undefined;
      const open = judge(underServerIds(entries), isDivisible, storedUnit, []).filter(
        ({ verdict }) => verdict === 'open',
      );
      applyRestores(open.flatMap((group) => group.entries.map(({ key, after }) => ({ key, value: after }))));
    }
    markChangesApplied(userId);
  });
}

async function deliverAll(ctx: WriteContext, kept: readonly Resumed[]): Promise<void> {
  const unsure: WriteEntry[] = [];
  // They leave the outbox once the user hears of them, since this page may go before that.
  const untold: Resumed[] = [];
  let left = kept;
  try {
    while (left.length > 0) {
      const [one, ...others] = left as [Resumed, ...Resumed[]];
      left = others;
      try {
        const later = others.flatMap(({ entries }) => entries);
        const { received, overtaken } = await deliverAgain(ctx, one, later);
        if (overtaken.length > 0) untold.push(one);
        else settleSaved(ctx, one, received);
        if (received) one.creation?.succeed(idOf(received.answer));
        unsure.push(...overtaken);
      } catch (error) {
        // The rest stays in the outbox until the next sign-in.
        const isSessionOver = error instanceof SessionOverError || toUserDataError(error).status === 401;
        if (isSessionOver || isStale(ctx)) return;
        recordErrorOnce(error);
        one.creation?.fail(error);
        untold.push(one);
        unsure.push(...one.entries);
        left = withoutRefused(one.entries, others);
      }
    }
  } finally {
    // Or else changes of a new list would wait for its id for ever, and all others behind them.
    for (const { creation } of kept) creation?.fail(new SessionOverError());
  }
  reportOvertaken(unsure);
  for (const one of untold) settleSaved(ctx, one, undefined);
  store.dispatch(syncUserData('session'));
}

/** The backend is still as it was before a refused change, and the next one of the same unit starts from there. */
function withoutRefused(refused: readonly WriteEntry[], later: readonly Resumed[]): Resumed[] {
  const former = new Map(comparable(refused).map(({ key, before }) => [key, before]));
  return later.map((one) => ({
    ...one,
    entries: one.entries.map((entry) => {
      if ('hold' in entry || !former.has(entry.key)) return entry;
      const before = former.get(entry.key);
      former.delete(entry.key);
      return { ...entry, before };
    }),
  }));
}
