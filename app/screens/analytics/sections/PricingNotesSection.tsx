/*
 * Collects up to three notes about the values: copies without a price, the share of fixed prices,
 * and the discount for condition. Each note that doesn't apply becomes a falsy entry and is
 * filtered out, and with no notes left the section vanishes.
 */
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { CustomText } from '@app/components/ui/Text';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';

interface Props extends Pick<AnalyticsTabProps, 'summary' | 'currency' | 'openList'> {
  /** The analysis is of graded cards alone. */
  graded: boolean;
}

/** Notes on how the values are computed. */
export function PricingNotesSection({ summary, graded, currency, openList }: Props) {
  const { t } = useTranslation();
  const { unpricedQty, fixedShare, conditionDiscountUsd } = summary;
  // A fraction turned into whole percent: 0.126 gives 13, while 0.004 rounds to 0 and so yields no
  // note.
  const pct = Math.round(fixedShare * 100);
  // Null also when the currency can't be formatted, which drops the note instead of showing it
  // without an amount.
  const amount = conditionDiscountUsd > 0 ? formatConvertedPrice(conditionDiscountUsd, currency) : null;
  const notes = [
    unpricedQty > 0 &&
      t(`screens:portfolioAnalytics.pricing.${graded ? 'unpricedSlabs' : 'unpriced'}`, {
        count: unpricedQty,
      }),
    pct > 0 && t('screens:portfolioAnalytics.pricing.fixedShare', { pct }),
    amount && t('screens:portfolioAnalytics.pricing.conditionDiscount', { amount }),
  ].filter(Boolean);
  if (!notes.length) return null;
  // The action leads to the unpriced copies, so it is offered only when there are some, whatever
  // other notes are shown.
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.pricing.title')}
      actionLabel={t('components.analytics.seeAll')}
      onAction={unpricedQty > 0 ? () => openList({ kind: 'unpriced' }) : undefined}
    >
      {notes.map((note) => (
        <CustomText key={note as string} as="p" className={analyticsStyles.line}>
          {note}
        </CustomText>
      ))}
    </SectionCard>
  );
}
