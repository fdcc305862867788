/*
 * Draws the moving frame around a notice. Two springs drive it outside of React's rendering: the
 * caller's `bottom` lifts the outer element, and `shown` runs between 0 and 1 to fade, shift and
 * scale the inner one. They need an element each, since both write `transform`.
 */
import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { springValue, type SpringValue } from '@app/components/ui/motion';
import { holdTime } from '@app/lib/notices/queue';
import styles from './notices.module.css';

const SPRING_IN = { damping: 18, stiffness: 220, mass: 1 };
const SPRING_OUT = { damping: 30, stiffness: 420, mass: 1, clamp: true };

interface FloatingPillProps {
  isVisible: boolean;
  bottom: SpringValue;
  /**
   * Whether the pill has buttons. Without them taps go through it, and screen readers skip it, since its words were
   * announced.
   */
  isInteractive: boolean;
  children: ReactNode;
}

export function FloatingPill({ isVisible, bottom, isInteractive, children }: FloatingPillProps) {
  const place = useRef<HTMLDivElement>(null);
  const pill = useRef<HTMLDivElement>(null);
  // Starts at 0 even if the pill is visible from the first drawing, so that it still springs in.
  const [shown] = useState(() => springValue(0));

  useLayoutEffect(
    () => bottom.draw(place.current!, (distance) => ({ transform: `translateY(${-distance}px)` })),
    [bottom],
  );
  // At 0.5 the pill is half opaque, 8px low and scaled to 0.97. The opacity is capped because the
  // spring may overshoot 1.
  useLayoutEffect(
    () =>
      shown.draw(pill.current!, (part) => ({
        opacity: String(Math.min(1, part)),
        transform: `translateY(${(1 - part) * 16}px) scale(${0.94 + 0.06 * part})`,
      })),
    [shown],
  );
  useLayoutEffect(
    () => void shown.springTo(Number(isVisible), isVisible ? SPRING_IN : SPRING_OUT),
    [shown, isVisible],
  );

  // A pill that is leaving stops answering at once, though it can still be seen.
  const answers = isVisible && isInteractive;
  return (
    <div ref={place} className={styles.place}>
      <div
        ref={pill}
        className={styles.pill}
        inert={!answers}
        aria-hidden={!answers}
        onFocus={() => holdTime(true)}
        onBlur={() => holdTime(false)}
      >
        {children}
      </div>
    </div>
  );
}
