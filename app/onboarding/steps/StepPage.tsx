import { useContext, useEffect, useRef, useState, type ReactNode } from 'react';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import { FlowHostContext, FlowPageContext } from './flow';
import { StepTitle } from './pieces';
import styles from './steps.module.css';

interface Props {
  /** A picture above the title; beside the text when the phone lies on its side. */
  hero?: ReactNode;
  title: string;
  subtitle?: string;
  /** For long lists: smaller rows and narrower gaps. */
  dense?: boolean;
  children?: ReactNode;
  /** Stays below the page while that scrolls. */
  footer?: ReactNode;
}

/** One page of the first run: a column that scrolls where the screen is too small for it. */
export function StepPage({ hero, title, subtitle, dense, children, footer }: Props) {
  const page = useRef<HTMLElement>(null);
  const end = useRef<HTMLSpanElement>(null);
  const host = useContext(FlowHostContext);
  const step = useContext(FlowPageContext)?.page;
  const hasFooter = Boolean(footer);
  const [goesOn, setGoesOn] = useState(false);

  useEffect(() => {
    if (!host || !step) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        setGoesOn(!entry!.isIntersecting);
        // Where the page has a footer, it goes on under that one and not under the flow's bar.
        host.setScrollMore(step, !entry!.isIntersecting && !hasFooter);
      },
      // The last 8 pixels are only padding.
      { root: page.current, rootMargin: '0px 0px 8px' },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [host, step, hasFooter]);

  return (
    <>
      <main
        ref={page}
        // Focusable, since keyboard users may have to scroll a page without any control.
        tabIndex={0}
        className={classNames(styles.page, dense && styles.dense)}
        data-alone={!host || undefined}
      >
        <div className={styles.column}>
          <header className={styles.head}>
            {hero}
            <StepTitle>{title}</StepTitle>
            {subtitle && (
              <CustomText as="p" className={styles.subtitle}>
                {subtitle}
              </CustomText>
            )}
          </header>
          <div className={styles.body}>{children}</div>
        </div>
        <span ref={end} className={styles.end} />
      </main>
      {footer && (
        <div className={styles.footer} data-raised={goesOn || undefined}>
          {footer}
        </div>
      )}
    </>
  );
}
