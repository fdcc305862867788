import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { ChartPath } from '@app/components/market/Chart/ChartPath';
import { CustomText } from '@app/components/ui/Text';
import type { CurveMark, CurvePoint } from '@app/lib/analytics/setProgress';
import type { ChartPoint } from '@app/lib/market/chart';
import { CURVE_INSET, curveGeometry } from './curve';
import styles from './SetAnalytics.module.css';

interface Props {
  points: readonly CurvePoint[];
  marks: readonly CurveMark[];
  /** One label for each mark. */
  markLabels: readonly string[];
  accessibilityLabel: string;
}

export const CURVE_HEIGHT = 120;
/** A label near the left edge stays whole. */
const LABEL_WIDTH = 36;
const LABEL_HEIGHT = 16;

/** In a small set, one card may reach two marks at once. The later one tells more. */
const isCovered = ({ x, y }: ChartPoint, next: ChartPoint | undefined): boolean =>
  next !== undefined && next.x - x < LABEL_WIDTH && y - next.y < LABEL_HEIGHT;

/** The money spent on the way to the whole set, as a curve. It runs from left to right in every language. */
export const CompletionCurve = memo(function CompletionCurve({
  points,
  marks,
  markLabels,
  accessibilityLabel,
}: Props) {
  const box = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setWidth(entry!.contentRect.width));
    observer.observe(box.current!);
    return () => observer.disconnect();
  }, []);
  const geometry = useMemo(() => curveGeometry(points, marks, width, CURVE_HEIGHT), [points, marks, width]);
  return (
    <div
      role="img"
      aria-label={accessibilityLabel}
      dir="ltr"
      className={styles.curve}
      data-labelled={markLabels.length > 0 || undefined}
      data-testid="completion-curve"
    >
      <div ref={box} className={styles.plot} style={{ blockSize: CURVE_HEIGHT }}>
        {geometry && (
          <>
            <div className={styles.axis} style={{ insetBlockEnd: CURVE_INSET }} />
            <ChartPath points={geometry.line} color="var(--primary)" strokeWidth={2} />
            {geometry.marks.map(({ x, y }, place) => (
              <div key={marks[place]!.pct}>
                <span className={styles.mark} style={{ left: x, top: y }} />
                {!isCovered({ x, y }, geometry.marks[place + 1]) && (
                  <CustomText
                    tabular
                    className={styles.markLabel}
                    style={{ right: width - Math.max(x, LABEL_WIDTH), bottom: CURVE_HEIGHT - y + 6 }}
                  >
                    {markLabels[place]}
                  </CustomText>
                )}
              </div>
            ))}
          </>
        )}
      </div>
    </div>
  );
});
