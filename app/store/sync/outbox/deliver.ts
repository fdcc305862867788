/**
 * Brings a change to the backend, however long that takes. When no answer comes, nobody knows whether it has arrived: the
 * backend is read first, and the change is sent only if what it changes is still as it was, since a second sending may
 * undo what another device has done meanwhile.
 */
import { setOffline } from '@app/actions/tempActions';
import { toUserDataError } from '@app/services/userData';
import { store } from '../../handle';
import { kindOf, type Change } from '../changes';
import { sendChange, withSession } from '../changes/send';
import { parseItemKey, type WriteKey } from '../keys';
import { aliasOf, StaleWriteError, type WriteEntry } from '../pending';
import { isStale, type WriteContext } from '../pipeline/context';
import { readUnits } from './readUnits';
import { comparable, judge } from './verdict';

/** A change with all that it replaces on the device. */
export interface Step {
  change: Change;
  entries: readonly WriteEntry[];
}

/** What came of a change, once the backend has it. */
export interface Delivery {
  /** Missing when the backend had the change already, and the answer was lost. */
  received?: { answer: unknown };
  /** What another device has changed meanwhile: only the user can tell which state is right. */
  overtaken: readonly WriteEntry[];
}

/** The backoff between two retries. It ends early when the app hears that the backend is back. */
const PAUSES_MS = { first: 2000, longest: 60_000 };
/** A backend that goes on failing with the same change must not hold up all others for ever. */
const MOST_SERVER_ERRORS = 5;

const isUnanswered = (error: unknown): boolean =>
  ['network', 'timeout'].includes(toUserDataError(error).kind);

/** Sends a change for the first time. Fails only when the backend refuses it, or the session is over. */
export async function deliverNew(ctx: WriteContext, step: Step): Promise<Delivery> {
  try {
    return { received: { answer: await sendChange(ctx, step.change) }, overtaken: [] };
  } catch (error) {
    if (!isUnanswered(error)) throw error;
    return deliverAgain(ctx, step, []);
  }
}

/** Delivers a change that may have been sent before. `later` are the entries of those that were made after it. */
export async function deliverAgain(
  ctx: WriteContext,
  step: Step,
  later: readonly WriteEntry[],
): Promise<Delivery> {
  let serverErrors = 0;
  for (let pause = PAUSES_MS.first; ; pause = Math.min(pause * 2, PAUSES_MS.longest)) {
    try {
      return await sendIfOpen(ctx, step, later);
    } catch (error) {
      const { kind, status } = toUserDataError(error);
      // A row that another device has removed is reported with status 500 too, and stays removed.
      const mayRecover = kind === 'server' && status >= 500 && ++serverErrors < MOST_SERVER_ERRORS;
      if (!(isUnanswered(error) || mayRecover) || isStale(ctx)) throw error;
      if (isUnanswered(error)) store.dispatch(setOffline(true));
      await backOnline(ctx, pause);
    }
  }
}

async function sendIfOpen(
  ctx: WriteContext,
  { change, entries: stored }: Step,
  later: readonly WriteEntry[],
): Promise<Delivery> {
  const { creates, only, removes, recognised } = kindOf(change);
  const send = async (sent = change.sent): Promise<Delivery> => {
    // Another user may have signed in while the backend was read.
    if (isStale(ctx)) throw new StaleWriteError();
    return { received: { answer: await sendChange(ctx, { ...change, sent } as Change) }, overtaken: [] };
  };
  // Creating is idempotent: the backend recognises by the client id what it has created already.
  if (creates) return send();

  const entries = underServerIds(stored);
  const sure = new Set(recognised?.(change.sent));
  const isSure = ({ key }: WriteEntry) => sure.has(parseItemKey(key)?.clientId ?? '');
  const doubtful = entries.filter((entry) => !isSure(entry));
  const keys = comparable(doubtful).map(({ key }) => key);
  const found = await withSession(() => readUnits(ctx.userId, keys));
  const judged = judge(doubtful, only !== undefined, found, underServerIds(later));
  const ofVerdict = (wanted: string) =>
    judged.filter(({ verdict }) => verdict === wanted).flatMap((group) => group.entries);

  const overtaken = ofVerdict('overtaken');
  const open = [...ofVerdict('open'), ...entries.filter(isSure)];
  if (open.length === 0) return { overtaken };
  if (removes) {
    const known = entries.filter(({ key }) => parseItemKey(key) && found(key)).length;
    if ((await withSession(() => removes(change.sent))) > known) return { overtaken: open };
  }
  const clientIds = new Set(open.flatMap(({ key }) => parseItemKey(key)?.clientId ?? []));
  return { ...(await send(only?.(change.sent, clientIds))), overtaken };
}

/** Replaces temporary ids by the backend's, for lists and watchlists that have been created meanwhile. */
export const underServerIds = (entries: readonly WriteEntry[]): WriteEntry[] =>
  entries.map((entry) => ({ ...entry, key: underServerId(entry.key) }));

const underServerId = (key: WriteKey): WriteKey =>
  key.replace(/^([cw]:)(-\d+)/, (_, kind: string, id: string) => kind + aliasOf(id));

function backOnline(ctx: WriteContext, limit: number): Promise<void> {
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
      // The next user's changes wait behind this one.
      if ((wasOffline && !offline) || isStale(ctx)) end();
      wasOffline = offline;
    });
  });
}
