import { useLayoutEffect, useRef, type CSSProperties, type HTMLAttributes } from 'react';
import type { SpringValue } from '@app/components/ui/motion';
import { classNames } from '@app/utils/classNames';
import styles from './ProgressBar.module.css';

export interface ProgressLook {
  fillColor?: string;
  trackColor?: string;
  height?: number;
  className?: string;
  style?: CSSProperties;
}

/** A bar that is as full as `fraction` says, from 0 to 1. Nothing renders while that moves. */
export function ProgressTrack({
  fraction,
  fillColor = 'var(--primary)',
  trackColor = 'var(--progress-track)',
  height = 8,
  className,
  style,
  ...rest
}: ProgressLook & HTMLAttributes<HTMLDivElement> & { fraction: SpringValue }) {
  const fill = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    // The end of a full bar stands at the end of the track, in either direction of reading.
    const away = (value: number) => `translateX(calc(var(--back) * ${(1 - value) * 100}%))`;
    return fraction.draw(fill.current!, (value) => ({ transform: away(value) }));
  }, [fraction]);

  return (
    <div
      {...rest}
      className={classNames(styles.track, className)}
      style={{ blockSize: height, borderRadius: height / 2, background: trackColor, ...style }}
    >
      <div ref={fill} className={styles.fill} style={{ borderRadius: height / 2, background: fillColor }} />
    </div>
  );
}
