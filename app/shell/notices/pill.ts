/**
 * Decides which notice the pill shows, and when it comes and goes. One notice leaves before the next one enters; a task
 * in the background is shown while there is no other notice.
 */
import { announce } from '@platform/announce';
import { appState } from '@platform/appState';
import { getLockState, subscribeLock } from '@app/lib/biometricLock';
import { i18n } from '@app/lib/i18n';
import {
  dismissNotice,
  getNotices,
  markShown,
  subscribeNotices,
  type BackgroundNotice,
  type Notice,
  type NoticeMessage,
} from '@app/lib/notices/queue';
import { createSignal } from '@platform/signal';

/** The time between one notice's leaving and the next one's entry. */
export const NOTICE_HANDOFF_MS = 250;

export interface Pill {
  readonly notice?: Notice;
  readonly background?: BackgroundNotice;
  /** False while it leaves. */
  readonly isVisible: boolean;
}

const EMPTY: Pill = { isVisible: false };

let pill = EMPTY;
let handOff: ReturnType<typeof setTimeout> | undefined;
let announced: BackgroundNotice | undefined;
const changed = createSignal();

const isEmpty = () => !pill.notice && !pill.background;

function become(next: Pill) {
  if (next.notice === pill.notice && next.background === pill.background && next.isVisible === pill.isVisible)
    return;
  pill = next;
  changed.emit();
}

function leave() {
  if (isEmpty()) return;
  become({ ...pill, isVisible: false });
  handOff = setTimeout(() => {
    handOff = undefined;
    become(EMPTY);
    update();
  }, NOTICE_HANDOFF_MS);
}

export const wordsOf = (message: NoticeMessage): string =>
  typeof message === 'string' ? message : i18n.t(message.messageKey, { ...message.params });

function update() {
  const { queue, shownId, background } = getNotices();
  const [head] = queue;
  if (!background) announced = undefined;
  if (getLockState().isLocked) return hideBehindLock(shownId);
  if (handOff !== undefined) return;

  if (head) {
    const isAnother = pill.notice && pill.notice.id !== head.id;
    if (isAnother && shownId !== head.id) return leave();
    // Waits for a user who has put the phone away: it may say that their last change wasn't saved.
    if (shownId !== head.id && appState.current === 'background') return;
    become({ notice: head, isVisible: true });
    if (shownId === head.id) return;
    if (head.type === 'text') announce(wordsOf(head.message));
    markShown(head.id);
  } else if (background) {
    become({ background, isVisible: true });
    if (announced === background) return;
    announced = background;
    announce(wordsOf(background));
  } else leave();
}

/** Locking takes the shown notice away for good. Those that were still waiting are shown after unlocking. */
function hideBehindLock(shownId: number | null) {
  clearTimeout(handOff);
  handOff = undefined;
  const seen = pill.notice?.id;
  become(EMPTY);
  if (seen !== undefined && seen === shownId) dismissNotice(seen);
}

export const getPill = (): Pill => pill;

export const subscribePill = changed.subscribe;

export function startPill(): () => void {
  const stops = [subscribeNotices(update), subscribeLock(update), appState.watch(update)];
  update();
  return () => {
    for (const stop of stops) stop();
    clearTimeout(handOff);
    handOff = undefined;
  };
}
