/** The worth of the user's collection, or of a part of it, day by day up to this moment. */
import { useMemo, useState, type ReactNode } from 'react';
import {
  ChartMessage,
  chartBoxHeight,
  CHART_HEIGHT,
  ChartTimeframeRow,
  levelsOf,
  PriceChartPlot,
  useChartFormat,
} from '@app/components/market/Chart';
import { ChangeFigurePill, useMovePhrase } from '@app/components/market/ChangeFigurePill';
import { PortfolioRangeMenu } from '@app/components/market/TimeframeMenu';
import { HIDDEN_VALUE } from '@app/components/lists/CollectionStats/ValueHiding';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { InfoContainer, SKELETON_RADIUS, SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import type { CategoryId } from '@app/lib/catalog/regions';
import { useCollectionValueHidden } from '@app/lib/collectionValue';
import { useTranslation } from '@app/lib/i18n';
import { formatAxisDate, pointDateStyle, type PricePoint, type Timeframe } from '@app/lib/market/chart';
import { changeFigure, maskedFigure, type ChangeFigure } from '@app/lib/portfolioHistory/changeFigures';
import {
  useComparableDays,
  usePortfolioHistory,
  usePortfolioHistoryStart,
  usePortfolioTimeframe,
  type HeldHistory,
  type Total,
} from '@app/lib/portfolioHistory/hooks';
import { withLivePoint, type PortfolioProduct } from '@app/lib/portfolioHistory/series';
import {
  fitPortfolioTimeframe,
  historyStartsAfterRange,
  historyStartsAtMigration,
  portfolioDisabledTimeframes,
} from '@app/lib/portfolioHistory/timeframes';
import { timeSince } from '@app/lib/timeSince';
import { useAppState } from '@app/store/useAppState';
import { liveValue, useLiveValue, type LiveValue } from '@app/utils/liveValue';
import styles from './PortfolioChart.module.css';

/**
 * With its margins and axis row this makes a box of 72 + 24 + 14 + 4 = 114 pixels, against 202 for
 * the full chart.
 */
export const COMPACT_CHART_HEIGHT = 72;
/** The height of the whole card in its compact form, for the placeholder. */
export const COMPACT_CARD_HEIGHT = 244;

/**
 * Takes the place of `formatValue` and ignores the amount. Outside the component it stays the same
 * function on every render.
 */
const hidden = () => HIDDEN_VALUE;

/**
 * The calendar day in the device's time zone, not in UTC.
 */
const dateOf = ({ timestamp }: PricePoint) => new Date(timestamp).toDateString();

/** On the first day there is often nothing to draw yet but a line along the floor. */
const isEmptyDay = (series: readonly PricePoint[]) =>
  dateOf(series[0]!) === dateOf(series.at(-1)!) && series.every(({ value }) => value === series[0]!.value);

interface Props {
  uid: string;
  /** A list that the backend knows; null for all of them. */
  listId: number | null;
  /** Null for all. */
  categoryId: CategoryId | null;
  product: PortfolioProduct;
  /**
   * As long as its `usd` is null the chart counts as loading.
   */
  total: Total;
  compact?: boolean;
  /** In a plain box instead of a card. */
  flat?: boolean;
}

/**
 * Fits the chosen timeframe to the history there is, loads that history, makes it comparable with
 * the filter and adds the live total as its last point. From the resulting `series` come the drawn
 * line, the pill and the spoken summary. One body is then chosen out of skeleton, failure, chart
 * and empty message, while the pill and the choice of timeframe stay around it in all four cases.
 */
export function PortfolioChart({
  uid,
  listId,
  categoryId,
  product,
  total,
  compact = false,
  flat = false,
}: Props) {
  const { t, currentLanguage } = useTranslation();
  const { currency, v3MigratedAt } = useAppState(({ loginReducer }) => loginReducer);
  // Only the view of all lists hides its amounts. The hook has to stand before `&&`: behind it, it
  // would be skipped for a single list, and React would lose the order of hooks when `listId`
  // changes.
  const isHidden = useCollectionValueHidden() && listId === null;

  const { timeframe: chosen, select } = usePortfolioTimeframe();
  const start = usePortfolioHistoryStart(uid, listId, true);
  // The moment of mounting, kept fixed. A fresh `Date.now()` on each render would make the memo
  // below compute every time.
  const [opened] = useState(Date.now);
  const disabled = useMemo(() => portfolioDisabledTimeframes(start, opened), [start, opened]);
  // Only what is shown is adapted; `select` isn't called, so the user's choice stays as it was.
  const timeframe = fitPortfolioTimeframe(chosen, disabled);

  const { history, now, retry } = usePortfolioHistory(uid, timeframe, listId);
  const filter = { categoryId, product };
  const { days, isCatchingUp, isBehind } = useComparableDays(history, filter, total, now);
  // Depends on `total.usd` and not on `total`, so that a new object with the same amount doesn't
  // rebuild the series.
  const series = useMemo(() => withLivePoint(days, total.usd, now), [days, total.usd, now]);
  // Differences of less than a cent are rounded away, since the chart would stretch them over its whole height.
  const drawn = useMemo(
    () => series.map(({ timestamp, value }) => ({ timestamp, value: Math.round(value * 100) / 100 })),
    [series],
  );
  // The end of the range that the pill tells of. Only the pill is drawn while a finger moves it.
  const [scrubbed] = useState(() => liveValue<number | null>(null));

  // Being behind counts as loading while the days are still catching up, and as a failure once
  // that has ended. `isLoading` is asked first below, so the skeleton wins where both are true.
  const isLoading = !history || total.usd === null || (isBehind && isCatchingUp);
  const hasFailed = isBehind || history?.failed;
  // A line needs two points. With fewer, and neither loading nor failure, the body says that there
  // is no history.
  const hasChart = !isLoading && !hasFailed && series.length > 1;
  // `end` is exclusive, as in `slice`; without it the figure covers the whole series. It reads the
  // exact `series` and not the rounded `drawn`, and as both have the same length, an index from
  // the plot fits either.
  const figureUpTo = (end?: number): ChangeFigure | null => {
    const figure = hasChart ? changeFigure(series.slice(0, end), currency) : null;
    return figure && isHidden ? maskedFigure(figure) : figure;
  };
  const format = useChartFormat();
  const formatValue = isHidden ? hidden : format.formatValue;
  // Covers the whole range whatever the finger does, so the colour of the line and the summary
  // don't change during scrubbing.
  const whole = figureUpTo();
  // Null for hidden amounts leads to the sentence that names only the timeframe, so neither the
  // levels nor the movement are spoken.
  const label = useSummary(series, timeframe, isHidden ? null : whole, formatValue);

  const height = compact ? COMPACT_CHART_HEIGHT : CHART_HEIGHT;
  const boxHeight = chartBoxHeight(height);
  const iconSize = compact ? 20 : 24;
  // The compact card chooses its range from a menu next to the pill and goes without a title. All
  // other forms, also a compact flat one, have the row of timeframes below the chart.
  const hasMenu = compact && !flat;
  const body = isLoading ? (
    <SkeletonGroup>
      <SkeletonBar width="100%" height={boxHeight} radius={SKELETON_RADIUS.block} />
    </SkeletonGroup>
  ) : hasFailed ? (
    <ChartMessage
      icon="cloud-off-outline"
      text={t('components.portfolioChart.loadFailed')}
      retryLabel={t('components.portfolioChart.retryLoadingA11y')}
      onRetry={retry}
      height={boxHeight}
      iconSize={iconSize}
    />
  ) : hasChart ? (
    <div className={styles.plot}>
      <PriceChartPlot
        formatValue={formatValue}
        formatDate={format.formatDate}
        data={drawn}
        lineColor={whole?.sign === -1 ? 'var(--on-loss-surface)' : 'var(--on-gain-surface)'}
        onScrubChange={scrubbed.set}
        a11yLabel={label}
        height={height}
      />
      {!compact && isEmptyDay(drawn) && (
        <CustomText as="p" variant="bodySmall" className={styles.firstDay}>
          {t('components.portfolioChart.firstDay')}
        </CustomText>
      )}
    </div>
  ) : (
    <ChartMessage
      icon="chart-areaspline"
      text={t(
        `components.portfolioChart.noHistory${historyStartsAtMigration(now, v3MigratedAt) ? 'Migrated' : ''}`,
      )}
      height={boxHeight}
      iconSize={iconSize}
    />
  );

  // The zeros only stand in for an empty series and are never shown, since `hasChart` is asked
  // before either is used.
  const first = series[0]?.timestamp ?? 0;
  const last = series.at(-1)?.timestamp ?? 0;
  // False or a text: it appears only where the history begins later than the chosen range would.
  const since =
    hasChart &&
    historyStartsAfterRange(first, timeframe, last) &&
    t(`components.portfolioChart.since${historyStartsAtMigration(first, v3MigratedAt) ? 'Migrated' : ''}`, {
      date: formatAxisDate(first, currentLanguage, pointDateStyle(first, last)),
    });
  // `isLoading` is true whenever `history` is missing, which is why `history.stale` can be read
  // after `!isLoading` without another check.
  return (
    <Card title={hasMenu ? undefined : t('components.portfolioChart.title')} flat={flat}>
      <div className={styles.change} data-menu={hasMenu || undefined}>
        <RangeChange scrubbed={scrubbed} figureUpTo={figureUpTo} />
        {since && (
          <CustomText numberOfLines={1} className={styles.since}>
            {since}
          </CustomText>
        )}
        {!isLoading && history.stale && <Stale history={history} />}
        {hasMenu && (
          <PortfolioRangeMenu selected={timeframe} onSelect={select} disabledTimeframes={disabled} />
        )}
      </div>
      {body}
      {!hasMenu && <ChartTimeframeRow selected={timeframe} onSelect={select} disabledTimeframes={disabled} />}
    </Card>
  );
}

/**
 * `title` is missing only for the compact card with a menu, which is never flat, so the heading of
 * the flat form always has its text.
 */
const Card = ({ title, flat, children }: { title?: string; flat: boolean; children: ReactNode }) =>
  flat ? (
    <section className={styles.flat}>
      <CustomText as="h2" numberOfLines={1} className={styles.title}>
        {title}
      </CustomText>
      {children}
    </section>
  ) : (
    <InfoContainer title={title} titleMarginBottom={2}>
      {children}
    </InfoContainer>
  );

interface RangeChangeProps {
  scrubbed: LiveValue<number | null>;
  figureUpTo: (end?: number) => ChangeFigure | null;
}

/**
 * The plot reports the index of the marked point and `figureUpTo` wants an exclusive end, hence
 * the 1: index 4 gives the change over the first five points. Null, when the mark has gone, brings
 * back the whole range.
 */
function RangeChange({ scrubbed, figureUpTo }: RangeChangeProps) {
  const place = useLiveValue(scrubbed);
  return (
    <div className={styles.pill}>
      <ChangeFigurePill figure={figureUpTo(place === null ? undefined : place + 1)} />
    </div>
  );
}

/**
 * An icon alone, whose label tells screen readers how old the data is and that refreshing it
 * failed.
 */
function Stale({ history }: { history: HeldHistory }) {
  const { t, currentLanguage } = useTranslation();
  const updated = t('components.priceHistory.updated', {
    time: timeSince(history.fetchedAt, currentLanguage),
  });
  return (
    <MaterialDesignIcons
      name="cloud-off-outline"
      size={16}
      color="var(--placeholder)"
      accessibilityLabel={`${updated} · ${t('components.priceHistory.refreshFailed')}`}
    />
  );
}

/** A sentence that tells screen readers what the line shows. */
function useSummary(
  series: readonly PricePoint[],
  timeframe: Timeframe,
  figure: ChangeFigure | null,
  formatValue: (value: number) => string,
): string {
  const { t } = useTranslation();
  const phraseOf = useMovePhrase();
  const shown = { timeframe: t(`components.priceHistory.timeframesA11y.${timeframe}`) };
  // Has to come before `levelsOf`: there is no figure without a chart either, and the series may
  // then be empty, without a first or last value.
  if (!figure) return t('components.portfolioChart.a11y.chartFallback', shown);
  const summary = {
    ...shown,
    ...levelsOf(
      series.map(({ value }) => value),
      formatValue,
    ),
  };
  // A figure without a percentage gets a sentence that is given the levels but no movement.
  return figure.pct === null
    ? t('components.portfolioChart.a11y.chartSummaryNoPct', summary)
    : t('components.portfolioChart.a11y.chartSummary', { ...summary, move: phraseOf(figure) ?? '' });
}
