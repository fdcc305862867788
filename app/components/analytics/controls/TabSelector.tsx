/*
 * Wraps a segmented control in a bar that scrolls sideways and keeps the chosen tab in view.
 * tabScrollX turns the index and the measured widths into an offset. The bar moves there smoothly
 * when the choice changes, unless motion is reduced, and at once when sizes change.
 */
import { useLayoutEffect, useRef } from 'react';
import { motion } from '@platform/motion';
import { SegmentedControl } from '@app/components/ui/Segments';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import styles from './controls.module.css';
import { tabScrollX } from './tabScrollX';

interface Props<Value extends string> {
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  a11yLabel?: string;
}

/** Tabs that scroll when they don't fit. The active one is always in view. */
export function TabSelector<Value extends string>({ options, value, onChange, a11yLabel }: Props<Value>) {
  const bar = useRef<HTMLDivElement>(null);
  const index = options.findIndex((option) => option.value === value);
  const scroll = (isSmooth: boolean) => {
    const { scrollWidth, clientWidth } = bar.current!;
    const offset = tabScrollX(index, options.length, scrollWidth, clientWidth);
    // Where one reads from the right, positions count down from 0.
    const left = getComputedStyle(bar.current!).direction === 'rtl' ? -offset : offset;
    bar.current!.scrollTo({ left, behavior: isSmooth ? 'smooth' : 'instant' });
  };
  // The observer below is set up once and would keep the first render's index. Through this ref it
  // calls the newest scroll.
  const latest = useRef(scroll);
  // Runs after each render, and stands before the observer's effect. The void matters: the
  // assignment yields a function, which React would otherwise call as the effect's cleanup.
  useLayoutEffect(() => void (latest.current = scroll));
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => latest.current(false));
    observer.observe(bar.current!);
    // The row inside can grow with its labels while the bar keeps its width, so both are watched.
    observer.observe(bar.current!.firstElementChild!);
    return () => observer.disconnect();
  }, []);
  useWhenChanged(index, () => scroll(!motion.reduced));

  return (
    <div ref={bar} className={styles.tabs}>
      <div className={styles.tabsRow}>
        <SegmentedControl
          segments={options.map(({ value, label }) => ({ key: value, label, accessibilityLabel: label }))}
          selectedIndex={index}
          onSelect={(chosen) => onChange(options[chosen]!.value)}
          widths="grow"
          fill="var(--primary-fill)"
          onFill="var(--on-primary)"
          role="tab"
          accessibilityLabel={a11yLabel}
          className={styles.tabsTrack}
        />
      </div>
    </div>
  );
}
