/*
 * Draws shares as coloured segments of one bar, and below it a legend with the label and
 * percentage of each. Both walk the same filtered list and take the colour from the position in
 * it, which is what keeps a segment and its legend row alike. The bar is hidden from screen
 * readers, since the legend says it all.
 */
import { CustomText } from '@app/components/ui/Text';
import { sharePercentText } from '@app/lib/analytics/allocation';
import styles from './sections.module.css';

export interface StackedSegment {
  key: string;
  label: string;
  share: number;
}

/** The number of chart colours in the theme. */
const COLORS = 8;
/**
 * Colours repeat after the eighth segment: place 7 gets `--chart-7` and place 8 gets `--chart-0`
 * again.
 */
const colorAt = (place: number) => `var(--chart-${place % COLORS})`;

/** One bar that is split between a few segments, with a legend. */
export function StackedBar({ segments, testID }: { segments: readonly StackedSegment[]; testID?: string }) {
  // Drops zero, negative, NaN and infinite shares before places are counted, so a dropped segment
  // uses up no colour.
  const drawn = segments.filter(({ share }) => Number.isFinite(share) && share > 0);
  return (
    <div className={styles.stack} data-testid={testID}>
      <div aria-hidden className={styles.segments}>
        {drawn.map(({ key, share }, place) => (
          <span
            key={key}
            style={{ flexGrow: share, background: colorAt(place) }}
            data-testid="stacked-segment"
          />
        ))}
      </div>
      <div className={styles.legend}>
        {drawn.map(({ key, label, share }, place) => (
          <div
            key={key}
            role="img"
            aria-label={`${label}, ${sharePercentText(share)}`}
            className={styles.legendRow}
          >
            <span aria-hidden className={styles.dot} style={{ background: colorAt(place) }} />
            <CustomText numberOfLines={1}>{label}</CustomText>
            <CustomText tabular className={styles.barShare}>
              {sharePercentText(share)}
            </CustomText>
          </div>
        ))}
      </div>
    </div>
  );
}
