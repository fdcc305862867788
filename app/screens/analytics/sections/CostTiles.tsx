/*
 * Condenses the rows into one cost summary and shows it as two tiles, the invested amount and the
 * profit, with a line below that tells how many of the copies the costs cover. The summary is
 * computed again only when the rows change; a change of currency merely formats it anew.
 */
import { useMemo } from 'react';
import { StatTile } from '@app/components/analytics/controls';
import { CustomText } from '@app/components/ui/Text';
import { costSummary } from '@app/lib/analytics/costs';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { formatConvertedPrice, formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { formatPct } from '@app/lib/market/indexes';
import { signedMoney } from '@app/lib/prices/money';
import styles from './sections.module.css';

/** The total of the purchase prices, and the profit or loss since. */
export function CostTiles({ rows, currency }: Pick<AnalyticsTabProps, 'rows' | 'currency'>) {
  const { t } = useTranslation();
  // A null `investedUsd` leaves the first tile without a value and switches the line below to the
  // text for no coverage.
  const { investedUsd, costedQty, totalQty, profitUsd, profitPct } = useMemo(() => costSummary(rows), [rows]);
  const money = signedMoney(profitUsd, currency);
  // The percentage is added only to an amount that can be shown. Without a percentage the amount
  // stands alone, and without an amount the tile gets no value even if the percentage is known.
  const profit = money && profitPct !== null ? `${money} · ${formatPct(profitPct, 1)}` : money;
  return (
    <div className={styles.costTiles} data-testid="cost-tiles">
      <div className={styles.tiles}>
        <StatTile
          label={t('screens:portfolioAnalytics.cost.invested')}
          value={investedUsd === null ? null : formatConvertedPrice(investedUsd, currency)}
        />
        <StatTile label={t('screens:portfolioAnalytics.cost.profit')} value={profit} />
      </div>
      <CustomText as="p" className={styles.coverage}>
        {investedUsd === null
          ? t('screens:portfolioAnalytics.cost.coverageNone')
          : t('screens:portfolioAnalytics.cost.coverage', {
              count: formatLocaleNumber(costedQty),
              total: formatLocaleNumber(totalQty),
            })}
      </CustomText>
    </div>
  );
}
