/** The collection's days as a line: what it was worth on each, up to this moment. */
import { REGION_CATEGORY, type CategoryId, type Region } from '@app/lib/catalog/regions';
import type { PricePoint } from '@app/lib/market/chart';
import { localDateOfIso } from '@app/utils/calendarDates';
import type { PortfolioHistoryPoint } from './types';

export type PortfolioProduct = 'cards' | 'sealed' | 'all';

export interface PortfolioFilter {
  /** Null for all regions. */
  categoryId: CategoryId | null;
  product: PortfolioProduct;
}

/** Midnight of the day on this device. */
export const dayToMs = (day: string): number => localDateOfIso(day)?.getTime() ?? NaN;

/** Midnight of the day before: days of 23 and 25 hours count as one. */
function dayBefore(time: number): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - 1).getTime();
}

const valueOf = ({ cardsUsd, sealedUsd }: PortfolioHistoryPoint, product: PortfolioProduct): number =>
  product === 'cards' ? cardsUsd : product === 'sealed' ? sealedUsd : cardsUsd + sealedUsd;

/** Keeps the line level until the day before a value rose from nothing, instead of letting it climb all the way. */
function levelUntil(next: PricePoint, last: PricePoint | undefined): PricePoint[] {
  const before = dayBefore(next.timestamp);
  const isLevel = last?.value === 0 && next.value > 0 && before > last.timestamp;
  return isLevel ? [{ timestamp: before, value: 0 }] : [];
}

export function seriesOf(
  points: readonly PortfolioHistoryPoint[],
  { categoryId, product }: PortfolioFilter,
): PricePoint[] {
  const sums = new Map<string, number>();
  let first: string | undefined;
  for (const point of points) {
    const counts = categoryId === null || point.categoryId === categoryId;
    sums.set(point.day, (sums.get(point.day) ?? 0) + (counts ? valueOf(point, product) : 0));
    if (counts && (first === undefined || point.day < first)) first = point.day;
  }
  const series: PricePoint[] = [];
  for (const day of [...sums.keys()].sort()) {
    if (first === undefined || day < first) continue;
    const point = { timestamp: dayToMs(day), value: sums.get(day)! };
    series.push(...levelUntil(point, series.at(-1)), point);
  }
  return series;
}

export function withLivePoint(
  series: readonly PricePoint[],
  liveUsd: number | null,
  now: number,
): PricePoint[] {
  const last = series.at(-1);
  if (!last || liveUsd === null || !Number.isFinite(liveUsd)) return [...series];
  const live = { timestamp: now, value: liveUsd };
  const all = [...series, ...levelUntil(live, last)];
  return [...all, { ...live, timestamp: Math.max(now, all.at(-1)!.timestamp + 1) }];
}

/** The list's id as the backend knows it; null for a list that only this device has so far. */
export function serverListId(id: number | string | null | undefined): number | null {
  if (id == null || id === '') return null;
  const number = Number(id);
  return Number.isSafeInteger(number) && number > 0 && String(number) === String(id) ? number : null;
}

export const categoryOfRegion = (region: Region | null): CategoryId | null =>
  region && REGION_CATEGORY[region];
