import { isGradeTier } from '@app/lib/catalog/grading';
import { onLocalDays } from './dates';
import { DAY_MS, NO_HISTORY_MS } from './timeframes';

export interface PricePoint {
  /** Milliseconds since the epoch. */
  timestamp: number;
  value: number;
}

/** A row of a price history as the service sends it: its time, and prices in columns that may be null or absent. */
export type PriceHistoryPoint = Readonly<{ time: string } & Record<string, unknown>>;

const DATE_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:\d\d)?$/;

/** The service's times look like "2024-05-01 00:00:00+00". NaN for what can't be read. */
export function parseTime(text: string): number {
  const iso = text.replace(' ', 'T').replace(/(T.*[+-]\d\d)$/, '$1:00');
  const time = DATE_TIME.test(iso) ? Date.parse(iso) : NaN;
  return Number.isNaN(time) ? Date.parse(`${text.slice(0, 10)}T00:00:00Z`) : time;
}

export const oldestMsFromTime = (text: string | null | undefined): number =>
  text == null ? NO_HISTORY_MS : parseTime(text);

const DEFAULT_COLUMN = 'tcgp_market';
const GRADED_COLUMN = 'market_price';

function valueIn(row: PriceHistoryPoint, column: string): number | null {
  const value = row[column];
  return typeof value === 'number' ? value : null;
}

export const marketSeries = (rows: readonly PriceHistoryPoint[], column = DEFAULT_COLUMN): PricePoint[] =>
  rows.flatMap((row) => {
    const value = valueIn(row, column);
    return value === null ? [] : [{ timestamp: parseTime(row.time), value }];
  });

export const gradedSeries = (rows: readonly PriceHistoryPoint[]): PricePoint[] =>
  marketSeries(rows, GRADED_COLUMN);

export function oldestSeriesMs(
  rows: readonly PriceHistoryPoint[],
  graded: boolean,
  column = DEFAULT_COLUMN,
): number {
  const first = rows.find((row) => valueIn(row, graded ? GRADED_COLUMN : column) !== null);
  return oldestMsFromTime(first?.time);
}

export interface GradedHistoryRequest {
  company: string;
  grade: string;
}

/** The parameters with which the service is asked for the series of a graded price. */
export function gradedHistoryRequest(tier: unknown): GradedHistoryRequest | null {
  if (!isGradeTier(tier)) return null;
  const [, company, special] = /^([a-z]+)10([bp]?)$/.exec(tier) ?? [];
  return company ? { company, grade: `10${special!.toUpperCase()}` } : { company: 'any', grade: tier };
}

/** Ends the series at what the item costs right now, and makes a line of it even where there is only one point. */
export function anchorSeriesToNow(
  series: readonly PricePoint[],
  live: number | null | undefined,
  now = Date.now(),
): PricePoint[] {
  const anchored = [...series];
  if (live != null) {
    const last = anchored.at(-1);
    if (last && dayOf(last.timestamp) === dayOf(now))
      anchored[anchored.length - 1] = { ...last, value: live };
    else anchored.push({ timestamp: now, value: live });
  }
  const [only] = anchored;
  return only && anchored.length === 1 ? [{ ...only, timestamp: only.timestamp - DAY_MS }, only] : anchored;
}

/** The line that a chart draws. */
export const lineToNow = (
  series: readonly PricePoint[],
  live: number | null | undefined,
  now = Date.now(),
): PricePoint[] => onLocalDays(anchorSeriesToNow(series, live, now), now);

const dayOf = (time: number) => Math.floor(time / DAY_MS);

export function roundedPercentChange(
  from: number | null | undefined,
  to: number | null | undefined,
): number | null {
  return from == null || to == null || from === 0 ? null : Math.round(((to - from) / from) * 1000) / 10;
}

/** The printing whose chart is shown first. */
export const defaultChartVariant = (
  variants: readonly string[],
  prices: Readonly<Record<string, number | null | undefined>>,
): string | undefined => variants.find((variant) => prices[variant] != null) ?? variants[0];
