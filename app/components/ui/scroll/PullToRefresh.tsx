import { useEffect, useRef, type RefObject } from 'react';
import { useTranslation } from '@app/lib/i18n';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import styles from './PullToRefresh.module.css';

/** Pulled this far, letting go refreshes. */
const ENOUGH = 64;
/** The sign follows at half the finger's way, and not for ever. */
const FURTHEST = 96;

interface Props {
  scroller: RefObject<HTMLElement | null>;
  onRefresh: () => void;
  refreshing: boolean;
}

/** The round sign that comes down with the finger. For the keyboard and for screen readers it is a button. */
export function PullToRefresh({ scroller, onRefresh, refreshing }: Props) {
  const { t } = useTranslation();
  const sign = useRef<HTMLButtonElement>(null);
  const refresh = useRef(onRefresh);
  useEffect(() => {
    refresh.current = onRefresh;
  });

  useEffect(() => {
    const element = scroller.current!;
    let startY: number | undefined;
    let pulled = 0;

    const show = (distance: number) => {
      pulled = distance;
      sign.current!.style.setProperty('--pulled', `${distance}px`);
      sign.current!.toggleAttribute('data-enough', distance >= ENOUGH);
    };
    const begin = ({ touches }: TouchEvent) => {
      startY = touches.length === 1 && element.scrollTop <= 0 ? touches[0]!.clientY : undefined;
    };
    const move = (event: TouchEvent) => {
      if (startY === undefined) return;
      const way = event.touches[0]!.clientY - startY;
      // The browser scrolls from its first move on; after that the gesture is no longer ours to take.
      if (way <= 0 && pulled === 0) startY = undefined;
      else if (event.cancelable) {
        event.preventDefault();
        show(Math.min(Math.max(way / 2, 0), FURTHEST));
      }
    };
    const end = ({ type }: TouchEvent) => {
      startY = undefined;
      if (type === 'touchend' && pulled >= ENOUGH) refresh.current();
      show(0);
    };

    element.addEventListener('touchstart', begin, { passive: true });
    element.addEventListener('touchmove', move, { passive: false });
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', end);
    return () => {
      element.removeEventListener('touchstart', begin);
      element.removeEventListener('touchmove', move);
      element.removeEventListener('touchend', end);
      element.removeEventListener('touchcancel', end);
    };
  }, [scroller]);

  return (
    <div className={styles.place}>
      <button
        ref={sign}
        type="button"
        className={styles.sign}
        aria-label={t('buttons.refresh')}
        aria-busy={refreshing}
        data-refreshing={refreshing || undefined}
        onClick={onRefresh}
      >
        <MaterialDesignIcons name="refresh" size={24} />
      </button>
    </div>
  );
}
