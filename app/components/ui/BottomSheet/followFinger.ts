import { followDrag } from '@platform/gestures';

/** Marks the elements that scroll under a finger. Elsewhere on the sheet a finger drags the sheet. */
const SCROLLER = 'data-sheet-scroller';

/** A finger that wanders less than this taps. */
const SLOP = 6;

interface Sheet {
  /** False while the sheet is below its highest place, where its content doesn't scroll. */
  scrolls(): boolean;
  begin(): void;
  /** In CSS pixels from where the finger began; down is positive. */
  move(distance: number): void;
  /** The speed is in CSS pixels a second. */
  end(speed: number): void;
}

/**
 * Lets a finger drag the sheet by any part of it that doesn't scroll that way itself, until the returned function is
 * called.
 */
export function followFinger(panel: HTMLElement, sheet: Sheet): () => void {
  /** The finger drags the sheet downwards only, since the content under it scrolls the other way. */
  let movesDownOnly = false;

  const stopDragging = followDrag(panel, {
    axis: 'y',
    slop: SLOP,
    accepts({ target, pointerType }) {
      const touched = target as Element;
      // Touches in a dialog that was opened from the sheet don't drag the sheet.
      if (touched.closest('dialog') !== panel.closest('dialog')) return false;
      // A mouse selects text and has a wheel; it drags by the handle alone.
      if (pointerType === 'mouse' && !touched.closest('[data-sheet-handle]')) return false;
      const scroller = touched.closest(`[${SCROLLER}]`);
      movesDownOnly = Boolean(scroller) && sheet.scrolls();
      return !(movesDownOnly && scroller!.scrollTop > 0);
    },
    goes: ({ y }) => !(movesDownOnly && y < 0),
    begin: () => sheet.begin(),
    move: ({ y }) => sheet.move(y),
    end: ({ y }) => sheet.end(y),
  });

  // Tells the styles which way the browser may scroll at the next touch.
  const scrolled = ({ target }: Event) => {
    if (target instanceof HTMLElement && target.hasAttribute(SCROLLER))
      target.toggleAttribute('data-scrolled', target.scrollTop > 0);
  };
  panel.addEventListener('scroll', scrolled, { capture: true, passive: true });
  return () => {
    stopDragging();
    panel.removeEventListener('scroll', scrolled, { capture: true });
  };
}
