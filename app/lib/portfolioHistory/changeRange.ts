/**
 * The period over which the change of the collection's value is shown: since yesterday, or over the window of a chart.
 */
import { isTimeframe, TIMEFRAMES, type PricePoint, type Timeframe } from '@app/lib/market/chart';
import type { PortfolioHistory } from './index';
import { dayToMs, withLivePoint } from './series';

type ChangeRange = '1d' | Timeframe;

export const CHANGE_RANGES: readonly ChangeRange[] = ['1d', ...TIMEFRAMES];
export const CHANGE_DEFAULT_RANGE: ChangeRange = '1d';
export const CHANGE_RANGE_KEY = 'collectionValue.changeRange';

export const isChangeRange = (value: unknown): value is ChangeRange => value === '1d' || isTimeframe(value);

/** The chart's window that holds what is needed. */
export const historyRangeOf = (range: ChangeRange): Timeframe => (range === '1d' ? '7d' : range);

/** How long the newest daily value still counts as yesterday's, from when the next one was to be expected. */
export const SNAPSHOT_FRESH_MS = 108_000_000;
/** By this hour the backend has stored the value of the day before. */
const WRITTEN_BY_UTC_HOUR = 7;

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Cards get one new price a day, and by then all have theirs. */
const PRICED_BY_UTC_HOUR = 7;

/** The day whose prices held at a moment. */
const pricedDay = (time: number) => Math.floor((time - PRICED_BY_UTC_HOUR * HOUR) / DAY);

/**
 * Whether the history knows newer prices than the device, which looked for them at `checkedAt`. Until they are in, the
 * difference between the two is no gain and no loss.
 */
export function isAheadOfPrices(
  { points, fetchedAt }: Pick<PortfolioHistory, 'points' | 'fetchedAt'>,
  checkedAt: number | null,
): boolean {
  if (checkedAt === null || points.length === 0) return false;
  const newest = Math.max(...points.map(({ day }) => Date.parse(day)));
  const valuedAt = Math.min(newest + DAY - 1, Date.parse(fetchedAt));
  return pricedDay(checkedAt) < pricedDay(valuedAt);
}

/** The newest value of a day that is over; on a collection's first day there is only its own. */
function lastDaily(series: readonly PricePoint[], now: number): PricePoint | undefined {
  const today = dayToMs(new Date(now).toISOString().slice(0, 10));
  return series.findLast(({ timestamp }) => timestamp < today) ?? series.at(-1);
}

/** The points between which the value has changed; too few of them tell nothing. */
export function changeSlice(
  series: readonly PricePoint[],
  range: ChangeRange,
  liveUsd: number,
  now: number,
): PricePoint[] {
  if (range !== '1d') return withLivePoint(series, liveUsd, now);
  const newest = lastDaily(series, now);
  if (!newest || !Number.isFinite(liveUsd)) return [];
  const day = new Date(newest.timestamp);
  const written = Date.UTC(day.getFullYear(), day.getMonth(), day.getDate() + 1, WRITTEN_BY_UTC_HOUR);
  if (now > written + SNAPSHOT_FRESH_MS) return [];
  return [newest, { timestamp: Math.max(now, newest.timestamp + 1), value: liveUsd }];
}
