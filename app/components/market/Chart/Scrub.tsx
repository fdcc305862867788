import { useEffect, useEffectEvent, useRef, type CSSProperties, type RefObject } from 'react';
import { followDrag } from '@platform/gestures';
import { CustomText } from '@app/components/ui/Text';
import type { Plot } from './plot';
import styles from './Chart.module.css';

/** A finger that has rested on the chart so long moves along its line; one that is on its way scrolls the page. */
const REST_MS = 150;
/** A finger that moves farther than this before it has rested, or up or down afterwards, doesn't scrub. */
const GIVES_UP_AT = 8;

/** For as long the point stays marked after the finger has left. */
const HOLD_MS = 1000;
/** Nearer to the top there is no room for the label above the point. */
const LABEL_ROOM = 34;

interface Props {
  plot: Plot;
  color: string;
  /** The element that fingers touch. */
  chart: RefObject<HTMLElement | null>;
  /** Tells screen readers of the point at this index of the series. */
  labelOf: (index: number) => string;
  onChange?: (index: number | null) => void;
}

/** Marks the point under the finger. While that moves only styles change, and the words once a point. */
export function Scrub({ plot, color, chart, labelOf, onChange }: Props) {
  const marks = useRef<HTMLDivElement>(null);
  const label = useRef<HTMLElement>(null);
  const tell = useEffectEvent((index: number | null) => {
    if (index !== null) label.current!.textContent = labelOf(index);
    onChange?.(index);
  });

  useEffect(() => {
    const { style, dataset } = marks.current!;
    let shown: number | null = null;
    let hiding: ReturnType<typeof setTimeout> | undefined;
    const hide = () => {
      delete dataset.scrubbing;
      shown = null;
      tell(null);
    };
    const stop = followDrag(chart.current!, {
      axis: 'x',
      restMs: REST_MS,
      slop: GIVES_UP_AT,
      begin() {
        clearTimeout(hiding);
        dataset.scrubbing = '';
      },
      move(_, { clientX }) {
        const finger = clientX - chart.current!.getBoundingClientRect().left;
        const x = Math.min(plot.width, Math.max(0, finger));
        const y = plot.heightAt(x);
        style.setProperty('--x', `${x}px`);
        style.setProperty('--y', `${y}px`);
        dataset.label = y < LABEL_ROOM ? 'below' : 'above';
        const index = plot.nearest(x);
        if (index !== shown) tell((shown = index));
      },
      end: () => void (hiding = setTimeout(hide, HOLD_MS)),
    });
    // Another series begins without a mark, and whoever followed the old one has to hear of it.
    return () => {
      stop();
      clearTimeout(hiding);
      if (shown !== null) hide();
    };
  }, [plot, chart]);

  const { end } = plot;
  return (
    <div
      ref={marks}
      className={styles.marks}
      style={{ '--line': color, '--end-x': `${end.x}px`, '--end-y': `${end.y}px` } as CSSProperties}
    >
      <div className={styles.upright} />
      <div className={styles.level} />
      <div className={styles.end} />
      <div className={styles.point} />
      <CustomText ref={label} variant="caption" tabular className={styles.label} />
    </div>
  );
}
