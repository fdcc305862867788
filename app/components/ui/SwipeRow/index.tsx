import { useEffect, useEffectEvent, useRef, type ReactNode } from 'react';
import { springValue } from '@app/components/ui/motion';
import styles from './SwipeRow.module.css';

const SPRING = { damping: 30, stiffness: 320, clamp: true };

/** A finger that wanders less than this taps. */
const SLOP = 10;

/** Pixels a second: a quick flick does it with less way. */
const FLICK = 800;
const FLICK_DISTANCE = 24;

interface Props {
  /** The row was pulled far enough to a side: -1 to the left, 1 to the right. It is gone from the screen by then. */
  onSwipe: (side: -1 | 1) => void;
  /** How far it has to be pulled, in CSS pixels. */
  threshold?: number;
  disabled?: boolean;
  /** What comes into sight behind the row, for each side that it leaves to. */
  behind: (side: -1 | 1) => ReactNode;
  className?: string;
  children: ReactNode;
}

/** A row that leaves to the side under a finger. Nothing renders while it moves. */
export function SwipeRow({ onSwipe, threshold = 80, disabled, behind, className = '', children }: Props) {
  const box = useRef<HTMLDivElement>(null);
  const row = useRef<HTMLDivElement>(null);
  const leave = useEffectEvent(onSwipe);

  useEffect(() => {
    const element = row.current!;
    const frame = box.current!;
    if (disabled) return;
    const place = springValue(0);
    const undraw = place.draw(element, (x) => ({ transform: x === 0 ? 'none' : `translateX(${x}px)` }));
    let finger: { id: number; x: number; y: number; drags: boolean; at: number; speed: number } | undefined;

    function down({ pointerId: id, clientX: x, clientY: y, isPrimary, timeStamp: at }: PointerEvent) {
      if (isPrimary && !finger) finger = { id, x, y, drags: false, at, speed: 0 };
    }

    function move(event: PointerEvent) {
      if (!finger || event.pointerId !== finger.id) return;
      const { clientX, clientY, timeStamp } = event;
      const distance = clientX - finger.x;
      if (!finger.drags) {
        if (Math.max(Math.abs(distance), Math.abs(clientY - finger.y)) < SLOP) return;
        if (Math.abs(distance) < Math.abs(clientY - finger.y)) return void (finger = undefined);
        finger.drags = true;
        finger.x = clientX;
        element.setPointerCapture(finger.id);
        return;
      }
      finger.speed = ((distance - place.value) / Math.max(1, timeStamp - finger.at)) * 1000;
      finger.at = timeStamp;
      frame.dataset.side = distance < 0 ? 'left' : 'right';
      place.set(distance);
    }

    function up(event: PointerEvent) {
      if (!finger || event.pointerId !== finger.id) return;
      const { drags, speed } = finger;
      finger = undefined;
      if (!drags) return;
      // The press that the browser makes of it is none.
      element.addEventListener('click', swallow, { capture: true, once: true });
      setTimeout(() => element.removeEventListener('click', swallow, { capture: true }));
      const at = place.value;
      const side = at < 0 ? -1 : 1;
      const isFlicked = speed * side >= FLICK && Math.abs(at) >= FLICK_DISTANCE;
      const goes = event.type === 'pointerup' && (Math.abs(at) >= threshold || isFlicked);
      const end = goes ? side * frame.offsetWidth : 0;
      void place.springTo(end, SPRING, speed).then((isThere) => {
        if (!isThere) return;
        if (goes) leave(side);
        else delete frame.dataset.side;
      });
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
      element.style.transform = '';
      delete frame.dataset.side;
    };
  }, [disabled, threshold]);

  return (
    <div ref={box} className={`${styles.box} ${className}`}>
      <div className={styles.left}>{behind(-1)}</div>
      <div className={styles.right}>{behind(1)}</div>
      <div ref={row} className={styles.row}>
        {children}
      </div>
    </div>
  );
}

function swallow(event: Event) {
  event.preventDefault();
  event.stopPropagation();
}
