/**
 * Carries on with the changes that an earlier page left in the outbox. The backend is read first: a change is sent only
 * if what it changes is still as it was, since a second sending may undo what another device has done meanwhile.
 */
import { syncUserData } from '@app/actions/collectionActions';
import { setOffline } from '@app/actions/tempActions';
import { write } from '@app/lib/userData/db';
import { getOutbox, markChangesApplied, requireFullSync } from '@app/lib/userData/writes';
import { toUserDataError } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import { kindOf, type Change } from '../changes';
import { sendChange, SessionOverError } from '../changes/send';
import { parseItemKey, type WriteKey } from '../keys';
import {
  aliasOf,
  beginWrite,
  registerTempInsert,
  renameContainer,
  type PendingWrite,
  type WriteEntry,
} from '../pending';
import { applyRestores, idOf, isInFlight, isStale, settleSaved, type WriteContext } from '../pipeline';
import { enqueueRetryingWrite } from '../writeQueue';
import { notifyUnsure } from './notice';
import { readUnits } from './readUnits';
import { comparable, judge } from './verdict';

interface Kept {
  seq: number;
  change: Change;
  entries: readonly WriteEntry[];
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

/** The backoff between two retries. It ends early when the app hears that the backend is back. */
const PAUSES_MS = { first: 2000, longest: 60_000 };
/** A backend that goes on failing with the same change must not hold up all others for ever. */
const MOST_SERVER_ERRORS = 5;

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
    const { change, entries } = JSON.parse(body) as Omit<Kept, 'seq'>;
    if (serverId === null) return [{ seq, change, entries, isApplied }];
    const tempId = kindOf(change).creates!(change.sent);
    renameContainer(change.kind === 'createList' ? 'c' : 'w', tempId, serverId);
    return [];
  });
  if (kept.length === 0) return;
  if (kept.some(({ isApplied }) => !isApplied)) applyAgain(ctx, kept);

  const resumed = kept.map((one): Resumed => {
    const { creates } = kindOf(one.change);
    const entries = underServerIds(one.entries);
    const creation = creates && expectCreation(creates(one.change.sent));
    return { ...one, entries, handle: beginWrite(entries), creation };
  });
  void enqueueRetryingWrite(ctx.gen, () => deliverAll(ctx, resumed)).catch(recordErrorOnce);
}

function expectCreation(tempId: string): Creation {
  let creation!: Creation;
  registerTempInsert(tempId, new Promise((succeed, fail) => (creation = { succeed, fail })));
  return creation;
}

function applyAgain({ userId }: WriteContext, kept: readonly Kept[]): void {
  write(() => {
    for (const { entries } of kept)
      applyRestores(
        underServerIds(entries).flatMap((entry) =>
          'hold' in entry ? [] : [{ key: entry.key, value: entry.after }],
        ),
      );
    markChangesApplied(userId);
  });
}

/** Replaces temporary ids by the backend's, for lists and watchlists that have been created meanwhile. */
const underServerIds = (entries: readonly WriteEntry[]): WriteEntry[] =>
  entries.map((entry) => ({ ...entry, key: underServerId(entry.key) }));

const underServerId = (key: WriteKey): WriteKey =>
  key.replace(/^([cw]:)(-\d+)/, (_, kind: string, id: string) => kind + aliasOf(id));

async function deliverAll(ctx: WriteContext, kept: readonly Resumed[]): Promise<void> {
  const unsure: WriteEntry[] = [];
  for (const [place, one] of kept.entries()) {
    const later = kept.slice(place + 1).flatMap(({ entries }) => entries);
    try {
      unsure.push(...(await withRetries(ctx, () => deliver(ctx, one, later))));
    } catch (error) {
      // The rest stays in the outbox until the next sign-in.
      const isSessionOver = error instanceof SessionOverError || toUserDataError(error).status === 401;
      if (isSessionOver || isStale(ctx)) return;
      recordErrorOnce(error);
      one.creation?.fail(error);
      settleSaved(ctx, one);
      unsure.push(...one.entries);
    }
  }
  if (unsure.length > 0) {
    requireFullSync();
    notifyUnsure(unsure);
  }
  store.dispatch(syncUserData('session'));
}

/** Returns the entries that another device has changed meanwhile: only the user can tell which state is right. */
async function deliver(
  ctx: WriteContext,
  kept: Resumed,
  later: readonly WriteEntry[],
): Promise<WriteEntry[]> {
  const { change, creation } = kept;
  const { creates, only, removes } = kindOf(change);
  // Creating is idempotent: the backend recognises by the client id what it has created already.
  if (creates) {
    const answer = await sendChange(ctx, change);
    settleSaved(ctx, kept, { answer });
    creation?.succeed(idOf(answer));
    return [];
  }

  const entries = underServerIds(kept.entries);
  const found = await readUnits(
    ctx.userId,
    comparable(entries).map(({ key }) => key),
  );
  const judged = judge(entries, only !== undefined, found, underServerIds(later));
  const ofVerdict = (wanted: string) =>
    judged.filter(({ verdict }) => verdict === wanted).flatMap((group) => group.entries);
  const open = ofVerdict('open');
  if (open.length > 0 && removes) {
    const known = entries.filter(({ key }) => parseItemKey(key) && found(key)).length;
    if ((await removes(change.sent)) > known) {
      settleSaved(ctx, kept);
      return open;
    }
  }
  if (open.length > 0) {
    const clientIds = new Set(open.flatMap(({ key }) => parseItemKey(key)?.clientId ?? []));
    const sent = only ? only(change.sent, clientIds) : change.sent;
    const answer = await sendChange(ctx, { ...change, sent } as Change);
    settleSaved(ctx, kept, { answer });
  } else {
    settleSaved(ctx, kept);
  }
  return ofVerdict('overtaken');
}

/** Retries for as long as the backend can't be reached, and a few times when it answers with a server error. */
async function withRetries<Answer>(ctx: WriteContext, work: () => Promise<Answer>): Promise<Answer> {
  let serverErrors = 0;
  for (let pause = PAUSES_MS.first; ; pause = Math.min(pause * 2, PAUSES_MS.longest)) {
    try {
      return await work();
    } catch (error) {
      const { kind, status } = toUserDataError(error);
      const isUnreachable = kind === 'network' || kind === 'timeout';
      // A row that another device has removed is reported with status 500 too, and stays removed.
      const mayRecover = kind === 'server' && status >= 500 && ++serverErrors < MOST_SERVER_ERRORS;
      if (!(isUnreachable || mayRecover) || isStale(ctx)) throw error;
      if (isUnreachable) store.dispatch(setOffline(true));
      await backOnline(pause);
    }
  }
}

function backOnline(limit: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      leave();
      resolve();
    };
    const timer = setTimeout(end, limit);
    let wasOffline = store.getState().tempReducer.offline;
    const leave = store.subscribe(() => {
      const { offline } = store.getState().tempReducer;
      if (wasOffline && !offline) end();
      wasOffline = offline;
    });
  });
}
