/**
 * The period over which the change of the collection's value is shown: since yesterday, or over the window of a chart.
 */
import { isTimeframe, TIMEFRAMES, type PricePoint, type Timeframe } from '@app/lib/market/chart';
import { DAY_TURNS_AT } from './days';
import { withLivePoint } from './series';

type ChangeRange = '1d' | Timeframe;

export const CHANGE_RANGES: readonly ChangeRange[] = ['1d', ...TIMEFRAMES];
export const CHANGE_DEFAULT_RANGE: ChangeRange = '1d';
export const CHANGE_RANGE_KEY = 'collectionValue.changeRange';

export const isChangeRange = (value: unknown): value is ChangeRange => value === '1d' || isTimeframe(value);

/** The chart's window that holds what is needed. */
export const historyRangeOf = (range: ChangeRange): Timeframe => (range === '1d' ? '7d' : range);

/** How long the newest daily value still counts as yesterday's, from when the next one was to be expected. */
export const SNAPSHOT_FRESH_MS = 108_000_000;

/** The points between which the value has changed; too few of them tell nothing. */
export function changeSlice(
  series: readonly PricePoint[],
  range: ChangeRange,
  liveUsd: number,
  now: number,
): PricePoint[] {
  if (range !== '1d') return withLivePoint(series, liveUsd, now);
  const newest = series.at(-1);
  if (!newest || !Number.isFinite(liveUsd)) return [];
  const day = new Date(newest.timestamp);
  const written = Date.UTC(day.getFullYear(), day.getMonth(), day.getDate() + 1) + DAY_TURNS_AT;
  if (now > written + SNAPSHOT_FRESH_MS) return [];
  return [newest, { timestamp: Math.max(now, newest.timestamp + 1), value: liveUsd }];
}
