/*
 * Puts together the overview from the portfolio chart and a column of sections, and decides which
 * of them fit the current filters. The history start, the illiquid ids and the current time are
 * fetched here once and handed down. Sections near the top get the rows directly, while those
 * further down get a deferred copy that may lag behind for a moment. Choosing graded cards removes
 * the chart as well as the sections about market moves.
 */
import { useDeferredValue, useMemo } from 'react';
import { ANALYTICS_WINDOWS } from '@app/components/analytics/controls';
import { analyticsStyles } from '@app/components/analytics/sections';
import { PortfolioChart } from '@app/components/market/PortfolioChart';
import { COST_BASIS_SOLD_ENABLED } from '@app/config/features';
import type { AnalyticsTabProps } from '@app/lib/analytics/types';
import { useIlliquidIds } from '@app/lib/analytics/useIlliquidIds';
import { useNow } from '@app/lib/market/hooks';
import { usePortfolioHistoryStart } from '@app/lib/portfolioHistory/hooks';
import { categoryOfRegion, serverListId } from '@app/lib/portfolioHistory/series';
import { historyStartsAfterRange } from '@app/lib/portfolioHistory/timeframes';
import { useAppState } from '@app/store/useAppState';
import { CommunitySection } from '../sections/CommunitySection';
import { ConcentrationSection } from '../sections/ConcentrationSection';
import { CostSections } from '../sections/CostSections';
import { EstimateSection } from '../sections/EstimateSection';
import { MilestonesSection } from '../sections/MilestonesSection';
import { MoversSection } from '../sections/MoversSection';
import { PricingNotesSection } from '../sections/PricingNotesSection';
import { TopHoldingsSection } from '../sections/TopHoldingsSection';
import { VsMarketSection } from '../sections/VsMarketSection';

/**
 * Stands in for the rows on the first render, so the lower sections begin without rows and get the
 * real ones in a render that follows.
 */
const NO_ROWS: AnalyticsTabProps['rows'] = [];

export default function OverviewTab(props: AnalyticsTabProps) {
  const { rows, summary, listId, region, heldRegions, product, grading, currency, hideValues } = props;
  const { isSettled, openList, openCard } = props;
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const serverId = serverListId(listId);
  const now = useNow();
  // The history knows no grades, nor a list that the backend hasn't heard of.
  const hasChart = grading === 'all' && uid !== null && (listId === null || serverId !== null);
  // While this is null, all the windows are offered for the estimate. Once it is known, those that
  // the history reaches back far enough for are dropped.
  const start = usePortfolioHistoryStart(uid, serverId, hasChart);
  // Time spans that the chart covers need no estimate.
  const windows = useMemo(
    () =>
      start === null
        ? ANALYTICS_WINDOWS
        : ANALYTICS_WINDOWS.filter((window) => historyStartsAfterRange(start, window, now)),
    [start, now],
  );
  // Kept between renders because a chosen region is wrapped in a new array, which would otherwise
  // be a different argument for the hook below each time.
  const regions = useMemo(() => (region ? [region] : heldRegions), [region, heldRegions]);
  const illiquid = useIlliquidIds(regions);
  // Sections further down are rendered later, so that a tap on a chip answers at once.
  const later = useDeferredValue(rows, NO_ROWS);
  // Raw and mixed views keep the market sections; this is true just for a view of graded cards
  // alone.
  const onlyGraded = grading === 'graded';
  // Undefined unless exactly one region is in play. With no region chosen and cards held in two,
  // the comparison with the market is left out; with cards held in one, that region is used.
  const [onlyRegion] = regions.length === 1 ? regions : [];

  return (
    <div className={analyticsStyles.tab}>
      {hasChart && (
        <PortfolioChart
          uid={uid}
          listId={serverId}
          categoryId={categoryOfRegion(region)}
          product={product}
          total={{ usd: summary.valueUsd, isSettled }}
          compact
          flat
        />
      )}
      {/* Prices of slabs don't move with the market. */}
      {!onlyGraded && (
        <>
          <EstimateSection rows={rows} windows={windows} currency={currency} hideValues={hideValues} />
          {onlyRegion && <VsMarketSection rows={rows} region={onlyRegion} now={now} />}
          <MoversSection {...{ rows, illiquid, currency, openList, openCard }} />
          <MilestonesSection rows={later} currency={currency} openCard={openCard} />
        </>
      )}
      <TopHoldingsSection {...{ rows: later, currency, openList, openCard }} />
      <CommunitySection rows={later} currency={currency} openCard={openCard} />
      {COST_BASIS_SOLD_ENABLED && <CostSections {...props} rows={later} />}
      <ConcentrationSection rows={later} />
      <PricingNotesSection {...{ summary, currency, openList }} graded={onlyGraded} />
    </div>
  );
}
