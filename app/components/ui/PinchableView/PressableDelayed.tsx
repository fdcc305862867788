import { useRef } from 'react';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import styles from './PinchableView.module.css';

/** Longer than this is a finger that rests, or one of two. */
const QUICK_MS = 160;

/** Answers quick taps alone, so that a hand that enlarges a picture doesn't open or close it. */
export function PressableDelayed(props: PressableProps) {
  const downAt = useRef(0);
  return (
    <Pressable
      {...props}
      className={styles.delayed}
      onPointerDown={({ timeStamp }) => {
        downAt.current = timeStamp;
      }}
      onClickCapture={(event) => {
        // Keys and screen readers press without a finger, and count no clicks.
        if (event.detail > 0 && event.timeStamp - downAt.current > QUICK_MS) event.stopPropagation();
      }}
    />
  );
}
