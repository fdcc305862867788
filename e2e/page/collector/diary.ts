// What the user did, what the device showed of it, and what it said when its turn at the backend had come. Written
// where it outlives the page: the user has seen it, even if the page dies right after.
import { isPageLeft } from '@platform/ownership';
import { ensureItems } from '@app/lib/catalog/itemCache';
import { dismissNotice } from '@app/lib/notices';
import { getNotices, subscribeNotices } from '@app/lib/notices/queue';
import { toUserDataError } from '@app/services/userData';
import { store } from '@app/store';
import type { AppAction } from '@app/store/handle';
import { aliasOf, getGeneration } from '@app/store/sync/pending';
import { OFFLINE_TOAST_INTERVAL_MS } from '@app/store/sync/pipeline';
import { enqueueRetryingWrite, enqueueWrite } from '@app/store/sync/writeQueue';
import { ITEMS } from './commands';
import type { State } from './state';

/** What a command made of a thing on the device: it was shown as done. */
export interface Claim {
  thing: string;
  before: State[string] | null;
  after: State[string] | null;
}

export interface Deed {
  command: { type: string; [field: string]: unknown };
  claims: Claim[];
  start: number;
  /** When the backend had answered. Null until then, and for good if the page has died before. */
  end: number | null;
  /** What the user was told of its failure. */
  notices: string[];
  /** Without a network the app says so once in a while, and not for each change. */
  isHushed: boolean;
  /** It waited behind a change that got no answer, and failed with it, under one notice. */
  isSilenced: boolean;
}

const PREFIX = 'deed ';
const OFFLINE = 'toasts:general.offlineNotSaved';
/** Of what an earlier page had left in the outbox: another device has changed the same. */
const UNSURE = ['toasts:collection.changesUnsure', 'toasts:collection.lastChangeUnsure'];

/** The time that both devices share: the page's own clock is put forward, that of its files is not. */
export const realTime = (): number => new File([], '').lastModified;

const stored = (): [key: string, deed: Deed][] =>
  Object.keys(localStorage)
    .filter((key) => key.startsWith(PREFIX))
    .sort()
    .map((key) => [key, JSON.parse(localStorage.getItem(key)!) as Deed]);

/** Those of this page that wait for the backend. It is the first one's turn. */
const waiting: [key: string, deed: Deed][] = [];
let ofDeadPages = stored().filter(([, { end }]) => end === null);
let count = Number(stored().at(-1)?.[0].slice(PREFIX.length) ?? 0);
let offlineAt = -Infinity;

/** Under the ids that the backend has given by now. */
function keep([key, deed]: [string, Deed]): void {
  const numbered = (name: string, value: unknown) => {
    if (name === 'thing') return (value as string).replace(/(?<= ).*/, (id) => aliasOf(id));
    if (/listId$/i.test(name) && typeof value === 'string') return aliasOf(value);
    const isContainer = name === 'collection_id' || name === 'watchlist_id';
    return isContainer && value !== null ? Number(aliasOf(String(value))) : value;
  };
  localStorage.setItem(key, JSON.stringify(deed, numbered));
}

let aliases = store.getState().tempReducer.idAliases;
store.subscribe(() => {
  if (aliases === store.getState().tempReducer.idAliases) return;
  aliases = store.getState().tempReducer.idAliases;
  // This page may die before it has followed the earlier ones, and the next one isn't told the ids again.
  [...ofDeadPages, ...waiting].forEach(keep);
});

export function noteDeed(command: AppAction, start: number, before: State, after: State): void {
  const claims = [...new Set([...Object.keys(before), ...Object.keys(after)])]
    .map((thing) => ({ thing, before: before[thing] ?? null, after: after[thing] ?? null }))
    .filter((claim) => JSON.stringify(claim.before) !== JSON.stringify(claim.after));
  const deed: Deed = {
    ...{ command: { ...command }, claims, start, end: null },
    ...{ notices: [], isHushed: false, isSilenced: false },
  };
  const entry: (typeof waiting)[number] = [PREFIX + String(++count).padStart(6, '0'), deed];
  waiting.push(entry);
  if (waiting.length === 1) beginTurn();
  else keep(entry);
  // Changes go to the backend one by one: when a job right behind the command's has ended, so has the command.
  queueMicrotask(
    () =>
      void enqueueWrite(getGeneration(), async () => {})
        .catch((failure: unknown) => {
          // The requests of a page that is left fail too, and that silences nothing.
          if (isPageLeft()) return;
          // At once, since the page may die before the turn has ended.
          deed.isSilenced = ['network', 'timeout'].includes(toUserDataError(failure).kind);
          keep(entry);
        })
        // What the user is told of a failure comes a step after it.
        .then(() => setTimeout(endTurn)),
  );
}

function beginTurn(): void {
  if (!waiting[0]) return;
  waiting[0][1].isHushed = Date.now() - offlineAt < OFFLINE_TOAST_INTERVAL_MS;
  keep(waiting[0]);
}

function endTurn(): void {
  // What ends with its page goes on in the next one.
  if (isPageLeft()) return;
  const [key, deed] = waiting.shift()!;
  const isHushed = deed.isHushed && store.getState().tempReducer.offline;
  keep([key, { ...deed, end: realTime(), isHushed }]);
  beginTurn();
}

/** To be called once the app has taken up what earlier pages had left: it is delivered before all else. */
export async function followDeadPages(): Promise<void> {
  await enqueueRetryingWrite(getGeneration(), async () => {}).catch(() => {});
  // What is told of them names cards, which the app looks up first.
  await ensureItems(ITEMS);
  setTimeout(() => {
    for (const [key, deed] of ofDeadPages) keep([key, { ...deed, end: realTime() }]);
    ofDeadPages = [];
  });
}

/** Those that have ended since the last call. */
export function takeDeeds(): Deed[] {
  const over = stored().filter(([, { end }]) => end !== null);
  for (const [key] of over) localStorage.removeItem(key);
  return over.map(([, deed]) => deed);
}

export const isSettled = (): boolean => waiting.length === 0 && ofDeadPages.length === 0;

let isListening = true;

/** Ignores notices during the work: what a command says at once doesn't belong to the earlier one that is waiting. */
export function unheard(work: () => void): void {
  isListening = false;
  work();
  isListening = true;
}

function hear(text: string, names = ''): void {
  if (text === OFFLINE) offlineAt = Date.now();
  const isMeant = ([, deed]: [string, Deed]) => !names || names.includes('…') || isNamed(deed, names);
  for (const entry of UNSURE.includes(text) ? ofDeadPages.filter(isMeant) : waiting.slice(0, 1)) {
    entry[1].notices.push(text);
    keep(entry);
  }
}

/** Cards are called by their number. */
const isNamed = ({ claims }: Deed, names: string): boolean =>
  claims.some(({ before, after }) =>
    [before, after].some((state) =>
      names.split(', ').includes(String(state?.name ?? `Card ${state?.item_id}`)),
    ),
  );

const wordsOf = (message: string | { messageKey: string; params?: object | null }): [string, string?] =>
  typeof message === 'string'
    ? [message]
    : [message.messageKey, (message.params as { names?: string } | null | undefined)?.names];

let lastRead = -1;
function readNotices(): void {
  for (const notice of getNotices().queue.filter(({ id }) => id > lastRead)) {
    lastRead = notice.id;
    if (isListening && notice.type === 'text' && notice.kind !== 'success') hear(...wordsOf(notice.message));
    // A visible notice would swallow the next one of the same text.
    queueMicrotask(() => dismissNotice(notice.id));
  }
}
subscribeNotices(readNotices);
readNotices();
