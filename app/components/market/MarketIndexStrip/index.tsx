/*
 * Shows the index of one product in one category as a small card with its latest level, its change
 * and a thinned line. The index file comes from a hook; its series is cut to the window and
 * downsampled for the line, while the figure is read from the uncut series. With fewer than two
 * entries there is a skeleton during loading and nothing afterwards.
 */
import { memo, useMemo } from 'react';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { TrendCard, TrendCardSkeleton } from '@app/components/market/TrendCard';
import { CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import {
  downsampleLinePoints,
  isTimeframeDisabled,
  TIMEFRAME_DAYS,
  TIMEFRAMES,
  type Timeframe,
} from '@app/lib/market/chart';
import { marketIndexStore } from '@app/lib/market/files';
import { useIndexFile, useNow } from '@app/lib/market/hooks';
import {
  formatIndexPct,
  oldestMs,
  rangeChangePct,
  sliceSince,
  windowChangePct,
  type IndexSeries,
} from '@app/lib/market/indexes';
import { regionNameKey } from '@app/lib/market/movers';

const MOST_POINTS = 32;
/**
 * One shared array, so that the memo below sees the same `series` on every render while there is
 * no payload.
 */
const NONE: IndexSeries = [];

interface Props {
  categoryId: CategoryId;
  product: 'singles' | 'sealed';
  className?: string;
  /** Without it the last month is shown. */
  windowMenu?: { selected: Timeframe; onSelect: (timeframe: Timeframe) => void };
  onPress?: () => void;
}

/** The level of a region's market. */
export const MarketIndexStrip = memo(function MarketIndexStrip({
  categoryId,
  product,
  className,
  windowMenu,
  onPress,
}: Props) {
  const { t } = useTranslation();
  const { payload, loading } = useIndexFile(marketIndexStore, categoryId);
  const now = useNow();
  const series = payload?.series[product] ?? NONE;
  // The label without a menu names 30 days in its own words, so the two have to change together.
  const timeframe = windowMenu?.selected ?? '30d';
  const days = TIMEFRAME_DAYS[timeframe];
  // Stands before the early return because hooks must run on every render, and therefore also runs
  // with an empty series.
  const values = useMemo(
    () =>
      downsampleLinePoints(
        sliceSince(series, days, now).map(([, level]) => level),
        MOST_POINTS,
      ).map(({ y }) => y),
    [series, days, now],
  );
  // Only the length counts first: a series that is already there stays visible while `loading` is
  // true.
  if (series.length < 2)
    return loading ? <TrendCardSkeleton hasMenu={windowMenu !== undefined} className={className} /> : null;

  // A timeframe without a number of days stands for the whole series, so its change needs no
  // window.
  const pct = days === undefined ? rangeChangePct(series) : windowChangePct(series, days, now);
  const label = t('components.market.indexLabel', { product: t(`components.market.product.${product}`) });
  // The region is only spoken; the visible label is built from the product.
  const spoken = { label, region: t(regionNameKey(CATEGORY_REGION[categoryId])) };
  return (
    <TrendCard
      className={className}
      onPress={onPress}
      label={windowMenu ? label : `${label} · ${t('components.priceHistory.timeframes.30d')}`}
      figure={series.at(-1)![1].toFixed(1)}
      pct={pct}
      decimals={2}
      values={values}
      accessibilityLabel={
        pct === null
          ? t('components.market.indexCardA11yNoChange', spoken)
          : t('components.market.indexCardA11y', {
              ...spoken,
              pct: formatIndexPct(pct),
              timeframe: t(`components.priceHistory.timeframesA11y.${timeframe}`),
            })
      }
      menu={
        windowMenu && (
          <PortfolioRangeMenu
            {...windowMenu}
            testID="index-timeframe"
            disabledTimeframes={TIMEFRAMES.filter((each) => isTimeframeDisabled(each, oldestMs(series), now))}
            outlined={false}
            fitMenuWidth
          />
        )
      }
    />
  );
});
