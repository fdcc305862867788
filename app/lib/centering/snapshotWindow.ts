/** After a press of the shutter a card may lock for a while, and less long when there is none in view. */
export const SNAPSHOT_WINDOW_MS = 10_000;
export const NO_CARD_WINDOW_MS = 5000;
/** A card that comes or goes for less than this is a flicker. */
export const CARD_PRESENCE_DEBOUNCE_MS = 250;

interface Options {
  readonly durationMs?: number;
  readonly noCardMs?: number;
  readonly debounceMs?: number;
  onArmedChange(isArmed: boolean): void;
  onCountdownChange(isRunning: boolean): void;
  /** Called once the window is disarmed. */
  onTimeout(reason: 'cap' | 'noCard'): void;
}

export type SnapshotWindow = ReturnType<typeof createSnapshotWindow>;

export function createSnapshotWindow({
  durationMs = SNAPSHOT_WINDOW_MS,
  noCardMs = NO_CARD_WINDOW_MS,
  debounceMs = CARD_PRESENCE_DEBOUNCE_MS,
  onArmedChange,
  onCountdownChange,
  onTimeout,
}: Options) {
  type Timer = ReturnType<typeof setTimeout>;
  let cap: Timer | undefined;
  let noCard: Timer | undefined;
  let settling: Timer | undefined;
  let isArmed = false;
  let isSeen = false;
  let hasCard = false;

  function cancel() {
    clearTimeout(cap);
    clearTimeout(noCard);
    if (!isArmed) return;
    isArmed = false;
    onArmedChange(false);
  }

  const giveUp = (reason: 'cap' | 'noCard') => {
    cancel();
    onTimeout(reason);
  };

  function countDown() {
    clearTimeout(noCard);
    if (!hasCard) noCard = setTimeout(giveUp, noCardMs, 'noCard');
    onCountdownChange(!hasCard);
  }

  function commit(card: boolean) {
    if (card === hasCard) return;
    hasCard = card;
    if (isArmed) countDown();
  }

  return {
    /** Starts the window. Called again, the time begins anew. */
    arm() {
      clearTimeout(cap);
      if (!isArmed) {
        isArmed = true;
        onArmedChange(true);
      }
      cap = setTimeout(giveUp, durationMs, 'cap');
      countDown();
    },
    cancel,
    isArmed: () => isArmed,
    observeCard(card: boolean) {
      if (card === isSeen) return;
      isSeen = card;
      clearTimeout(settling);
      if (card !== hasCard) settling = setTimeout(commit, debounceMs, card);
    },
    resetCard() {
      clearTimeout(settling);
      isSeen = false;
      commit(false);
    },
  };
}
