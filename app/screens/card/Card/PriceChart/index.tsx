/** How a card's price went: that of one of its printings, as usual copies or in one grade. */
import { memo, useMemo, useState } from 'react';
import { GRADED_SOURCE_NAME, tierLabel } from '@app/components/cards/gradeLabels';
import { useMovePhrase } from '@app/components/market/ChangeFigurePill';
import { SignedPill } from '@app/components/market/ChangePill';
import {
  ChartMessage,
  chartBoxHeight,
  ChartTimeframeRow,
  levelsOf,
  PriceChartPlot,
  TIMEFRAME_CHIP_HIT_SLOP,
  useChartFormat,
} from '@app/components/market/Chart';
import {
  CHEVRON_CLEARANCE,
  CollapseChevron,
  Collapsible,
  useCollapsedPref,
} from '@app/components/ui/Collapsible';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { InfoContainer, SKELETON_RADIUS, SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { priceColumn } from '@app/lib/catalog/categories';
import { GRADE_TIERS, type GradeTier } from '@app/lib/catalog/grading';
import { useVariantTypesVersion } from '@app/lib/catalog/hooks';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantLabel, type VariantCode } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import {
  DEFAULT_TIMEFRAME,
  defaultChartVariant,
  gradedHistoryRequest,
  gradedSeries,
  lineToNow,
  marketSeries,
  oldestSeriesMs,
  roundedPercentChange,
  type PricePoint,
  type Timeframe,
} from '@app/lib/market/chart';
import { formatPct } from '@app/lib/market/indexes';
import { percentFigure } from '@app/lib/portfolioHistory/changeFigures';
import { roundMarket } from '@app/lib/userData/valuation';
import { liveValue, useLiveValue, type LiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import { PrintingChips } from '../PrintingChips';
import { ChartSeriesMenu } from './ChartSeriesMenu';
import { oldestOfGraded, useHistory, type Series } from './useHistory';
import styles from './PriceChart.module.css';

/**
 * Neither key names a card, so the timeframe and the folded state are shared by the charts of all
 * cards.
 */
export const TIMEFRAME_STORAGE_KEY = 'priceChart.timeframe';
export const COLLAPSED_STORAGE_KEY = 'priceChart.collapsed';

/** The timeframes that are remembered for other cards. A longer one holds for this card alone. */
const KEPT_TIMEFRAMES: readonly unknown[] = ['7d', '30d', '3m', '6m'];
/**
 * Created once with the module and so shared by every mounted chart. The check keeps a stored
 * string from being taken for a timeframe unless it is on the list above.
 */
const keptTimeframe = storedChoice<Timeframe>(
  TIMEFRAME_STORAGE_KEY,
  (value): value is Timeframe => KEPT_TIMEFRAMES.includes(value),
  DEFAULT_TIMEFRAME,
);

const PC_SOURCE = { market: 'pc' } as const;

/**
 * Describes to useHistory which history to load. A grade has its own request; without one, the
 * category's price column decides between the pc source and none given. The way to find the oldest
 * point goes with that choice, so the two must be changed together.
 */
function seriesFor(item: CatalogItem, variant: VariantCode | undefined, tier: GradeTier | null): Series {
  const column = priceColumn(item.categoryId);
  // join writes null and undefined as nothing but keeps the dashes, so an item abc without variant
  // and grade has the key abc--. The places stay apart, and a variant can't be taken for a grade.
  return {
    key: [item.id, variant, tier].join('-'),
    itemId: item.id,
    variant,
    source: tier ? gradedHistoryRequest(tier)! : column === 'pc_market' ? PC_SOURCE : undefined,
    oldestOf: tier ? oldestOfGraded : (points) => oldestSeriesMs(points, false, column),
  };
}

/**
 * The choices of printing, grade and timeframe make up a series, useHistory loads its points, and
 * these are turned into a line that ends in the live price. From there the line goes to the plot,
 * to the badge and to the spoken summary. Until there is a result a skeleton is drawn, then either
 * a failure with a retry, the plot, or a note that the data is too thin.
 */
export const PriceChart = memo(function PriceChart({ item }: { item: CatalogItem }) {
  const { t } = useTranslation();
  const format = useChartFormat();
  useVariantTypesVersion();
  const [collapsed, toggle] = useCollapsedPref(COLLAPSED_STORAGE_KEY);

  // The remembered timeframe is read once, on mount. A choice made on another card later doesn't
  // change a chart that is already open.
  const [chosen, setChosen] = useState(() => keptTimeframe.value);
  const [variant, setVariant] = useState(() => defaultChartVariant(item.variants, item.prices));
  const [chosenTier, setTier] = useState<GradeTier | null>(null);
  const graded = variant === undefined ? undefined : item.gradedPrices[variant];
  // The chosen grade counts only while the shown printing has a price for it; otherwise the chart
  // falls back to ungraded copies. The test is for null and undefined, so a price of 0 would still
  // count.
  const tier = chosenTier && graded?.[chosenTier] != null ? chosenTier : null;
  // Follows the order of GRADE_TIERS and leaves out grades without a price, so the menu offers
  // only what can be shown.
  const tiers = GRADE_TIERS.flatMap((each) => {
    const price = graded?.[each];
    return price == null
      ? []
      : [{ tier: each, label: tierLabel(t, each), price: format.formatValue(roundMarket(price)) }];
  });

  // Memoized so that useHistory gets the same object until the item, printing or grade changes; a
  // scrub or a fold isn't a new series.
  const series = useMemo(() => seriesFor(item, variant, tier), [item, variant, tier]);
  // What is shown goes by the timeframe returned here and not by chosen, so the chips and the
  // summary match what the hook reports.
  const { timeframe, oldest, current, retry } = useHistory(series, chosen);
  // Today's price for the very thing the history is about: the grade's price, the printing's
  // price, or the headline for a card without variants. It has to follow the same choice as the
  // series, or the line would end in the price of something else.
  const live = tier ? graded?.[tier] : variant === undefined ? item.headline : item.prices[variant];
  const points = current?.points;
  // The empty array is made inside the memo. Made outside, it would be new on each render and
  // defeat the memo while nothing has loaded.
  const fetched = useMemo(
    () => (tier ? gradedSeries(points ?? []) : marketSeries(points ?? [], priceColumn(item.categoryId))),
    [points, tier, item.categoryId],
  );
  const line = useMemo(() => lineToNow(fetched, live), [fetched, live]);
  // The live price alone doesn't make a chart: at least one point must come from the history and
  // the line needs two. One fetched point plus the live price is enough. Without a line the legend
  // is hidden but keeps its room, so the timeframe row beneath doesn't jump.
  const hasLine = fetched.length > 0 && line.length > 1;
  // A live value, so that scrubbing renders only the badge and not the chart.
  const [scrubbed] = useState(() => liveValue<number | null>(null));

  // Must agree with the source chosen in seriesFor, since it decides the name credited under the
  // chart and in the summary.
  const usesPriceCharting = tier !== null || priceColumn(item.categoryId) === 'pc_market';
  const sourceName = usesPriceCharting ? GRADED_SOURCE_NAME : 'TCGplayer';
  const summary = useSummary(line, fetched.length, timeframe, sourceName);
  const title = t('components.priceHistory.title');

  const chooseVariant = (next: VariantCode) => {
    setVariant(next);
    // A grade without a price for this printing is dropped, even if the user returns to the former printing.
    if (chosenTier && item.gradedPrices[next]?.[chosenTier] == null) setTier(null);
  };
  // Sets the chart at once and passes the choice to the remembered one, from which the next card's
  // chart starts.
  const choose = (next: Timeframe) => {
    setChosen(next);
    keptTimeframe.set(next);
  };
  return (
    <InfoContainer
      title={title}
      titleRight={
        <div className={styles.badge} style={{ marginInlineEnd: CHEVRON_CLEARANCE }}>
          {current && !current.failed && <ChangeBadge line={line} scrubbed={scrubbed} />}
        </div>
      }
    >
      <Collapsible expanded={!collapsed} bottomSlop={TIMEFRAME_CHIP_HIT_SLOP.bottom}>
        {item.variants.length > 0 && (
          <div className={styles.selectors}>
            <PrintingChips
              choices={item.variants.map((code) => ({ code, label: getVariantLabel(code) }))}
              selected={variant}
              onSelect={chooseVariant}
            />
            <ChartSeriesMenu tiers={tiers} selected={tier} onSelect={setTier} />
          </div>
        )}
        {!current ? (
          <SkeletonGroup>
            <SkeletonBar width="100%" height={chartBoxHeight()} radius={SKELETON_RADIUS.block} />
          </SkeletonGroup>
        ) : current.failed ? (
          <ChartMessage
            icon="cloud-off-outline"
            text={t('components.priceHistory.loadFailed')}
            retryLabel={t('components.priceHistory.retryLoadingA11y')}
            onRetry={retry}
            height={chartBoxHeight()}
          />
        ) : hasLine ? (
          <PriceChartPlot
            {...format}
            data={line}
            lineColor="var(--primary)"
            onScrubChange={scrubbed.set}
            a11yLabel={summary}
          />
        ) : (
          <ChartMessage
            icon="trending-up"
            text={t('components.priceHistory.notEnoughData')}
            height={chartBoxHeight()}
          />
        )}
        <div className={styles.legend} style={{ visibility: current && hasLine ? undefined : 'hidden' }}>
          <CustomText className={styles.source}>{sourceName}</CustomText>
          <CustomText className={styles.hint}>{t('components.priceHistory.dragToInspect')}</CustomText>
        </div>
        <ChartTimeframeRow selected={timeframe} onSelect={choose} oldestDataMs={oldest} />
      </Collapsible>
      <CollapseChevron expanded={!collapsed} onPress={toggle} label={title} />
    </InfoContainer>
  );
});

interface BadgeProps {
  line: readonly PricePoint[];
  scrubbed: LiveValue<number | null>;
}

/** The change up to now, or to the day under the finger. */
function ChangeBadge({ line, scrubbed }: BadgeProps) {
  const phraseOf = useMovePhrase();
  // The scrubbed value is an index into the line, null when no finger is down. Only null falls
  // back to the last point, so index 0, the first day, is kept.
  const end = line[useLiveValue(scrubbed) ?? line.length - 1];
  // Measured from the line's first point in either case: with 10, 15, 12 the badge tells the
  // change from 10 to 12, and from 10 to 15 while the finger is on the middle one. An empty line
  // gives undefined on both sides.
  const pct = roundedPercentChange(line[0]?.value, end?.value);
  if (pct === null) return null;
  const figure = percentFigure(pct);
  // The sign picks the arrow, and a change of zero has none.
  const { sign } = figure;
  return (
    <SignedPill sign={sign} role="img" aria-label={phraseOf(figure) ?? undefined}>
      {sign !== 0 && (
        <MaterialDesignIcons
          name={sign > 0 ? 'arrow-up' : 'arrow-down'}
          size={12}
          className={styles.direction}
        />
      )}
      {formatPct(pct, 1)}
    </SignedPill>
  );
}

/** A sentence that tells screen readers what the line shows. */
function useSummary(
  line: readonly PricePoint[],
  fetchedCount: number,
  window: Timeframe,
  source: string,
): string {
  const { t } = useTranslation();
  const phraseOf = useMovePhrase();
  const { formatValue } = useChartFormat();
  const timeframe = t(`components.priceHistory.timeframesA11y.${window}`);
  // Stricter than the chart itself, as it asks for two fetched points. With one fetched point and
  // the live price the line is drawn, but its description is the general sentence.
  if (line.length < 2 || fetchedCount < 2)
    return t('components.priceHistory.a11y.chartFallback', { timeframe });
  const values = line.map(({ value }) => value);
  // Takes the whole line, first value to last, and doesn't follow the finger. A change that can't
  // be computed is told as 0.
  const pct = roundedPercentChange(values[0], values.at(-1)) ?? 0;
  return t('components.priceHistory.a11y.chartSummary', {
    source,
    timeframe,
    move: phraseOf(percentFigure(pct)) ?? '',
    ...levelsOf(values, formatValue),
  });
}
