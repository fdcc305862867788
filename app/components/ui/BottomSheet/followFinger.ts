/** Only these scroll under a finger; everywhere else on the sheet it drags the sheet. */
export const SCROLLER = 'data-sheet-scroller';

/** A finger that wanders less than this taps. */
const SLOP = 6;

/** A finger that rested before it let go throws nothing. */
const THROW_WINDOW = 80;

interface Finger {
  id: number;
  x: number;
  y: number;
  /** Moves the sheet down only: the content under the finger scrolls the other way. */
  downOnly: boolean;
  dragging: boolean;
  track: { y: number; time: number }[];
}

interface Sheet {
  /** False while the sheet is below its highest place, where its content doesn't scroll. */
  scrolls(): boolean;
  begin(): void;
  /** In CSS pixels from where the finger began; down is positive. */
  move(distance: number): void;
  /** The speed is in CSS pixels a second. */
  end(speed: number): void;
}

/** Lets a finger drag the sheet by any part of it that doesn't scroll that way itself; returns the way out. */
export function followFinger(panel: HTMLElement, sheet: Sheet): () => void {
  let finger: Finger | undefined;

  function down(event: PointerEvent) {
    const target = event.target as Element;
    // In a dialog that was opened from the sheet and stands before it.
    if (target.closest('dialog') !== panel.closest('dialog')) return;
    // A mouse selects text and has a wheel; it drags by the handle alone.
    if (
      finger ||
      !event.isPrimary ||
      (event.pointerType === 'mouse' && !target.closest('[data-sheet-handle]'))
    )
      return;
    const scroller = target.closest(`[${SCROLLER}]`);
    if (scroller && sheet.scrolls() && scroller.scrollTop > 0) return;
    const { pointerId: id, clientX: x, clientY: y } = event;
    finger = { id, x, y, downOnly: Boolean(scroller) && sheet.scrolls(), dragging: false, track: [] };
  }

  function move(event: PointerEvent) {
    if (!finger || event.pointerId !== finger.id) return;
    const across = Math.abs(event.clientX - finger.x);
    const distance = event.clientY - finger.y;
    if (!finger.dragging) {
      if (Math.max(across, Math.abs(distance)) < SLOP) return;
      if (across > Math.abs(distance) || (finger.downOnly && distance < 0)) return void (finger = undefined);
      finger.dragging = true;
      // From here on, so that the sheet doesn't jump by what told a drag from a tap.
      finger.y = event.clientY;
      panel.setPointerCapture(finger.id);
      sheet.begin();
      return;
    }
    const now = event.timeStamp;
    finger.track = finger.track.filter(({ time }) => now - time < THROW_WINDOW);
    finger.track.push({ y: event.clientY, time: now });
    sheet.move(distance);
  }

  function up(event: PointerEvent) {
    if (!finger || event.pointerId !== finger.id) return;
    const { dragging, track } = finger;
    finger = undefined;
    if (!dragging) return;
    const first = track.find(({ time }) => event.timeStamp - time < THROW_WINDOW);
    const seconds = first ? (event.timeStamp - first.time) / 1000 : 0;
    sheet.end(first && seconds > 0 ? (event.clientY - first.y) / seconds : 0);
  }

  // Tells the styles which way the browser may scroll at the next touch.
  const scrolled = ({ target }: Event) => {
    if (target instanceof HTMLElement && target.hasAttribute(SCROLLER))
      target.toggleAttribute('data-scrolled', target.scrollTop > 0);
  };

  const stop = new AbortController();
  const { signal } = stop;
  panel.addEventListener('pointerdown', down, { signal });
  panel.addEventListener('pointermove', move, { signal });
  panel.addEventListener('pointerup', up, { signal });
  panel.addEventListener('pointercancel', up, { signal });
  panel.addEventListener('scroll', scrolled, { signal, capture: true, passive: true });
  return () => stop.abort();
}
