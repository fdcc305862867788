import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { springValue, type Spring } from '@app/components/ui/motion';
import { ProgressTrack, type ProgressLook } from './ProgressTrack';

const FILL_SPRING: Spring = { damping: 22, stiffness: 120, clamp: true };

interface Props extends ProgressLook {
  /** From 0 to 1. */
  progress: number;
  /** Milliseconds until it begins to fill, for the screen to settle first. */
  delay?: number;
  /** While false the bar is empty, as in a section that is folded. */
  animate?: boolean;
  /** Names the progress for screen readers. Without it the bar only illustrates a number beside it. */
  accessibilityLabel?: string;
  testID?: string;
}

export function ProgressBar({
  progress,
  delay = 300,
  animate = true,
  accessibilityLabel,
  testID,
  ...look
}: Props) {
  const started = useRef(false);
  const [fraction] = useState(() => springValue(0));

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
    <ProgressTrack
      {...look}
      {...(accessibilityLabel
        ? {
            role: 'progressbar',
            'aria-label': accessibilityLabel,
            'aria-valuenow': Math.round(progress * 100),
          }
        : { 'aria-hidden': true })}
      fraction={fraction}
      data-testid={testID}
    />
  );
}
