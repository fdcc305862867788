import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type CSSProperties } from 'react';
import { springValue, type Spring } from '@app/components/motion';
import styles from './ProgressBar.module.css';

const FILL_SPRING: Spring = { damping: 22, stiffness: 120, clamp: true };

interface Props {
  /** From 0 to 1. */
  progress: number;
  fillColor?: string;
  trackColor?: string;
  height?: number;
  /** Milliseconds until it begins to fill, for the screen to settle first. */
  delay?: number;
  /** While false the bar is empty, as in a section that is folded. */
  animate?: boolean;
  /** What it measures; without it the bar only illustrates a number beside it. */
  accessibilityLabel?: string;
  className?: string;
  style?: CSSProperties;
  testID?: string;
}

export function ProgressBar({
  progress,
  fillColor = 'var(--primary)',
  trackColor = 'var(--progress-track)',
  height = 8,
  delay = 300,
  animate = true,
  accessibilityLabel,
  className,
  style,
  testID,
}: Props) {
  const fill = useRef<HTMLDivElement>(null);
  const started = useRef(false);
  const [fraction] = useState(() => springValue(0));

  useLayoutEffect(() => {
    // The end of a full bar stands at the end of the track, in either direction of reading.
    const away = (value: number) => `translateX(calc(var(--back) * ${(1 - value) * 100}%))`;
    return fraction.draw(fill.current!, (value) => ({ transform: away(value) }));
  }, [fraction]);

  const start = useEffectEvent(() => {
    started.current = true;
    void fraction.springTo(progress, FILL_SPRING);
  });

  useEffect(() => {
    if (!animate) return;
    const timer = setTimeout(() => start(), delay);
    return () => {
      clearTimeout(timer);
      started.current = false;
      fraction.set(0);
    };
  }, [animate, delay, fraction]);

  useEffect(() => {
    if (started.current) void fraction.springTo(progress, FILL_SPRING);
  }, [progress, fraction]);

  return (
    <div
      {...(accessibilityLabel
        ? {
            role: 'progressbar',
            'aria-label': accessibilityLabel,
            'aria-valuenow': Math.round(progress * 100),
          }
        : { 'aria-hidden': true })}
      className={className ? `${styles.track} ${className}` : styles.track}
      style={{ blockSize: height, borderRadius: height / 2, background: trackColor, ...style }}
      data-testid={testID}
    >
      <div ref={fill} className={styles.fill} style={{ borderRadius: height / 2, background: fillColor }} />
    </div>
  );
}
