/** An index as a line that a finger can read, with its level and its change above it. */
import { useCallback, useMemo, useState, type ReactNode } from 'react';
import { useMovePhrase } from '@app/components/market/ChangeFigurePill';
import { ChangePill } from '@app/components/market/ChangePill';
import {
  ChartMessage,
  chartBoxHeight,
  ChartTimeframeRow,
  levelsOf,
  PriceChartPlot,
  useChartFormat,
} from '@app/components/market/Chart';
import {
  SKELETON_RADIUS,
  SkeletonBar,
  SkeletonGroup,
  SkeletonLine,
  SkeletonPill,
} from '@app/components/ui/placeholders';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { onLocalDays, TIMEFRAME_DAYS, type Timeframe } from '@app/lib/market/chart';
import { resolveIndexTimeframe, useIndexTimeframe } from '@app/lib/market/hooks';
import {
  oldestMs,
  rangeChangePct,
  sliceSince,
  toChartPoints,
  type IndexSeries,
} from '@app/lib/market/indexes';
import { percentFigure } from '@app/lib/portfolioHistory/changeFigures';
import { liveValue, useLiveValue, type LiveValue } from '@app/utils/liveValue';
import styles from './IndexChart.module.css';

/**
 * Without both `chosenTimeframe` and `onSelectTimeframe` the chart follows the shared window.
 */
interface Props {
  points: IndexSeries;
  /** The end of all windows. */
  now: number;
  formatValue: (value: number) => string;
  /** Puts the movement, such as "up 2.5 percent", into a sentence. */
  summarize: (move: string) => string;
  /**
   * Called only where there is a line to draw, and with the timeframe that has been resolved
   * against the oldest data.
   */
  renderBelowHeader?: (timeframe: Timeframe) => ReactNode;
  /** Without these two the window is the one of all market indexes. */
  chosenTimeframe?: Timeframe;
  onSelectTimeframe?: (timeframe: Timeframe) => void;
}

/**
 * Resolves the window first, cuts the points to it and derives everything else from that cut: the
 * line, its colour, the spoken sentence and the header. Scrubbing travels back from the plot as an
 * index through `scrubbed`, which the header alone listens to.
 */
export function IndexChart({
  points,
  now,
  formatValue,
  summarize,
  renderBelowHeader,
  chosenTimeframe,
  onSelectTimeframe,
}: Props) {
  const { t } = useTranslation();
  const phraseOf = useMovePhrase();
  const { formatDate } = useChartFormat();
  const oldest = oldestMs(points);
  // Called for a controlled chart too, since hooks have to run in the same order on every render.
  const shared = useIndexTimeframe(oldest, now);
  // With only one of the two props the shared window is used, and a lone `onSelectTimeframe` is
  // never called.
  const isControlled = chosenTimeframe !== undefined && onSelectTimeframe !== undefined;
  const timeframe = isControlled ? resolveIndexTimeframe(chosenTimeframe, oldest, now) : shared.timeframe;

  const slice = useMemo(() => sliceSince(points, TIMEFRAME_DAYS[timeframe], now), [points, timeframe, now]);
  // The index that scrubbing reports counts along this line, while the header looks it up in
  // `slice`, so both need the same order and length.
  const line = useMemo(() => onLocalDays(toChartPoints(slice)), [slice]);
  // A live value, so that scrubbing renders only the header and not the chart.
  const [scrubbed] = useState(() => liveValue<number | null>(null));
  const setScrubbed = useCallback((index: number | null) => scrubbed.set(index), [scrubbed]);

  const change = rangeChangePct(slice);
  // Rounded to one decimal for the spoken phrase: 2.46 goes through 24.6 and 25 to 2.5. A change
  // that is null counts as 0.
  const figure = percentFigure(Math.round((change ?? 0) * 10) / 10);
  // A function, so that it runs only where a line is drawn: `levelsOf` takes a first and a last
  // value for granted, which an empty slice hasn't got.
  const spoken = () => {
    const levels = levelsOf(
      slice.map(([, value]) => value),
      formatValue,
    );
    return `${summarize(phraseOf(figure) ?? '')}. ${t('components.priceHistory.a11y.levels', { ...levels })}`;
  };
  // The row of timeframes stands outside the condition, so that another window can still be chosen
  // when this one has fewer than two points.
  return (
    <div>
      {line.length < 2 ? (
        <ChartMessage
          icon="trending-up"
          text={t('components.priceHistory.notEnoughData')}
          height={chartBoxHeight()}
        />
      ) : (
        <>
          <ChartHeader slice={slice} scrubbed={scrubbed} formatValue={formatValue} />
          {renderBelowHeader?.(timeframe)}
          <PriceChartPlot
            data={line}
            lineColor={(change ?? 0) < 0 ? 'var(--on-loss-surface)' : 'var(--on-gain-surface)'}
            formatValue={formatValue}
            formatDate={formatDate}
            onScrubChange={setScrubbed}
            a11yLabel={spoken()}
          />
        </>
      )}
      <ChartTimeframeRow
        selected={timeframe}
        oldestDataMs={oldest}
        now={now}
        onSelect={isControlled ? onSelectTimeframe : shared.select}
      />
    </div>
  );
}

interface HeaderProps extends Pick<Props, 'formatValue'> {
  slice: IndexSeries;
  scrubbed: LiveValue<number | null>;
}

function ChartHeader({ slice, scrubbed, formatValue }: HeaderProps) {
  // Null becomes `Infinity` and so gives way to the last index. The cap also catches an index left
  // over from a longer window: 40 on a slice of 10 gives 9. The change then covers everything up
  // to and including that point, hence `end + 1`.
  const end = Math.min(useLiveValue(scrubbed) ?? Infinity, slice.length - 1);
  return (
    <div className={styles.header}>
      <CustomText tabular variant="headline" numberOfLines={1}>
        {formatValue(slice[end]![1])}
      </CustomText>
      <ChangePill pct={rangeChangePct(slice.slice(0, end + 1))} decimals={2} />
    </div>
  );
}

interface SkeletonProps {
  above?: ReactNode;
  belowHeader?: ReactNode;
}

/**
 * Reserves `chartBoxHeight()`, here 160 + 24 + 14 + 4 = 202 pixels, as the message for too little
 * data does.
 */
export const IndexChartSkeleton = ({ above, belowHeader }: SkeletonProps) => (
  <SkeletonGroup>
    {above}
    <div className={styles.header}>
      <SkeletonLine variant="headline" width={128} />
      <SkeletonPill sample="+0.00%" />
    </div>
    {belowHeader}
    <SkeletonBar width="100%" height={chartBoxHeight()} radius={SKELETON_RADIUS.block} />
    <SkeletonBar width="100%" height={30} radius={SKELETON_RADIUS.block} style={{ marginBlockStart: 20 }} />
  </SkeletonGroup>
);
