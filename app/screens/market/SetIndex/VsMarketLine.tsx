/*
 * Sets a set's change over a window against that of its region's market and puts the gap in one
 * sentence. The set's series comes in as a prop, while the market's is loaded here by category.
 * Both are measured with the same number of days and the same end, as the gap would mean nothing
 * otherwise.
 */
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { CATEGORY_REGION, type CategoryId } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { TIMEFRAME_DAYS, type Timeframe } from '@app/lib/market/chart';
import { marketIndexStore } from '@app/lib/market/files';
import { useIndexFile } from '@app/lib/market/hooks';
import { formatIndexPct, vsMarketPp, windowChangePct, type IndexSeries } from '@app/lib/market/indexes';
import { regionNameKey } from '@app/lib/market/movers';
import { formatLevel } from '../formatLevel';
import styles from '../market.module.css';

interface Props {
  categoryId: CategoryId;
  product: 'cards' | 'sealed';
  series: IndexSeries;
  timeframe: Timeframe;
  now: number;
}

/** Whether the set did better than the region's market over the same window. */
export function VsMarketLine({ categoryId, product, series, timeframe, now }: Props) {
  const { t } = useTranslation();
  const { payload, loading } = useIndexFile(marketIndexStore, categoryId);
  const days = TIMEFRAME_DAYS[timeframe];
  // Without a fixed number of days there is no common window to compare. Checked before loading,
  // so that no placeholder appears for a line that wouldn't follow.
  if (days === undefined) return null;
  if (loading) return <VsMarketPlaceholder />;

  const market = payload?.series[product === 'sealed' ? 'sealed' : 'singles'];
  const setPct = windowChangePct(series, days, now);
  const marketPct = market ? windowChangePct(market, days, now) : null;
  const ahead = vsMarketPp(setPct, marketPct);
  if (ahead === null) return null;
  // The spoken label gives the gap without its sign and puts the direction in words: -1.5 is read
  // as 1.5 behind. A gap of 0 counts as ahead there, but gets no plus in the visible text.
  const key = `screens:setIndex.vsMarket${product === 'sealed' ? 'Sealed' : ''}`;
  const region = t(regionNameKey(CATEGORY_REGION[categoryId]));
  return (
    <CustomText
      as="p"
      role="img"
      className={styles.versus}
      aria-label={t(`${key}A11y`, {
        region,
        direction: t(`screens:setIndex.vsMarket${ahead >= 0 ? 'Ahead' : 'Behind'}`),
        pp: formatLevel(Math.abs(ahead)),
      })}
    >
      {t(key, {
        region,
        setPct: formatIndexPct(setPct),
        marketPct: formatIndexPct(marketPct),
        pp: (ahead > 0 ? '+' : '') + formatLevel(ahead),
      })}
    </CustomText>
  );
}

export const VsMarketPlaceholder = () => (
  <SkeletonGroup>
    <SkeletonLine className={styles.versus} width="85%" />
  </SkeletonGroup>
);
