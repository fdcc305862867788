/** One finger, or a mouse with its button down, that moves something. */

/** In CSS pixels; right and down are positive. */
interface Way {
  x: number;
  y: number;
}

interface DragRules {
  /** Only drags along this axis count. A finger that starts in the other direction scrolls, or means something else. */
  axis?: 'x' | 'y';
  /** A finger that wanders no further than this still taps. */
  slop?: number;
  /** Milliseconds for which the finger has to rest before it may drag; one that moves earlier scrolls the page. */
  restMs?: number;
  /** Return false to ignore a finger that comes down, so that others can follow it. */
  accepts?: (event: PointerEvent) => boolean;
  /** Return false for a drag that sets off in the wrong direction. It is ignored, and may scroll the page. */
  goes?: (way: Way) => boolean;
  begin?: () => void;
  /** How far the finger is from where the drag began, and at which place of the element. */
  move: (way: Way, event: PointerEvent) => void;
  /** The speed is in pixels a second. A cancelled drag was taken over by the system and should leave things as they were. */
  end: (speed: Way, isCancelled: boolean) => void;
}

const SLOP = 10;
/** A finger that has rested drags from the first movement that isn't a tremble. */
const SLOP_AFTER_REST = 3;
/** If the finger has rested for this many milliseconds before it is lifted, the speed is 0. */
const THROW_WINDOW = 80;

/** Safari's `touch-action` knows axes, but no directions. */
const hasDirections = () => CSS.supports('touch-action', 'pan-down');

interface Finger {
  id: number;
  start: Way;
  since: number;
  isDragging: boolean;
  track: (Way & { time: number })[];
}

/**
 * Follows drags that begin on the element, and suppresses the click at their end. Returns a function that stops this.
 */
export function followDrag(element: HTMLElement, rules: DragRules): () => void {
  const { axis, slop = SLOP, restMs = 0 } = rules;
  let finger: Finger | undefined;

  /** Whether the finger drags; undefined while that can't be told yet. */
  function isDrag({ start, since }: Finger, { clientX, clientY, timeStamp }: PointerEvent) {
    const across = Math.abs(clientX - start.x);
    const along = Math.abs(clientY - start.y);
    const wanted = axis === 'x' ? across : axis === 'y' ? along : Math.max(across, along);
    const other = axis === 'x' ? along : axis === 'y' ? across : 0;
    const hasRested = restMs > 0 && timeStamp - since >= restMs;
    if (restMs > 0 && !hasRested) return Math.max(across, along) > slop ? false : undefined;
    if (wanted > (hasRested ? SLOP_AFTER_REST : slop) && wanted >= other) return true;
    return other > slop ? false : undefined;
  }

  function down(event: PointerEvent) {
    if (finger || !event.isPrimary || event.button !== 0 || rules.accepts?.(event) === false) return;
    const start = { x: event.clientX, y: event.clientY };
    finger = { id: event.pointerId, start, since: event.timeStamp, isDragging: false, track: [] };
  }

  function move(event: PointerEvent) {
    if (event.pointerId !== finger?.id) return;
    // The mouse button was let go elsewhere.
    if (event.buttons === 0) return leave(event);
    if (!finger.isDragging) {
      const answer = isDrag(finger, event);
      if (answer === undefined) return;
      if (!answer || rules.goes?.(wayOf(finger, event)) === false) return void (finger = undefined);
      rules.begin?.();
      finger.isDragging = true;
      // Distances are measured from here, so that nothing jumps by the distance that was needed to recognise the drag.
      finger.start = { x: event.clientX, y: event.clientY };
      element.setPointerCapture(finger.id);
    }
    const way = wayOf(finger, event);
    const time = event.timeStamp;
    finger.track = [...finger.track.filter((point) => time - point.time < THROW_WINDOW), { ...way, time }];
    rules.move(way, event);
  }

  function leave(event: PointerEvent) {
    if (event.pointerId !== finger?.id) return;
    const { isDragging, track, start } = finger;
    finger = undefined;
    if (!isDragging) return;
    swallowClick(element);
    const first = track.find(({ time }) => event.timeStamp - time < THROW_WINDOW);
    const seconds = first ? (event.timeStamp - first.time) / 1000 : 0;
    const speed = (now: number, before: number) => (seconds > 0 ? (now - before) / seconds : 0);
    rules.end(
      {
        x: speed(event.clientX - start.x, first?.x ?? 0),
        y: speed(event.clientY - start.y, first?.y ?? 0),
      },
      event.type === 'pointercancel',
    );
  }

  const stop = new AbortController();
  const { signal } = stop;
  element.addEventListener('pointerdown', down, { signal });
  element.addEventListener('pointermove', move, { signal });
  element.addEventListener('pointerup', leave, { signal });
  element.addEventListener('pointercancel', leave, { signal });

  /** Whether a touch that hasn't moved far enough for a drag is on its way to one. */
  function becomesDrag(finger: Finger, touch: Touch) {
    const way = wayOf(finger, touch);
    const isAlong = axis === 'y' ? Math.abs(way.y) > Math.abs(way.x) : Math.abs(way.x) > Math.abs(way.y);
    return isAlong && rules.goes!(way);
  }
  // Elsewhere the style `touch-action` prevents scrolling. That is preferable, since this listener slows down scrolling.
  const decidesEarly = rules.goes !== undefined && !hasDirections();
  if (restMs > 0 || decidesEarly)
    element.addEventListener(
      'touchmove',
      (event) => {
        if (!finger || !event.cancelable) return;
        // The first movement decides for the whole touch.
        if (finger.isDragging || (decidesEarly && becomesDrag(finger, event.touches[0]!)))
          event.preventDefault();
      },
      { signal, passive: false },
    );
  return () => stop.abort();
}

const wayOf = ({ start }: Finger, { clientX, clientY }: { clientX: number; clientY: number }): Way => ({
  x: clientX - start.x,
  y: clientY - start.y,
});

/** Suppresses the click that the browser sends right after the finger is lifted. */
function swallowClick(element: HTMLElement): void {
  const stop = new AbortController();
  element.addEventListener(
    'click',
    (event) => {
      event.preventDefault();
      event.stopPropagation();
    },
    { capture: true, signal: stop.signal },
  );
  setTimeout(() => stop.abort());
}
