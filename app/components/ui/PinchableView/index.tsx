import { useEffect, useImperativeHandle, useRef, type ReactNode, type Ref } from 'react';
import { enlarge, type Enlarging } from './enlarge';
import styles from './PinchableView.module.css';

export { PressableDelayed } from './PressableDelayed';

export interface PinchableHandle {
  /** Puts the content back to its own size. */
  rest(): void;
}

interface Props {
  ref?: Ref<PinchableHandle>;
  /** Keeps the zoom after the fingers have gone, for a picture that has the screen to itself. */
  stays?: boolean;
  children: ReactNode;
}

/** Enlarges its content under two fingers, beyond its own edges too. */
export function PinchableView({ ref, stays = false, children }: Props) {
  const frame = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const enlarging = useRef<Enlarging>(undefined);
  useEffect(() => {
    const current = enlarge(frame.current!, content.current!, stays);
    enlarging.current = current;
    return () => current.stop();
  }, [stays]);
  useImperativeHandle(ref, () => ({ rest: () => enlarging.current?.rest() }), []);
  return (
    <div ref={frame} className={styles.frame} data-stays={stays || undefined}>
      <div ref={content} className={styles.content}>
        {children}
      </div>
    </div>
  );
}
