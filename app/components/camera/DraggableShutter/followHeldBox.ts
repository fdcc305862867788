import { followDrag } from '@platform/gestures';

/** From 0 to 1: where the box is between the ends of the room that its parent leaves it. */
export interface Place {
  readonly x: number;
  readonly y: number;
}

export const HOLD_MS = 300;

const share = (way: number, room: number): number => (room > 0 ? Math.min(1, Math.max(0, way / room)) : 0);

interface Follower {
  onLift: () => void;
  onDrop: (place: Place) => void;
}

/** Lets a finger that has held the box for a moment move it inside its parent. */
export function followHeldBox(box: HTMLElement, { onLift, onDrop }: Follower): () => void {
  let from = { x: 0, y: 0 };
  let place: Place;

  function moveTo(x: number, y: number) {
    const { offsetWidth: width, offsetHeight: height } = box.parentElement!;
    place = { x: share(x, width - box.offsetWidth), y: share(y, height - box.offsetHeight) };
    box.dataset.moved = '';
    box.style.setProperty('--x', String(place.x));
    box.style.setProperty('--y', String(place.y));
  }

  return followDrag(box, {
    restMs: HOLD_MS,
    begin() {
      from = { x: box.offsetLeft, y: box.offsetTop };
      moveTo(from.x, from.y);
      onLift();
    },
    move: ({ x, y }) => moveTo(from.x + x, from.y + y),
    end: () => onDrop(place),
  });
}
