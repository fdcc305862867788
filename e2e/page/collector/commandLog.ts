// Logs each command of the user: what the device showed afterwards, and which notices came when the backend answered.
// The log is in local storage, so that it survives a page that crashes: by then the user has seen all of this.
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

/** How a command changed a unit on the device, where the user saw the result at once. */
export interface ShownChange {
  unit: string;
  before: State[string] | null;
  after: State[string] | null;
}

export interface LoggedCommand {
  command: { type: string; [field: string]: unknown };
  changes: ShownChange[];
  start: number;
  /** When the backend had answered; null until then. */
  end: number | null;
  /** The keys of the notices that told the user of a failure. */
  notices: string[];
  /** A failure may have had no notice, since the app tells only now and then that it is offline. */
  isNoticeThrottled: boolean;
  /** It was queued behind a change without an answer and failed with that. There is one notice for both. */
  sharesNotice: boolean;
}

const PREFIX = 'logged ';
const OFFLINE = 'toasts:general.offlineNotSaved';
/** The notices about changes of an earlier page that another device has overtaken. */
const UNSURE = ['toasts:collection.changesUnsure', 'toasts:collection.lastChangeUnsure'];

/** The machine's real time, which both devices share. The page's clock is mocked, but not the one that dates files. */
export const realTime = (): number => new File([], '').lastModified;

const stored = (): [key: string, logged: LoggedCommand][] =>
  Object.keys(localStorage)
    .filter((key) => key.startsWith(PREFIX))
    .sort()
    .map((key) => [key, JSON.parse(localStorage.getItem(key)!) as LoggedCommand]);

/** The commands of this page that the backend has not answered. The first one is being sent. */
const waiting: [key: string, logged: LoggedCommand][] = [];
let fromEarlierPages = stored().filter(([, { end }]) => end === null);
let count = Number(stored().at(-1)?.[0].slice(PREFIX.length) ?? 0);
let offlineAt = -Infinity;

/** Stores the entry, with temporary ids replaced by those that the backend has given by now. */
function keep([key, logged]: [string, LoggedCommand]): void {
  const numbered = (name: string, value: unknown) => {
    if (name === 'unit') return (value as string).replace(/(?<= ).*/, (id) => aliasOf(id));
    if (/listId$/i.test(name) && typeof value === 'string') return aliasOf(value);
    const isContainer = name === 'collection_id' || name === 'watchlist_id';
    return isContainer && value !== null ? Number(aliasOf(String(value))) : value;
  };
  localStorage.setItem(key, JSON.stringify(logged, numbered));
}

let aliases = store.getState().tempReducer.idAliases;
store.subscribe(() => {
  if (aliases === store.getState().tempReducer.idAliases) return;
  aliases = store.getState().tempReducer.idAliases;
  // Stored at once: if this page crashes, the next one can't find out which temporary ids these were.
  [...fromEarlierPages, ...waiting].forEach(keep);
});

export function logCommand(command: AppAction, start: number, before: State, after: State): void {
  const changes = [...new Set([...Object.keys(before), ...Object.keys(after)])]
    .map((unit) => ({ unit, before: before[unit] ?? null, after: after[unit] ?? null }))
    .filter((change) => JSON.stringify(change.before) !== JSON.stringify(change.after));
  const logged: LoggedCommand = {
    ...{ command: { ...command }, changes, start, end: null },
    ...{ notices: [], isNoticeThrottled: false, sharesNotice: false },
  };
  const entry: (typeof waiting)[number] = [PREFIX + String(++count).padStart(6, '0'), logged];
  waiting.push(entry);
  if (waiting.length === 1) beginTurn();
  else keep(entry);
  // Writes are sent one by one, so the command has been answered when a job that is queued right behind it ends.
  queueMicrotask(
    () =>
      void enqueueWrite(getGeneration(), async () => {})
        .catch((failure: unknown) => {
          // A page that is being left aborts its requests, which isn't a failure of the command.
          if (isPageLeft()) return;
          // Stored at once, since the page may crash before the next step.
          logged.sharesNotice = ['network', 'timeout'].includes(toUserDataError(failure).kind);
          keep(entry);
        })
        // Deferred, since the notice of a failure comes one step later.
        .then(() => setTimeout(endTurn)),
  );
}

function beginTurn(): void {
  if (!waiting[0]) return;
  waiting[0][1].isNoticeThrottled = Date.now() - offlineAt < OFFLINE_TOAST_INTERVAL_MS;
  keep(waiting[0]);
}

function endTurn(): void {
  // The next page sends the rest of the outbox.
  if (isPageLeft()) return;
  const [key, logged] = waiting.shift()!;
  const isNoticeThrottled = logged.isNoticeThrottled && store.getState().tempReducer.offline;
  keep([key, { ...logged, end: realTime(), isNoticeThrottled }]);
  beginTurn();
}

/** Marks the commands of earlier pages as answered once the app has sent their outbox, which comes before all else. */
export async function finishEarlierPages(): Promise<void> {
  await enqueueRetryingWrite(getGeneration(), async () => {}).catch(() => {});
  // The notice about them names their cards, so it comes after those have been loaded.
  await ensureItems(ITEMS);
  setTimeout(() => {
    for (const [key, logged] of fromEarlierPages) keep([key, { ...logged, end: realTime() }]);
    fromEarlierPages = [];
  });
}

/** Removes and returns the commands that were answered since the last call. */
export function takeFinishedCommands(): LoggedCommand[] {
  const over = stored().filter(([, { end }]) => end !== null);
  for (const [key] of over) localStorage.removeItem(key);
  return over.map(([, logged]) => logged);
}

export const isSettled = (): boolean => waiting.length === 0 && fromEarlierPages.length === 0;

let assignsNotices = true;

/** Ignores notices during the work: those that a command shows at once don't belong to the one that is being sent. */
export function ignoringNotices(work: () => void): void {
  assignsNotices = false;
  work();
  assignsNotices = true;
}

function assignNotice(text: string, names = ''): void {
  if (text === OFFLINE) offlineAt = Date.now();
  const isMeant = ([, logged]: [string, LoggedCommand]) =>
    !names || names.includes('…') || isNamed(logged, names);
  for (const entry of UNSURE.includes(text) ? fromEarlierPages.filter(isMeant) : waiting.slice(0, 1)) {
    entry[1].notices.push(text);
    keep(entry);
  }
}

/** Whether the notice names one of the command's units. Cards are named after their number. */
const isNamed = ({ changes }: LoggedCommand, names: string): boolean =>
  changes.some(({ before, after }) =>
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
    if (assignsNotices && notice.type === 'text' && notice.kind !== 'success')
      assignNotice(...wordsOf(notice.message));
    // Dismissed, since the same notice isn't shown twice at a time.
    queueMicrotask(() => dismissNotice(notice.id));
  }
}
subscribeNotices(readNotices);
readNotices();
