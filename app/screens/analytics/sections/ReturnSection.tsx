/*
 * Lists return buckets as rows with a label, the profit, the percentage, and the invested and
 * present amounts. The caller orders the buckets and supplies the labels; this code only cuts the
 * list and formats the figures. A button switches between a short and a long list. The skeleton
 * shares the row limit and the styles with the real section, so that little moves when the data
 * arrives.
 */
import { useState } from 'react';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { ChangePill } from '@app/components/market/ChangePill';
import { Button } from '@app/components/ui/Button';
import { SkeletonGroup, SkeletonLine, SkeletonPill } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import type { ReturnBucket } from '@app/lib/analytics/costs';
import type { DisplayCurrency } from '@app/lib/currency';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import { signedMoney } from '@app/lib/prices/money';
import styles from './sections.module.css';

/** How many rows are shown at first, and how many once the section is unfolded. */
const RETURNS_SHOWN = 5;
/**
 * Caps the unfolded list too, so a large collection can't render an unbounded number of rows.
 */
const MOST_SHOWN = 100;

interface Props {
  testID: string;
  title: string;
  buckets: readonly ReturnBucket[];
  /**
   * Gets the bucket's key, as the buckets carry no readable name themselves.
   */
  labelOf: (key: string) => string;
  currency: DisplayCurrency;
}

/** The return on each part of the collection, from its purchase prices and today's value. */
export function ReturnSection({ testID, title, buckets, labelOf, currency }: Props) {
  const { t } = useTranslation();
  const [isExpanded, setExpanded] = useState(false);
  // The label must not promise more than a press gives. With 8 buckets it says all, and all 8
  // appear; with 130 it says more, because only 100 are shown.
  const more = isExpanded ? 'showLess' : buckets.length > MOST_SHOWN ? 'showMore' : 'showAll';
  return (
    <SectionCard title={title}>
      <div className={styles.returns} data-testid={testID}>
        {buckets.slice(0, isExpanded ? MOST_SHOWN : RETURNS_SHOWN).map((bucket) => {
          const label = labelOf(bucket.key);
          // Each figure may be null and is then left out, both from the row and from its spoken
          // label, while the row itself stays.
          const profit = signedMoney(bucket.profitUsd, currency);
          const invested = formatConvertedPrice(bucket.investedUsd, currency);
          const value = formatConvertedPrice(bucket.valueUsd, currency);
          // One sentence holds both amounts, so it is dropped if either can't be formatted.
          const detail =
            invested && value && t('screens:portfolioAnalytics.returnBy.detail', { invested, value });
          // The null check matters: a return of 0 is a real figure and is still shown, while null
          // means there is no percentage. The formatted text goes into the spoken label, whereas
          // the pill gets the raw number.
          const pct = bucket.returnPct === null ? null : formatPct(bucket.returnPct, 1);
          return (
            <div
              key={bucket.key}
              role="img"
              aria-label={[label, profit, pct, detail].filter(Boolean).join(', ')}
              className={styles.return}
            >
              <div className={styles.returnLine}>
                <CustomText numberOfLines={1} className={styles.returnLabel}>
                  {label}
                </CustomText>
                {profit && (
                  <CustomText tabular className={styles.returnProfit}>
                    {profit}
                  </CustomText>
                )}
                {pct && <ChangePill pct={bucket.returnPct} />}
              </div>
              {detail && <CustomText className={analyticsStyles.note}>{detail}</CustomText>}
            </div>
          );
        })}
      </div>
      {buckets.length > RETURNS_SHOWN && (
        <Button
          compact
          testID={`${testID}-toggle`}
          className={analyticsStyles.cardEndToggle}
          onPress={() => setExpanded(!isExpanded)}
        >
          {t(`screens:portfolioAnalytics.allocation.${more}`)}
        </Button>
      )}
    </SectionCard>
  );
}

/**
 * Draws at most five placeholder rows and, for a higher count, keeps room for the button: a count
 * of 8 gives five rows and the room, a count of 3 gives three rows and none.
 */
export const ReturnSectionSkeleton = ({ title, count }: { title: string; count: number }) => (
  <SectionCard title={title}>
    <SkeletonGroup className={styles.returns} testID="return-by-set-skeleton">
      {Array.from({ length: Math.min(count, RETURNS_SHOWN) }, (_, place) => (
        <div key={place} className={styles.return}>
          <div className={styles.returnLine}>
            <span className={styles.returnLabel}>
              <SkeletonLine width="60%" />
            </span>
            <SkeletonLine width={56} />
            <SkeletonPill sample="+00.0%" />
          </div>
          <SkeletonLine className={analyticsStyles.note} width="50%" />
        </div>
      ))}
    </SkeletonGroup>
    {count > RETURNS_SHOWN && <div className={styles.toggleRoom} />}
  </SectionCard>
);
