/** Turns fingers, mouse and wheel over an element into gestures, seen from the middle of that element. */
import type { Gesture, Point } from './view';

type Follow = (gesture: Partial<Gesture>) => void;

/**
 * Calls `begin` whenever a gesture starts, which it also does when a finger joins or leaves, and its answer with the
 * whole of what has happened since.
 */
export function followPointers(surface: HTMLElement, begin: () => Follow): void {
  const pointers = new Map<number, Point>();
  let fingersAtStart: Point[] = [];
  let follow: Follow = () => {};

  const place = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top, width, height } = surface.getBoundingClientRect();
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
  };
  const restart = () => {
    fingersAtStart = [...pointers.values()];
    follow = begin();
  };
  const leave = ({ pointerId }: PointerEvent) => {
    if (pointers.delete(pointerId)) restart();
  };

  surface.addEventListener('pointerdown', (event) => {
    surface.setPointerCapture(event.pointerId);
    pointers.set(event.pointerId, place(event));
    restart();
  });
  surface.addEventListener('pointermove', (event) => {
    if (!pointers.has(event.pointerId)) return;
    pointers.set(event.pointerId, place(event));
    follow(between(fingersAtStart, [...pointers.values()]));
  });
  surface.addEventListener('pointerup', leave);
  surface.addEventListener('pointercancel', leave);
  surface.addEventListener('wheel', (event) => {
    event.preventDefault();
    const at = place(event);
    // A trackpad reports a pinch as a wheel with the control key, in much smaller steps.
    begin()({ from: at, to: at, zoom: Math.exp(-event.deltaY / (event.ctrlKey ? 100 : 500)) });
  });
}

function between([a, b]: Point[], [c, d]: Point[]): Partial<Gesture> {
  if (!a || !c) return {};
  if (!b || !d) return { from: a, to: c };
  return {
    from: middle(a, b),
    to: middle(c, d),
    zoom: distance(c, d) / Math.max(1, distance(a, b)),
    turn: direction(c, d) - direction(a, b),
  };
}

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const distance = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.y - a.y);
const direction = (a: Point, b: Point) => Math.atan2(b.y - a.y, b.x - a.x);
