/** Two fingers enlarge what an element holds. Only its style changes; nothing renders. */
import { motion } from '@platform/motion';
import { windowSize } from '@platform/windowSize';

interface Point {
  x: number;
  y: number;
}

/** How far the content's middle is from where it belongs, and how large it is. */
interface Place extends Point {
  scale: number;
}

const REST: Place = { x: 0, y: 0, scale: 1 };
const CLOSEST = 5;
/** Less than this nobody enlarges on purpose. */
const ENLARGED = 1.05;
const GLIDE = 'transform 240ms cubic-bezier(0.2, 0.9, 0.3, 1)';

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);
const middle = (a: Point, b = a): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const distance = (a: Point, b = a) => Math.hypot(b.x - a.x, b.y - a.y);

export interface Pinch {
  /** Puts the content back. */
  rest(): void;
  stop(): void;
}

/** The content stays enlarged, and can then be moved by one finger, or goes back when the fingers leave. */
export function followPinch(frame: HTMLElement, content: HTMLElement, stays: boolean): Pinch {
  const fingers = new Map<number, Point>();
  let place = REST;
  /** When the number of fingers last changed. */
  let start = { place, fingers: [] as Point[] };

  function show(next: Place, glides = false) {
    place = next;
    const { x, y, scale } = next;
    content.style.transition = glides && !motion.reduced ? GLIDE : 'none';
    content.style.transform = scale === 1 ? 'none' : `translate(${x}px, ${y}px) scale(${scale})`;
    frame.toggleAttribute('data-enlarged', scale > 1);
  }

  /** The nearest place at which the content still fills the screen, or stands in its middle. */
  function inSight({ x, y, scale }: Place): Place {
    const { width, height } = windowSize.current;
    const across = Math.max(0, (frame.offsetWidth * scale - width) / 2);
    const along = Math.max(0, (frame.offsetHeight * scale - height) / 2);
    return { x: clamp(x, -across, across), y: clamp(y, -along, along), scale };
  }

  function zoomed(from: Point, to: Point, zoom: number): Place {
    const scale = clamp(start.place.scale * zoom, 1, CLOSEST);
    const grown = scale / start.place.scale;
    return {
      x: to.x - (from.x - start.place.x) * grown,
      y: to.y - (from.y - start.place.y) * grown,
      scale,
    };
  }

  const restart = () => (start = { place, fingers: [...fingers.values()] });
  const settle = () => show(stays && place.scale > ENLARGED ? inSight(place) : REST, true);
  const isMoving = () => fingers.size > 1 || (stays && place.scale > 1);

  /** Seen from the middle of the frame. */
  function pointOf({ clientX, clientY }: MouseEvent): Point {
    const { left, top, width, height } = frame.getBoundingClientRect();
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
  }

  const listeners = new AbortController();
  const listen = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => frame.addEventListener(type, listener, { signal: listeners.signal, passive: false });

  const leave = ({ pointerId }: PointerEvent) => {
    if (!fingers.delete(pointerId)) return;
    restart();
    if (fingers.size === 0) settle();
  };

  listen('pointerdown', (event) => {
    fingers.set(event.pointerId, pointOf(event));
    restart();
  });
  listen('pointermove', (event) => {
    if (!fingers.has(event.pointerId)) return;
    // A mouse button was let go elsewhere.
    if (event.buttons === 0) return leave(event);
    fingers.set(event.pointerId, pointOf(event));
    if (!isMoving()) return;
    // From now on these fingers neither tap nor leave unnoticed.
    frame.setPointerCapture(event.pointerId);
    const [a, b] = start.fingers;
    const [c, d] = [...fingers.values()];
    show(zoomed(middle(a!, b), middle(c!, d), b ? distance(c!, d) / Math.max(1, distance(a!, b)) : 1));
  });
  listen('pointerup', leave);
  listen('pointercancel', leave);
  // The browser would scroll along, and take the fingers away.
  listen('touchmove', (event) => {
    if (isMoving() && event.cancelable) event.preventDefault();
  });
  listen('wheel', (event) => {
    if (!stays) return;
    event.preventDefault();
    restart();
    const at = pointOf(event);
    // A trackpad reports a pinch as a wheel with the control key, in much smaller steps.
    show(inSight(zoomed(at, at, Math.exp(-event.deltaY / (event.ctrlKey ? 100 : 500)))));
  });

  return { rest: () => show(REST, true), stop: () => listeners.abort() };
}
