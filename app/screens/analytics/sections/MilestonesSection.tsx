/*
 * Finds the milestones among the rows and lists them as item rows with their current price, each
 * opening the item's card. The milestones also decide the subtitle, and without any of them the
 * section disappears.
 */
import { useMemo } from 'react';
import { AnalyticsItemRow, SectionCard } from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { itemMilestones } from '@app/lib/analytics/ownedMovers';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { isSealed } from '@app/lib/catalog/regions';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { useItemRows } from './useItemRows';

type Props = Pick<AnalyticsTabProps, 'rows' | 'currency' | 'openCard'>;

/** Items whose price has passed a round figure this week. */
export function MilestonesSection({ rows, currency, openCard }: Props) {
  const { t } = useTranslation();
  // The inner `milestones` is returned under the same name, so both results come from one pass and
  // change together with the rows.
  const { milestones, hasSealed } = useMemo(() => {
    const milestones = itemMilestones(rows);
    const ids = new Set(milestones.map(({ itemId }) => itemId));
    // One sealed product among the milestones is enough to drop the subtitle; sealed rows without
    // a milestone don't count.
    return { milestones, hasSealed: rows.some((row) => isSealed(row) && ids.has(row.itemId)) };
  }, [rows]);
  // A hook, so it has to run before the early return, even with an empty list.
  const itemRow = useItemRows(rows, milestones, openCard);
  if (!milestones.length) return null;
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.milestones.title')}
      subtitle={hasSealed ? undefined : t('screens:portfolioAnalytics.milestones.subtitle')}
    >
      <CardRows>
        {milestones.map(({ itemId, currentPrice }) => (
          <AnalyticsItemRow
            key={itemId}
            {...itemRow(itemId, milestones)}
            valueText={formatConvertedPrice(currentPrice, currency)}
          />
        ))}
      </CardRows>
    </SectionCard>
  );
}
