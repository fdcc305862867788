/*
 * Lists rows with a label, optional texts, a percentage and a bar as long as the row's share.
 * `RankedBars` decides for each row whether it can be pressed and builds its spoken label, while
 * `Bar` draws the same inside for both kinds. Rows appear in the order given; nothing is sorted
 * here. `RankedBarsSkeleton` uses the same layout classes to hold the place while the data loads.
 */
import { SkeletonBar, SkeletonGroup, SkeletonLine, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { clampShare, sharePercentText } from '@app/lib/analytics/allocation';
import styles from './sections.module.css';

export interface RankedBarRow {
  /**
   * Identifies the row for React and is handed to `onPressRow`, so it has to be unique within the
   * list.
   */
  key: string;
  label: string;
  /** Where the label reads badly aloud. */
  spokenLabel?: string;
  valueText?: string;
  detail?: string;
  /** From 0 to 1. */
  share: number;
  /** The row can't be pressed, since it leads nowhere. */
  disabled?: boolean;
}

interface Props {
  rows: readonly RankedBarRow[];
  onPressRow?: (key: string) => void;
  testID?: string;
}

export const RankedBars = ({ rows, onPressRow, testID }: Props) => (
  <div className={styles.bars} data-testid={testID}>
    {rows.map((row) => {
      const { key, label, spokenLabel, valueText, detail, share } = row;
      // The percentage closes every label, because the drawn bar itself says nothing aloud. For
      // example, "Base Set, €120, 25%" for a row without a detail.
      const spoken = [spokenLabel ?? label, valueText, detail, sharePercentText(share)]
        .filter(Boolean)
        .join(', ');
      // A row is a button only if there is a handler and the row isn't disabled. Otherwise it is a
      // labelled image, so that it is still read as one piece.
      return onPressRow && !row.disabled ? (
        <Pressable
          key={key}
          accessibilityLabel={spoken}
          className={styles.bar}
          onPress={() => onPressRow(key)}
        >
          <Bar {...row} />
        </Pressable>
      ) : (
        <div key={key} role="img" aria-label={spoken} className={styles.bar}>
          <Bar {...row} />
        </div>
      );
    })}
  </div>
);

/**
 * The fill's width is the clamped share in whole percent: 0.256 gives 26%. A share of 0.003 rounds
 * to 0%, so any share above 0 keeps at least 2 pixels and stays visible, while a share of 0 draws
 * nothing.
 */
const Bar = ({ label, valueText, detail, share }: RankedBarRow) => (
  <>
    <span className={styles.barTexts}>
      <CustomText numberOfLines={1} className={styles.barLabel}>
        {label}
      </CustomText>
      {valueText && (
        <CustomText tabular numberOfLines={1} minimumFontScale={0.7} className={styles.barValue}>
          {valueText}
        </CustomText>
      )}
      <CustomText tabular className={styles.barShare}>
        {sharePercentText(share)}
      </CustomText>
    </span>
    {detail && (
      <CustomText numberOfLines={1} className={styles.note}>
        {detail}
      </CustomText>
    )}
    <span className={styles.track}>
      <span
        className={styles.fill}
        style={{ inlineSize: `${Math.round(clampShare(share) * 100)}%`, minInlineSize: share > 0 ? 2 : 0 }}
        data-testid="ranked-bar-fill"
      />
    </span>
  </>
);

/**
 * Set `detail` when the real rows will have one, so that the placeholder has the same lines. The
 * index serves as key because these rows hold no data and never change order.
 */
export const RankedBarsSkeleton = ({ count, detail = false }: { count: number; detail?: boolean }) => (
  <SkeletonGroup className={styles.bars}>
    {Array.from({ length: count }, (_, place) => (
      <div key={place} className={styles.bar}>
        <SkeletonLine className={styles.barLabel} width="60%" />
        {detail && <SkeletonLine className={styles.note} width="40%" />}
        <SkeletonBar width="100%" height={8} radius={SKELETON_RADIUS.pill} />
      </div>
    ))}
  </SkeletonGroup>
);
