import { useEffect, useRef, type ReactNode, type RefObject } from 'react';
import styles from './Toolbar.module.css';

interface Props {
  scroller: RefObject<HTMLElement | null>;
  /** Leaves out the line under the toolbar, for screens whose own header casts a shadow. */
  hideEdge?: boolean;
  count: ReactNode;
  /** Beneath the other controls. */
  below?: ReactNode;
  /** The cards are still loading, so the controls are disabled. */
  inert: boolean;
  children: ReactNode;
}

/** Rests under the list's header, over its lower edge, and looks like the top of the screen once cards go beneath it. */
export function Toolbar({ scroller, hideEdge, count, below, inert, children }: Props) {
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // A toolbar that sticks to the top reaches one pixel out of the observed area, which tells that it is stuck.
    const options = { root: scroller.current, rootMargin: '-1px 0px 0px 0px', threshold: [0, 1] };
    const observer = new IntersectionObserver(([seen]) => {
      const { boundingClientRect, rootBounds } = seen!;
      bar.current?.toggleAttribute('data-stuck', boundingClientRect.top < (rootBounds?.top ?? 0));
    }, options);
    observer.observe(bar.current!);
    return () => observer.disconnect();
  }, [scroller]);

  return (
    <div
      ref={bar}
      className={styles.bar}
      data-edge={!hideEdge || undefined}
      data-testid="cards-flat-list-bar"
    >
      <div className={styles.row}>
        {count}
        <div className={styles.actions} inert={inert} data-testid="cards-flat-list-actions">
          {children}
        </div>
      </div>
      {below}
    </div>
  );
}
