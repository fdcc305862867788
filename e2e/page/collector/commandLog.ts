// Logs each command of the user: what the device showed afterwards, and which notices came when the backend answered.
// The log is in local storage, so that it survives a page that crashes: by then the user has seen all of this.
import { isPageLeft } from '@platform/ownership';
import { ensureItems } from '@app/lib/catalog/itemCache';
import { dismissNotice } from '@app/lib/notices';
import { getNotices, subscribeNotices } from '@app/lib/notices/queue';
import { store } from '@app/store';
import type { AppAction } from '@app/store/handle';
import { aliasOf, getGeneration } from '@app/store/sync/pending';
import { enqueueWrite } from '@app/store/sync/writeQueue';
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
}

const PREFIX = 'logged ';
const OFFLINE = 'toasts:general.offlineNotSaved';
/** The notices about changes that another device has overtaken. */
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
    // Refused at once. The app tells so only now and then, and meanwhile an earlier command may be on its way.
    notices: store.getState().tempReducer.offline ? [OFFLINE] : [],
  };
  const entry: (typeof waiting)[number] = [PREFIX + String(++count).padStart(6, '0'), logged];
  waiting.push(entry);
  keep(entry);
  queueMicrotask(() => void answered().then(endTurn));
}

/** Writes are sent one by one, so all have been answered when a job that is queued right behind them ends. */
const answered = () => enqueueWrite(getGeneration(), async () => {}).then(nextStep, nextStep);

/**
 * The notice of a failure comes within the same step. A message ends that before the next answer can come; the page's
 * timers are mocked, and may be late.
 */
function nextStep(): Promise<unknown> {
  const { port1, port2 } = new MessageChannel();
  port2.postMessage(null);
  return new Promise((resolve) => (port1.onmessage = resolve));
}

function endTurn(): void {
  // The next page sends the rest of the outbox.
  if (isPageLeft()) return;
  const [key, logged] = waiting.shift()!;
  keep([key, { ...logged, end: realTime() }]);
}

/** Marks the commands of earlier pages as answered once the app has sent their outbox, which comes before all else. */
export async function finishEarlierPages(): Promise<void> {
  await answered();
  // The notice about them names their cards, so it comes after those have been loaded.
  await ensureItems(ITEMS);
  await nextStep();
  for (const [key, logged] of fromEarlierPages) keep([key, { ...logged, end: realTime() }]);
  fromEarlierPages = [];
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
  if (text === OFFLINE) return;
  const isMeant = ([, logged]: [string, LoggedCommand]) =>
    !names || names.includes('…') || isNamed(logged, names);
  const isUnsure = UNSURE.includes(text) && fromEarlierPages.length > 0;
  for (const entry of isUnsure ? fromEarlierPages.filter(isMeant) : waiting.slice(0, 1)) {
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
