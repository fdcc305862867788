/**
 * The queue of notices (toasts), shown one after the other. Nothing is drawn here: the notice layer shows the head of
 * the queue and says when it has appeared, since only then does its time begin to run.
 */
import type { WatchEntry } from '@app/actions/collectionActions';
import { createSignal } from '@platform/signal';

export const NOTICE_SHORT_MS = 2500;
export const NOTICE_LONG_MS = 4000;
export const NOTICE_ERROR_MS = 4000;
export const WATCHLIST_SNACK_MS = 4000;

export type NoticeKind = 'info' | 'success' | 'error';

/** A key is translated only when the notice shows, in whatever language the app speaks by then. */
interface MessageByKey {
  messageKey: string;
  params?: Record<string, unknown> | null;
}

export type NoticeMessage = string | MessageByKey;

interface TextNotice {
  id: number;
  type: 'text';
  kind: NoticeKind;
  message: NoticeMessage;
  durationMs: number;
}

interface WatchlistPayload {
  kind: 'added' | 'removed';
  /** The id as the caller knew it, which may be a temporary one. */
  watchlistId: string;
  itemId: string;
  /** The new entry's id, for "added". */
  clientId?: string;
  /** The entries that were removed, for "removed", so that they can be put back. */
  removed?: readonly WatchEntry[];
}

export interface WatchlistNotice extends WatchlistPayload {
  id: number;
  type: 'watchlist';
  durationMs: number;
}

export type Notice = TextNotice | WatchlistNotice;

/** Something that goes on for a while. It shows while no notice does. */
export interface BackgroundNotice {
  messageKey: string;
}

export interface NoticeSnapshot {
  readonly queue: readonly Notice[];
  /** The head's id once it is on the screen. */
  readonly shownId: number | null;
  readonly background: BackgroundNotice | null;
}

let snapshot: NoticeSnapshot = { queue: [], shownId: null, background: null };
let nextId = 1;
let timer: ReturnType<typeof setTimeout> | undefined;
/** The time of the notice on the screen: when its timer was last started, and for how many milliseconds. */
let since = 0;
let left = 0;
const changed = createSignal();

function change(changes: Partial<NoticeSnapshot>) {
  snapshot = { ...snapshot, ...changes };
  changed.emit();
}

function startTimer({ id }: Notice, durationMs: number) {
  clearTimeout(timer);
  since = Date.now();
  left = durationMs;
  timer = setTimeout(() => {
    if (snapshot.queue[0]?.id === id) change({ queue: snapshot.queue.slice(1), shownId: null });
  }, durationMs);
}

/** Pauses the timer of the notice on the screen while somebody uses its buttons. */
export function holdTime(isHeld: boolean): void {
  const [head] = snapshot.queue;
  if (!head || head.id !== snapshot.shownId) return;
  if (!isHeld) return startTimer(head, left);
  clearTimeout(timer);
  left -= Date.now() - since;
}

/** The queue without some notices; the shown one's time ends with it. */
function remove(isGone: (notice: Notice) => boolean) {
  const queue = snapshot.queue.filter((notice) => !isGone(notice));
  if (queue.length === snapshot.queue.length) return;
  const shownStays = queue[0]?.id === snapshot.shownId;
  if (!shownStays) clearTimeout(timer);
  change({ queue, shownId: shownStays ? snapshot.shownId : null });
}

const isBlank = (message: NoticeMessage | null | undefined) =>
  !(typeof message === 'string' ? message : message?.messageKey)?.trim();

const isSameMessage = (one: NoticeMessage, other: NoticeMessage) =>
  typeof one === 'string' || typeof other === 'string'
    ? one === other
    : one.messageKey === other.messageKey &&
      JSON.stringify(one.params ?? null) === JSON.stringify(other.params ?? null);

/** Returns the notice's id, for whoever may want to take it back, or -1 for a message that says nothing. */
export function notify(
  message: NoticeMessage,
  kind: NoticeKind = 'info',
  { long = false }: { long?: boolean } = {},
): number {
  if (isBlank(message)) return -1;
  const same = snapshot.queue.find(
    (notice) => notice.type === 'text' && notice.kind === kind && isSameMessage(notice.message, message),
  );
  if (same) return same.id;

  const durationMs = kind === 'error' ? NOTICE_ERROR_MS : long ? NOTICE_LONG_MS : NOTICE_SHORT_MS;
  const notice: TextNotice = { id: nextId++, type: 'text', kind, message, durationMs };
  change({ queue: [...snapshot.queue, notice] });
  return notice.id;
}

/** There is one such notice at most: a newer one takes the older one's place, on the screen too. */
export function notifyWatchlist(payload: WatchlistPayload): number {
  const notice: WatchlistNotice = {
    ...payload,
    id: nextId++,
    type: 'watchlist',
    durationMs: WATCHLIST_SNACK_MS,
  };
  const old = snapshot.queue.find(({ type }) => type === 'watchlist');
  if (!old) {
    change({ queue: [...snapshot.queue, notice] });
    return notice.id;
  }
  const isShown = snapshot.shownId === old.id;
  if (isShown) startTimer(notice, notice.durationMs);
  change({
    queue: snapshot.queue.map((queued) => (queued === old ? notice : queued)),
    shownId: isShown ? notice.id : snapshot.shownId,
  });
  return notice.id;
}

export function dismissNotice(id: number): void {
  remove((notice) => notice.id === id);
}

/**
 * Removes notices of success after a change has failed, since what they said may not be true. Returns whether there
 * were any.
 */
export function withdrawSuccesses(): boolean {
  const before = snapshot.queue.length;
  remove((notice) => notice.type === 'watchlist' || notice.kind === 'success');
  return snapshot.queue.length < before;
}

export function setBackgroundNotice(background: BackgroundNotice | null): void {
  if (background !== snapshot.background) change({ background });
}

/** Removes notices about watchlists when the account changes: they aren't for the next user's eyes. */
export function dropAccountNotices(): void {
  remove(({ type }) => type === 'watchlist');
}

/** To be called when the notice layer has put the head of the queue on the screen. */
export function markShown(id: number): void {
  const head = snapshot.queue[0];
  if (head?.id !== id || snapshot.shownId === id) return;
  startTimer(head, head.durationMs);
  change({ shownId: id });
}

export const subscribeNotices = changed.subscribe;

export const getNotices = (): NoticeSnapshot => snapshot;
