import { useEffect, useEffectEvent, useRef, type KeyboardEvent, type ReactNode } from 'react';
import { followDrag } from '@platform/gestures';
import { KeyButton } from '@app/components/ui/KeyButton';
import { springValue } from '@app/components/ui/motion';
import { isOwnKey } from '@app/components/ui/roving';
import { useTranslation } from '@app/lib/i18n';
import styles from './SwipeRow.module.css';

const SPRING = { damping: 30, stiffness: 320, clamp: true };

/** Pixels a second: a quick flick does it with less way. */
const FLICK = 800;
const FLICK_DISTANCE = 24;

interface Props {
  /**
   * The row was pulled far enough to a side: -1 to the left, which deletes it, 1 to the right. It is gone from the screen
   * by then.
   */
  onSwipe: (side: -1 | 1) => void;
  /** Names the action of a swipe to the right, unless that deletes the row as well. */
  rightLabel?: string;
  /** How far it has to be pulled, in CSS pixels. */
  threshold?: number;
  disabled?: boolean;
  /** Renders the background that a swipe reveals, for each direction. */
  behind: (side: -1 | 1) => ReactNode;
  className?: string;
  children: ReactNode;
}

/**
 * A row that leaves to the side under a finger. Nothing renders while it moves. Keys and screen readers find buttons that
 * do the same behind the row's own, seen only while they have the focus.
 */
export function SwipeRow({
  onSwipe,
  rightLabel,
  threshold = 80,
  disabled,
  behind,
  className = '',
  children,
}: Props) {
  const { t } = useTranslation();
  const box = useRef<HTMLDivElement>(null);
  const row = useRef<HTMLDivElement>(null);
  const leave = useEffectEvent(onSwipe);

  useEffect(() => {
    const element = row.current!;
    const frame = box.current!;
    if (disabled) return;
    const place = springValue(0);
    const undraw = place.draw(element, (x) => ({ transform: x === 0 ? 'none' : `translateX(${x}px)` }));
    const stop = followDrag(element, {
      axis: 'x',
      move({ x }) {
        frame.dataset.side = x < 0 ? 'left' : 'right';
        place.set(x);
      },
      end({ x: speed }, isCancelled) {
        const at = place.value;
        const side = at < 0 ? -1 : 1;
        const isFlicked = speed * side >= FLICK && Math.abs(at) >= FLICK_DISTANCE;
        const goes = !isCancelled && (Math.abs(at) >= threshold || isFlicked);
        void place.springTo(goes ? side * frame.offsetWidth : 0, SPRING, speed).then((isThere) => {
          if (!isThere) return;
          if (goes) leave(side);
          else delete frame.dataset.side;
        });
      },
    });
    return () => {
      stop();
      undraw();
      element.style.transform = '';
      delete frame.dataset.side;
    };
  }, [disabled, threshold]);

  function deleteByKey(event: KeyboardEvent<HTMLElement>) {
    const isTyping = (event.target as HTMLElement).matches('input, textarea');
    if (event.key === 'Delete' && !isTyping && isOwnKey(event)) onSwipe(-1);
  }

  return (
    <div ref={box} className={`${styles.box} ${className}`} onKeyDown={disabled ? undefined : deleteByKey}>
      <div className={styles.left}>{behind(-1)}</div>
      <div className={styles.right}>{behind(1)}</div>
      <div ref={row} className={styles.row}>
        {children}
      </div>
      {!disabled && (
        <div className={styles.actions}>
          <KeyButton destructive onPress={() => onSwipe(-1)}>
            {t('buttons.delete')}
          </KeyButton>
          {rightLabel && <KeyButton onPress={() => onSwipe(1)}>{rightLabel}</KeyButton>}
        </div>
      )}
    </div>
  );
}
