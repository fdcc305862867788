/*
 * Ranks the buys among the rows and shows the best and the worst in two blocks, each line with its
 * return in percent and, below it, what was paid and what it is worth. The full ranking is used
 * only for its length, which decides whether the card links to the whole list.
 */
import { useMemo } from 'react';
import { AnalyticsItemRow, SectionCard } from '@app/components/analytics/sections';
import { CardRows } from '@app/components/market/Movers';
import { bestAndWorstBuys, rankBuys, type RankedBuy } from '@app/lib/analytics/costs';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import { BlockTitle } from './BlockTitle';
import { useItemRows } from './useItemRows';

type Props = Pick<AnalyticsTabProps, 'rows' | 'currency' | 'openList' | 'openCard'>;

/** The best and the worst buys. */
export function BuysSection({ rows, currency, openList, openCard }: Props) {
  const { t } = useTranslation();
  const { count, best, worst } = useMemo(() => {
    const ranked = rankBuys(rows);
    return { count: ranked.length, ...bestAndWorstBuys(ranked) };
  }, [rows]);
  const itemRow = useItemRows(rows, [...best, ...worst], openCard);
  const shown = best.length + worst.length;
  // Converting 1 tests whether amounts can be shown in this currency at all. If they can't, the
  // whole section is left out.
  if (!shown || formatConvertedPrice(1, currency) === null) return null;

  // Needs both amounts: if either can't be converted, the line is dropped rather than shown with
  // half its figures.
  const paidText = ({ costUsd, valueUsd }: RankedBuy) => {
    const [cost, value] = [costUsd, valueUsd].map((usd) => formatConvertedPrice(usd, currency));
    return cost && value ? t('screens:portfolioAnalytics.buys.paid', { cost, value }) : null;
  };
  const block = (kind: 'best' | 'worst', buys: readonly RankedBuy[]) =>
    buys.length > 0 && (
      <CardRows testID={`${kind}-buys`}>
        <BlockTitle>{t(`screens:portfolioAnalytics.buys.${kind}`)}</BlockTitle>
        {buys.map((buy) => (
          <AnalyticsItemRow
            key={buy.key}
            {...itemRow(buy.itemId, buys)}
            valueText={formatPct(buy.returnPct, 1)}
            secondaryText={paidText(buy)}
          />
        ))}
      </CardRows>
    );

  // The link appears only if the ranking holds more than both blocks show: 14 ranked with 3 + 3
  // shown gives one, 6 ranked doesn't.
  return (
    <SectionCard
      title={t('screens:portfolioAnalytics.buys.title')}
      actionLabel={t('components.analytics.seeAll')}
      onAction={count > shown ? () => openList({ kind: 'buys' }) : undefined}
    >
      {block('best', best)}
      {block('worst', worst)}
    </SectionCard>
  );
}
