/*
 * Compares the change of the user's cards with the market index of their region over the same
 * window. Two estimates are made from the rows: the one over everything decides whether the
 * section and its statement appear, and the one without sealed products supplies the figure to
 * compare. The index file arrives on its own, with a skeleton until then.
 */
import { useMemo, useState } from 'react';
import { ANALYTICS_WINDOWS, WindowChips, type AnalyticsWindow } from '@app/components/analytics/controls';
import { analyticsStyles, SectionCard } from '@app/components/analytics/sections';
import { estimateChange } from '@app/components/cards/estimateChange';
import { SkeletonGroup, SkeletonLine } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { isSealed, REGION_CATEGORY, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { TIMEFRAME_DAYS } from '@app/lib/market/chart';
import { marketIndexStore } from '@app/lib/market/files';
import { useIndexFile } from '@app/lib/market/hooks';
import { vsMarketPp, windowChangePct } from '@app/lib/market/indexes';
import { regionNameKey } from '@app/lib/market/movers';
import { Comparison } from './Comparison';

interface Props extends Pick<AnalyticsTabProps, 'rows'> {
  region: Region;
  /**
   * The time up to which the market's window is measured; handed in, so this code reads no clock
   * itself.
   */
  now: number;
}

/** Whether the user's cards did better or worse than all cards of their region. */
export function VsMarketSection({ rows, region, now }: Props) {
  const { t } = useTranslation();
  const [window, setWindow] = useState<AnalyticsWindow>('30d');
  const all = useMemo(() => estimateChange(rows, window), [rows, window]);
  // Sealed products are left out because the index used below is the series for singles.
  const cards = useMemo(
    () =>
      estimateChange(
        rows.filter((row) => !isSealed(row)),
        window,
      ),
    [rows, window],
  );
  const { payload, loading } = useIndexFile(marketIndexStore, REGION_CATEGORY[region]);
  // Without a worth or a coverage there is nothing to compare. A file that is neither loaded nor
  // loading also hides the section, so a failed load doesn't leave a skeleton standing.
  if (all.valueUsd <= 0 || all.coverage === null || !(payload || loading)) return null;

  // Stays empty while the file is absent, a case that the skeleton covers.
  const market = payload && windowChangePct(payload.series.singles, TIMEFRAME_DAYS[window], now);
  // Null stands in for the cards' change when their estimate isn't fit to be shown. A null result
  // leads to the "not enough" text, while 0 is a valid result and is compared.
  const ahead = vsMarketPp(cards.shown ? cards.coveredChangePct : null, market);
  return (
    <SectionCard title={t('screens:portfolioAnalytics.vsMarket.title')}>
      <WindowChips windows={ANALYTICS_WINDOWS} value={window} onChange={setWindow} />
      {!payload ? (
        <SkeletonGroup testID="vs-market-skeleton">
          <SkeletonLine className={analyticsStyles.lineStrong} width="80%" />
          <SkeletonLine className={analyticsStyles.note} width="60%" />
        </SkeletonGroup>
      ) : all.shown && ahead !== null ? (
        <Comparison
          points={ahead}
          textOf={(key, options) =>
            t(`screens:portfolioAnalytics.vsMarket.${key}`, { ...options, region: t(regionNameKey(region)) })
          }
        />
      ) : (
        <CustomText as="p" className={analyticsStyles.line}>
          {t('screens:portfolioAnalytics.estimate.notEnough')}
        </CustomText>
      )}
    </SectionCard>
  );
}
