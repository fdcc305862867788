import { useRef } from 'react';
import { Pressable, type PressableProps } from '@app/components/Pressable';
import styles from './PinchableView.module.css';

/** Longer than this is a finger that rests, or one of two. */
const QUICK_MS = 160;

/** Answers quick taps alone, so that a hand that enlarges a picture doesn't open or close it. */
export function PressableDelayed({ onPress, ...rest }: PressableProps) {
  const pressedAt = useRef<number>(undefined);
  return (
    <Pressable
      {...rest}
      className={styles.delayed}
      onPointerDown={({ timeStamp }) => {
        pressedAt.current = timeStamp;
      }}
      onPress={() => {
        // Keys and screen readers press without a finger.
        const held = pressedAt.current === undefined ? 0 : performance.now() - pressedAt.current;
        pressedAt.current = undefined;
        if (held <= QUICK_MS) onPress?.();
      }}
    />
  );
}
