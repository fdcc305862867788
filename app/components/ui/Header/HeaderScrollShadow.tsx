import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { Scroller, type ScrollerProps } from '@app/components/ui/scroll/Scroller';
import { liveValue, type LiveValue } from '@app/utils/liveValue';
import styles from './Header.module.css';

/** Stands right under a header and shows once content has gone beneath it. */
export default function HeaderScrollShadow({
  scrollY,
}: {
  scrollY: Pick<LiveValue<number>, 'value' | 'watch'>;
}) {
  const strip = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const follow = () => strip.current!.toggleAttribute('data-scrolled', scrollY.value > 0);
    follow();
    return scrollY.watch(follow);
  }, [scrollY]);
  return (
    <div className={styles.shadowPlace}>
      <div ref={strip} className={styles.shadow} />
    </div>
  );
}

/** Content that scrolls under a header, on a screen without a tab bar. */
export function HeaderShadowScrollView({
  children,
  ...props
}: Omit<ScrollerProps, 'scrollY'> & { children: ReactNode }) {
  const [scrollY] = useState(() => liveValue(0));
  return (
    <>
      <HeaderScrollShadow scrollY={scrollY} />
      <Scroller {...props} scrollY={scrollY}>
        {children}
      </Scroller>
    </>
  );
}
