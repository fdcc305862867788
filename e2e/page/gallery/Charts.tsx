/*
 * Builds price histories from formulas and draws them with the app's chart pieces: a plot and a
 * row of timeframes for each history, then a chart message, then a row of sparklines. The
 * histories are made once, when the module loads. The chosen timeframe is the only state kept
 * here, and all the rows of timeframes share it.
 */
import { useState } from 'react';
import { ChangePill } from '@app/components/market/ChangePill';
import {
  ChartMessage,
  chartBoxHeight,
  ChartTimeframeRow,
  IndexSparkline,
  PriceChartPlot,
  useChartFormat,
} from '@app/components/market/Chart';
import { InfoContainer } from '@app/components/ui/placeholders';
import { DAY_MS, type PricePoint, type Timeframe } from '@app/lib/market/chart';
import styles from './Gallery.module.css';
import { texts } from './texts';

/**
 * The string names no zone, so it is read as local time. A fixed moment keeps the timestamps from
 * moving with the clock.
 */
const TODAY = Date.parse('2026-01-20T12:00');

/**
 * Points run from oldest to newest, and the last falls on TODAY when the step divides the days:
 * 120 days in steps of 40 give four points, for days 0, 40, 80 and 120.
 */
const history = (days: number, value: (day: number) => number, every = 1): PricePoint[] =>
  Array.from({ length: Math.floor(days / every) + 1 }, (_, index) => ({
    timestamp: TODAY - (days - index * every) * DAY_MS,
    value: value(index * every),
  }));

/**
 * Steep leaps from 4 on day 69 to 145 on day 70, and Flat has no spread between its lowest and
 * highest value.
 */
const HISTORIES: Record<string, PricePoint[]> = {
  'A month': history(30, (day) => 40 + 3 * Math.sin(day / 4) + ((day * 7) % 5) / 4),
  Steep: history(90, (day) => (day < 70 ? 4 + (day % 3) / 5 : 180 - day / 2)),
  Long: history(1000, (day) => 100 + day / 9 + 25 * Math.sin(day / 60) + 9 * Math.sin(day * 2.1)),
  Sparse: history(120, (day) => 12 + ((day * 13) % 7), 40),
  Flat: history(7, () => 0.25),
};

/**
 * A plot gets its whole history whatever the timeframe, so a choice moves only the selection in
 * the rows. The pill's number comes from the count of points, which gives both signs: 31 points
 * make -9, 91 make 51.
 */
export function Charts() {
  const [timeframe, setTimeframe] = useState<Timeframe>('30d');
  const format = useChartFormat();
  return (
    <>
      {Object.entries(HISTORIES).map(([name, data]) => (
        <InfoContainer key={name} title={name} titleRight={<ChangePill pct={data.length - 40} />}>
          <PriceChartPlot {...format} data={data} lineColor="var(--primary)" a11yLabel={name} />
          <ChartTimeframeRow
            selected={timeframe}
            onSelect={setTimeframe}
            oldestDataMs={data[0]!.timestamp}
            now={TODAY}
          />
        </InfoContainer>
      ))}
      <ChartMessage icon="cloud-off-outline" text={texts.body} height={chartBoxHeight()} onRetry={() => {}} />
      <div className={styles.row}>
        {Object.entries(HISTORIES).map(([name, data]) => (
          <IndexSparkline
            key={name}
            values={data.slice(-60).map(({ value }) => value)}
            color="var(--on-gain-surface)"
          />
        ))}
      </div>
    </>
  );
}
