import { memo } from 'react';
import { CustomText } from '@app/components/ui/Text';
import styles from './BarChart.module.css';

export interface ChartBar {
  key: string;
  /** Below the bar. */
  label: string;
  value: number;
  /** Above it. */
  valueText: string | null;
  marked?: boolean;
  a11yLabel?: string;
}

interface Props {
  bars: readonly ChartBar[];
  /** The height of the highest bar. */
  height?: number;
  /** The meaning of marked bars, for the legend. */
  markedLabel?: string;
  testID?: string;
}

export const BAR_CHART_HEIGHT = 120;
const LEAST_HEIGHT = 2;
/** With more bars than this, only every other one is labelled. */
const MOST_LABELS = 8;

const sizeOf = ({ value }: ChartBar) => (Number.isFinite(value) ? Math.max(0, value) : 0);

/** Upright bars side by side, for months or the like. Time runs from left to right, as in the other charts. */
export const BarChart = memo(function BarChart({
  bars,
  height = BAR_CHART_HEIGHT,
  markedLabel,
  testID,
}: Props) {
  const highest = Math.max(0, ...bars.map(sizeOf));
  const isMarked = (bar: ChartBar) => bar.marked === true && sizeOf(bar) > 0;
  return (
    <div data-testid={testID}>
      <div dir="ltr" className={styles.bars}>
        {bars.map((bar, place) => {
          const { key, label, valueText, a11yLabel } = bar;
          const size = sizeOf(bar);
          const spoken = [a11yLabel ?? label, a11yLabel ? null : valueText, isMarked(bar) && markedLabel];
          const isLabelled = bars.length <= MOST_LABELS || (bars.length - 1 - place) % 2 === 0;
          return (
            <div
              key={key}
              role="img"
              aria-label={spoken.filter(Boolean).join(', ')}
              className={styles.column}
            >
              <div className={styles.plot} style={{ blockSize: height }}>
                <CustomText tabular numberOfLines={1} minimumFontScale={0.7} className={styles.value}>
                  {valueText}
                </CustomText>
                <div
                  className={styles.bar}
                  data-marked={isMarked(bar) || undefined}
                  style={{
                    blockSize: size && Math.max(LEAST_HEIGHT, Math.round((size / highest) * height)),
                  }}
                />
              </div>
              <CustomText tabular className={styles.label}>
                {isLabelled ? label : '\u00a0'}
              </CustomText>
            </div>
          );
        })}
      </div>
      {markedLabel && bars.some(isMarked) && (
        <div aria-hidden className={styles.key} data-testid="bar-chart-key">
          <span className={styles.swatch} />
          <CustomText>{markedLabel}</CustomText>
        </div>
      )}
    </div>
  );
});
