/** Moves a box inside its parent once it was held for a moment. */

/** From 0 to 1: where the box is between the ends of the room that its parent leaves it. */
export interface Place {
  readonly x: number;
  readonly y: number;
}

const HOLD_MS = 300;

/** A finger that wanders further before that wants something else. */
const SLOP = 10;

const share = (way: number, room: number): number => (room > 0 ? Math.min(1, Math.max(0, way / room)) : 0);

interface Follower {
  onLift: () => void;
  onDrop: (place: Place) => void;
}

export function followDrag(box: HTMLElement, { onLift, onDrop }: Follower): () => void {
  const button = box.firstElementChild as HTMLElement;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let finger: { id: number; x: number; y: number; left: number; top: number } | undefined;
  let place: Place | undefined;

  function down({ pointerId: id, clientX: x, clientY: y, isPrimary }: PointerEvent) {
    if (!isPrimary) return;
    finger = { id, x, y, left: box.offsetLeft, top: box.offsetTop };
    timer = setTimeout(lift, HOLD_MS);
  }

  function lift() {
    button.setPointerCapture(finger!.id);
    button.dataset.lifted = '';
    place = placeAt(0, 0);
    onLift();
  }

  function placeAt(right: number, below: number): Place {
    const { offsetWidth: width, offsetHeight: height } = box.parentElement!;
    return {
      x: share(finger!.left + right, width - box.offsetWidth),
      y: share(finger!.top + below, height - box.offsetHeight),
    };
  }

  function move({ pointerId, clientX, clientY }: PointerEvent) {
    if (pointerId !== finger?.id) return;
    const [right, below] = [clientX - finger.x, clientY - finger.y];
    if (!place) {
      if (Math.hypot(right, below) > SLOP) end();
      return;
    }
    place = placeAt(right, below);
    box.dataset.moved = '';
    box.style.setProperty('--x', String(place.x));
    box.style.setProperty('--y', String(place.y));
  }

  function up({ pointerId }: PointerEvent) {
    if (pointerId !== finger?.id) return;
    const dropped = place;
    end();
    if (!dropped) return;
    // Putting it down is no press.
    const stop = new AbortController();
    button.addEventListener('click', (event) => event.stopPropagation(), {
      capture: true,
      signal: stop.signal,
    });
    setTimeout(() => stop.abort());
    onDrop(dropped);
  }

  function end() {
    clearTimeout(timer);
    delete button.dataset.lifted;
    finger = place = undefined;
  }

  const stop = new AbortController();
  const { signal } = stop;
  button.addEventListener('pointerdown', down, { signal });
  button.addEventListener('pointermove', move, { signal });
  button.addEventListener('pointerup', up, { signal });
  button.addEventListener('pointercancel', up, { signal });
  // A long press would open the browser's own menu.
  button.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  return () => {
    stop.abort();
    end();
  };
}
