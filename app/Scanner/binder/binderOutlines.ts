/** The outlines of a page's pockets, and for a moment what a press has taken. They move many times a second, so nothing renders. */
import type { Quad } from '@platform/vision';
import { createViewfinder } from '@app/components/camera/Viewfinder';
import { BINDER_DETECTED_COLOR, BINDER_MATCHED_COLOR } from '@app/config/scannerSettings';
import { liveValue } from '@app/utils/liveValue';
import {
  emptyOutlineSlots,
  nextOutlinePruneAt,
  pruneOutlineSlots,
  stepOutlineSlots,
  type LiveOutline,
  type OutlineTable,
} from './outlineSlots';

const HIDE_DELAY_MS = 2000;
const RESULT_MS = 1000;

/** Gives every outline a card's corners. */
const CARD = { rect: { x: 0, y: 0, width: 63, height: 88 }, radius: 3 };

interface BinderResult {
  readonly matched: readonly Quad[];
  readonly unmatched: readonly Quad[];
}

const NO_RESULT: BinderResult = { matched: [], unmatched: [] };
const NO_OUTLINES: ReadonlySet<number> = new Set();

/** `onActivity` hears whether anything is drawn. */
export function createBinderOutlines(animates: () => boolean, onActivity: (isActive: boolean) => void) {
  const outlines = emptyOutlineSlots().map(() => createViewfinder(CARD));
  // Nothing has been seen yet.
  for (const { strokeColor } of outlines) strokeColor.set('transparent');
  const result = liveValue(NO_RESULT);
  let slots = emptyOutlineSlots();
  let isActive = false;
  let hideTimer: ReturnType<typeof setTimeout> | undefined;
  let pruneTimer: ReturnType<typeof setTimeout> | undefined;
  let resultTimer: ReturnType<typeof setTimeout> | undefined;

  function show(next: OutlineTable, snapped = NO_OUTLINES) {
    slots = next;
    slots.forEach((slot, at) => {
      const { follow, strokeColor } = outlines[at]!;
      if (slot) follow(slot.polygon, { animate: animates() && !snapped.has(at) });
      const color = slot?.matched ? BINDER_MATCHED_COLOR : BINDER_DETECTED_COLOR;
      strokeColor.set(slot ? color : 'transparent');
    });
    tellActivity();
    clearTimeout(pruneTimer);
    const due = nextOutlinePruneAt(slots);
    if (due === Infinity) return;
    pruneTimer = setTimeout(() => show(pruneOutlineSlots(slots, Date.now())), Math.max(0, due - Date.now()));
  }

  function tellActivity() {
    const now = result.value !== NO_RESULT || slots.some(Boolean);
    if (now === isActive) return;
    isActive = now;
    onActivity(now);
  }

  function clearLive() {
    clearTimeout(hideTimer);
    show(emptyOutlineSlots());
  }

  function clearResult() {
    clearTimeout(resultTimer);
    result.set(NO_RESULT);
    tellActivity();
  }

  return {
    outlines,
    result,
    /** The pockets of the latest picture. */
    update(live: readonly LiveOutline[]) {
      const step = stepOutlineSlots(slots, live, Date.now());
      show(step.slots, step.snapped);
      clearTimeout(hideTimer);
      if (slots.some(Boolean)) hideTimer = setTimeout(clearLive, HIDE_DELAY_MS);
    },
    /** Presses in quick succession add to one result. */
    showResult({ matched, unmatched }: BinderResult) {
      if (matched.length + unmatched.length === 0) return;
      const before = result.value;
      result.set({
        matched: [...before.matched, ...matched],
        unmatched: [...before.unmatched, ...unmatched],
      });
      clearTimeout(resultTimer);
      resultTimer = setTimeout(clearResult, RESULT_MS);
      tellActivity();
    },
    clearLive,
    clear() {
      clearLive();
      clearResult();
    },
  };
}

export type BinderOutlinesController = ReturnType<typeof createBinderOutlines>;
