import { followDrag } from '@platform/gestures';
import { springValue } from '@app/components/ui/motion';

export const TILE_SPRING = { damping: 22, stiffness: 260, clamp: true };
/** A tile is deleted after a swipe of this many pixels, or after a shorter flick. */
const DELETE_DISTANCE = 40;
const FLICK_DISTANCE = 16;
/** Pixels a second. */
const FLICK = 800;
const OUT_OF_SIGHT = -115;

interface Thrown {
  element: HTMLElement;
  /** The sign over the element that it will be deleted; it fades in as the finger gets far enough. */
  warning: HTMLElement;
  onBegin: () => void;
  onThrow: () => void;
}

/** Lets a finger throw the element out upwards; the strip that it stands in scrolls sideways as before. */
export function followSwipeUp({ element, warning, onBegin, onThrow }: Thrown): () => void {
  const place = springValue(0);
  const undraw = [
    place.draw(element, (y) => ({ transform: y === 0 ? 'none' : `translateY(${y}px)` })),
    place.draw(warning, (y) => ({ opacity: String(Math.min(1, -y / DELETE_DISTANCE)) })),
  ];
  const stop = followDrag(element, {
    axis: 'y',
    goes: ({ y }) => y < 0,
    begin: onBegin,
    move: ({ y }) => place.set(Math.min(0, y)),
    end({ y: speed }, isCancelled) {
      const way = -place.value;
      const isFlicked = way >= FLICK_DISTANCE && -speed >= FLICK;
      const goes = !isCancelled && (way >= DELETE_DISTANCE || isFlicked);
      void place
        .springTo(goes ? OUT_OF_SIGHT : 0, TILE_SPRING, speed)
        .then((isThere) => isThere && goes && onThrow());
    },
  });
  return () => {
    stop();
    for (const end of undraw) end();
  };
}
