/** Statistics of a set from the index file: its change and range over each window, and its place among the others. */
import { TIMEFRAME_DAYS, type Timeframe } from '@app/lib/market/chart';
import {
  INDEX_WINDOWS,
  sliceSince,
  windowChangePct,
  type IndexPoint,
  type IndexSeries,
  type IndexWindow,
} from '@app/lib/market/indexes';

interface WindowReturn {
  timeframe: Timeframe;
  /** In percent; null where the index doesn't go back that far. */
  pct: number | null;
}

export const windowReturns = (
  series: IndexSeries,
  timeframes: readonly Timeframe[],
  now: number,
): WindowReturn[] =>
  timeframes.map((timeframe) => {
    const days = TIMEFRAME_DAYS[timeframe];
    return { timeframe, pct: days === undefined ? null : windowChangePct(series, days, now) };
  });

interface DayValue {
  day: string;
  value: number;
}

const dayValue = ([day, value]: IndexPoint): DayValue => ({ day, value });

/** The highest or lowest value. Of equal ones the latest counts. */
const extreme = (series: IndexSeries, sign: 1 | -1) =>
  dayValue(series.reduce((best, point) => (sign * point[1] >= sign * best[1] ? point : best)));

export function windowRange(
  series: IndexSeries,
  days: number | undefined,
  now: number,
): { high: DayValue; low: DayValue } | null {
  const points = sliceSince(series, days, now);
  return points.length < 2 ? null : { high: extreme(points, 1), low: extreme(points, -1) };
}

/** How far the last value is below the highest there ever was. */
export function fromPeak(series: IndexSeries): { pct: number; peak: DayValue } | null {
  if (series.length < 2) return null;
  const peak = extreme(series, 1);
  return peak.value > 0 ? { pct: (series.at(-1)![1] / peak.value - 1) * 100, peak } : null;
}

/** Null for the whole history: its length differs between sets, so that their changes can't be compared. */
export const changeKeyFor = (timeframe: Timeframe): IndexWindow | null =>
  INDEX_WINDOWS.find((window) => window === timeframe) ?? null;

export interface SetRank {
  /** From 1; equal values share one. */
  rank: number;
  total: number;
}

export function rankBy<Entry extends { setId: number }>(
  entries: readonly Entry[],
  setId: number,
  valueOf: (entry: Entry) => number | null,
): SetRank | null {
  const known = entries
    .map((entry) => ({ setId: entry.setId, value: valueOf(entry) }))
    .filter((entry): entry is { setId: number; value: number } => Number.isFinite(entry.value));
  const own = known.find((entry) => entry.setId === setId);
  return own
    ? { rank: 1 + known.filter(({ value }) => value > own.value).length, total: known.length }
    : null;
}
