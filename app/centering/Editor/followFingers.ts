/** The editor's gestures: one finger moves a line or the enlarged picture, two zoom. React renders nothing meanwhile. */
import type { Point } from './editorMath';

/**
 * Points count in CSS pixels from the element's top left corner.
 */
interface Fingers {
  /** Returns what this finger will do. */
  begin(at: Point): void;
  /**
   * The travel counts from where the finger came down, not from the last event.
   */
  move(at: Point, travel: Point): void;
  end(): void;
  /** A second finger has come down, so what the first one has moved is taken back. */
  beginPinch(): void;
  /**
   * The factor compares with the distance at the start of the pinch, so steps mustn't be
   * multiplied together.
   */
  pinch(from: Point, at: Point, factor: number): void;
}

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
/**
 * At least 1, since this is also a divisor and two fingers may report the same point.
 */
const apart = (a: Point, b: Point) => Math.max(1, Math.hypot(a.x - b.x, a.y - b.y));

export function followFingers(element: HTMLElement, fingers: Fingers): () => void {
  // A Map keeps the order in which the fingers came, and holds two at the most.
  const down = new Map<number, { from: Point; at: Point }>();
  const pointOf = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top } = element.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  };
  const stop = new AbortController();
  const listen = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => element.addEventListener(type, listener, { signal: stop.signal, passive: false });

  const leave = ({ pointerId }: PointerEvent) => {
    // After a pinch, the finger that stays goes on sending moves; the end comes with the last one.
    if (!down.delete(pointerId) || down.size > 0) return;
    fingers.end();
  };

  listen('pointerdown', (event) => {
    if (down.size === 2) return;
    const at = pointOf(event);
    down.set(event.pointerId, { from: at, at });
    element.setPointerCapture(event.pointerId);
    if (down.size === 1) return fingers.begin(at);
    // Both start anew from where they are now, so the first factor is near 1.
    for (const finger of down.values()) finger.from = finger.at;
    fingers.beginPinch();
  });
  listen('pointermove', (event) => {
    const finger = down.get(event.pointerId);
    if (!finger) return;
    finger.at = pointOf(event);
    const [one, other] = [...down.values()];
    if (other)
      fingers.pinch(
        middle(one!.from, other.from),
        middle(one!.at, other.at),
        apart(one!.at, other.at) / apart(one!.from, other.from),
      );
    else fingers.move(finger.at, { x: finger.at.x - finger.from.x, y: finger.at.y - finger.from.y });
  });
  listen('pointerup', leave);
  listen('pointercancel', leave);
  listen('wheel', (event) => {
    event.preventDefault();
    // Each turn of the wheel is a whole pinch of its own, based on the view of that moment.
    fingers.beginPinch();
    const at = pointOf(event);
    // A deltaY of -100 gives exp(0.2), about 1.22. Browsers report a trackpad pinch as a wheel
    // with ctrlKey and small steps, hence the smaller divisor.
    fingers.pinch(at, at, Math.exp(-event.deltaY / (event.ctrlKey ? 100 : 500)));
  });
  return () => stop.abort();
}
