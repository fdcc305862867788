import { springValue } from '@app/components/ui/motion';

const SPRING = { damping: 22, stiffness: 260, clamp: true };
const SLOP = 10;
/** So far up it goes, or with a flick. */
const DELETE_DISTANCE = 40;
const FLICK_DISTANCE = 16;
/** Pixels a second. */
const FLICK = 800;
const OUT_OF_SIGHT = -115;

/** Lets a finger throw the element out upwards; the strip that it stands in scrolls sideways as before. */
export function followSwipeUp(element: HTMLElement, onBegin: () => void, onThrow: () => void): () => void {
  const place = springValue(0);
  const undraw = place.draw(element, (y) => ({
    transform: y === 0 ? 'none' : `translateY(${y}px)`,
    opacity: String(1 - Math.min(1, Math.abs(y) / -OUT_OF_SIGHT) * 0.6),
  }));
  let finger: { id: number; y: number; x: number; drags: boolean; at: number; speed: number } | undefined;

  function down({ pointerId: id, clientX: x, clientY: y, isPrimary, timeStamp: at }: PointerEvent) {
    if (isPrimary) finger = { id, x, y, drags: false, at, speed: 0 };
  }

  function move({ pointerId, clientX, clientY, timeStamp }: PointerEvent) {
    if (pointerId !== finger?.id) return;
    const way = clientY - finger.y;
    if (!finger.drags) {
      const across = Math.abs(clientX - finger.x);
      if (Math.max(across, Math.abs(way)) < SLOP) return;
      if (across > Math.abs(way) || way > 0) return void (finger = undefined);
      finger.drags = true;
      element.setPointerCapture(finger.id);
      onBegin();
    }
    const up = Math.min(0, way);
    finger.speed = ((up - place.value) / Math.max(1, timeStamp - finger.at)) * 1000;
    finger.at = timeStamp;
    place.set(up);
  }

  function up({ pointerId, type }: PointerEvent) {
    if (pointerId !== finger?.id) return;
    const { drags, speed } = finger;
    finger = undefined;
    if (!drags) return;
    const way = -place.value;
    const isFlicked = way >= FLICK_DISTANCE && -speed >= FLICK;
    const goes = type === 'pointerup' && (way >= DELETE_DISTANCE || isFlicked);
    void place
      .springTo(goes ? OUT_OF_SIGHT : 0, SPRING, speed)
      .then((isThere) => isThere && goes && onThrow());
  }

  const stop = new AbortController();
  const { signal } = stop;
  element.addEventListener('pointerdown', down, { signal });
  element.addEventListener('pointermove', move, { signal });
  element.addEventListener('pointerup', up, { signal });
  element.addEventListener('pointercancel', up, { signal });
  return () => {
    stop.abort();
    undraw();
  };
}
