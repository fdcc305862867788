/** Two fingers that enlarge, turn and move something; one finger that moves it; and a wheel or trackpad for a mouse. */

/** Seen from the middle of the element, in CSS pixels. */
export interface Point {
  x: number;
  y: number;
}

export interface Pinch {
  /** The content that lay under `from` lies under `to` now. */
  from: Point;
  to: Point;
  /** How many times larger. */
  zoom: number;
  /** Clockwise, in radians. */
  turn: number;
}

interface PinchRules {
  /**
   * Called when a gesture begins, and again when a finger is added or lifted. Return a function that receives all
   * changes since then, or undefined to let these fingers tap and scroll as usual. A wheel counts as two fingers.
   */
  begin: (fingers: number) => ((pinch: Pinch) => void) | undefined;
  /** The last finger has left. */
  end?: () => void;
  /** The wheel enlarges too. Not where it has to scroll the page. */
  wheel?: boolean;
}

/** Follows the fingers on the surface until the returned function is called. */
export function followPinch(surface: HTMLElement, { begin, end, wheel }: PinchRules): () => void {
  const fingers = new Map<number, Point>();
  let start: Point[] = [];
  let follow: ReturnType<PinchRules['begin']>;

  const placeOf = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top, width, height } = surface.getBoundingClientRect();
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
  };
  const restart = () => {
    start = [...fingers.values()];
    follow = start.length > 0 ? begin(start.length) : undefined;
  };
  const leave = ({ pointerId }: PointerEvent) => {
    if (!fingers.delete(pointerId)) return;
    restart();
    if (fingers.size === 0) end?.();
  };

  const stop = new AbortController();
  const listen = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => surface.addEventListener(type, listener, { signal: stop.signal, passive: false });

  listen('pointerdown', (event) => {
    fingers.set(event.pointerId, placeOf(event));
    restart();
  });
  listen('pointermove', (event) => {
    if (!fingers.has(event.pointerId)) return;
    // A mouse button was let go elsewhere.
    if (event.buttons === 0) return leave(event);
    fingers.set(event.pointerId, placeOf(event));
    if (!follow) return;
    // Capturing the pointer prevents taps, and reports the finger even when it leaves the element.
    surface.setPointerCapture(event.pointerId);
    follow(between(start, [...fingers.values()]));
  });
  listen('pointerup', leave);
  listen('pointercancel', leave);
  // The browser would scroll along, and take the fingers away.
  listen('touchmove', (event) => {
    if (follow && event.cancelable) event.preventDefault();
  });
  if (wheel)
    listen('wheel', (event) => {
      event.preventDefault();
      const at = placeOf(event);
      // A trackpad reports a pinch as a wheel with the control key, in much smaller steps.
      begin(2)?.({ from: at, to: at, zoom: Math.exp(-event.deltaY / (event.ctrlKey ? 100 : 500)), turn: 0 });
    });
  return () => stop.abort();
}

function between([a, b]: Point[], [c, d]: Point[]): Pinch {
  if (!b || !d) return { from: a!, to: c!, zoom: 1, turn: 0 };
  return {
    from: middle(a!, b),
    to: middle(c!, d),
    zoom: distance(c!, d) / Math.max(1, distance(a!, b)),
    turn: direction(c!, d) - direction(a!, b),
  };
}

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const distance = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.y - a.y);
const direction = (a: Point, b: Point) => Math.atan2(b.y - a.y, b.x - a.x);
