/**
 * How market indexes and the values of sets moved. Changes that the index files bring are fractions; everything that is
 * worked out here from a series, and everything that is shown, is in percent.
 */
import {
  INDEX_WINDOWS,
  type IndexChange,
  type IndexPoint,
  type IndexSeries,
  type IndexWindow,
  type SealedSetIndexEntry,
  type SetIndexEntry,
  type SetIndexPayload,
} from '@formats/marketFiles';
import { formatPct, shownSign } from '@formats/money';
import type { MoverDirection } from '@app/lib/catalog/market/moves';
import { formatCalendarDate } from '@app/utils/calendarDates';
import { DAY_MS, NO_HISTORY_MS, type PricePoint } from './chart';

export { formatPct, INDEX_WINDOWS, shownSign };
export type {
  IndexChange,
  IndexPoint,
  IndexSeries,
  IndexWindow,
  SealedSetIndexEntry,
  SetIndexEntry,
  SetIndexPayload,
};

type Maybe<Value> = Value | null | undefined;

export const dayToMs = (day: string): number => Date.parse(`${day}T00:00:00Z`);

/**
 * The end of all windows over an index file: its changes were worked out up to then, and figures of another day would
 * contradict them.
 */
export function windowsEnd(file: Maybe<Pick<SetIndexPayload, 'generatedAt'>>, now: number): number {
  const generated = Date.parse(file?.generatedAt ?? '');
  return Number.isNaN(generated) ? now : generated;
}

const windowStart = (days: number, now: number) => now - days * DAY_MS;
const percent = (from: number, to: number): number | null => (from > 0 ? (to / from - 1) * 100 : null);
/** Never -0, which would be written with its sign. */
const roundTo = (value: number, decimals: number) => Math.round(value * 10 ** decimals) / 10 ** decimals + 0;

/** Null unless the series spans the window's start. */
export function changePct(series: IndexSeries, days: number, now: number): number | null {
  const start = windowStart(days, now);
  const firstInside = series.findIndex(([day]) => dayToMs(day) > start);
  return firstInside < 1 ? null : percent(series[firstInside - 1]![1], series.at(-1)![1]);
}

export const rangeChangePct = (series: IndexSeries): number | null =>
  series.length < 2 ? null : percent(series[0]![1], series.at(-1)![1]);

/** The points to draw: those of the window, or the last two where it has fewer. */
export function sliceSince(series: IndexSeries, days: Maybe<number>, now: number): IndexSeries {
  if (days == null) return series;
  const start = windowStart(days, now);
  const inside = series.filter(([day]) => dayToMs(day) >= start);
  return inside.length < 2 && series.length >= 2 ? series.slice(-2) : inside;
}

/** The change from end to end of the line that `sliceSince` draws, where the history covers the window. */
export const windowChangePct = (series: IndexSeries, days: number, now: number): number | null =>
  changePct(series, days, now) === null ? null : rangeChangePct(sliceSince(series, days, now));

export const toChartPoints = (series: IndexSeries): PricePoint[] =>
  series.map(([day, value]) => ({ timestamp: dayToMs(day), value }));

export const oldestMs = (series: IndexSeries): number =>
  series.length ? dayToMs(series[0]![0]) : NO_HISTORY_MS;

export const formatIndexPct = (pct: Maybe<number>): string => formatPct(pct, 2);

export const formatDay = formatCalendarDate;

export const findSet = (payload: Maybe<Partial<SetIndexPayload>>, setId: number): SetIndexEntry | null =>
  payload?.sets?.find((set) => set.setId === setId) ?? null;

export const findSealedSet = (
  payload: Maybe<Partial<SetIndexPayload>>,
  setId: number,
): SealedSetIndexEntry | null => payload?.sealedSets?.find((set) => set.setId === setId) ?? null;

export const changeToPct = (fraction: Maybe<number>): number | null =>
  fraction == null ? null : roundTo(fraction * 100, 6);

/** By how many percentage points one ran ahead of the other. */
export const vsMarketPp = (own: Maybe<number>, market: Maybe<number>): number | null =>
  own == null || market == null ? null : roundTo(own - market, 1);

/** One index of a set's cards and sealed products, at 100 on the first day that both have. */
export function blendSeries(cards: IndexSeries, sealed: IndexSeries): IndexSeries {
  const sealedOn = new Map(sealed.map(([day, value]) => [day, value]));
  const common = cards.flatMap(([day, card]) => {
    const product = sealedOn.get(day) ?? 0;
    return card > 0 && product > 0 ? [{ day, card, product }] : [];
  });
  const [first] = common;
  if (!first || common.length < 2) return [];
  return common.map(({ day, card, product }) => [
    day,
    roundTo(100 * Math.sqrt((card / first.card) * (product / first.product)), 2),
  ]);
}

export function blendChange(cards: Maybe<number>, sealed: Maybe<number>): number | null {
  if (cards == null || sealed == null) return null;
  const growth = (1 + cards) * (1 + sealed);
  return growth > 0 ? roundTo(Math.sqrt(growth) - 1, 6) : null;
}

export type MarketProduct = 'cards' | 'sealed' | 'both';

export interface SetTrend {
  product: MarketProduct;
  /** Fractions. */
  change: IndexChange;
  series: IndexSeries;
}

const PRODUCTS: readonly MarketProduct[] = ['cards', 'sealed', 'both'];

export function setTrend(
  payload: Maybe<Partial<SetIndexPayload>>,
  setId: number,
  product: MarketProduct,
): SetTrend | null {
  const cards = findSet(payload, setId);
  const sealed = findSealedSet(payload, setId);
  if (product !== 'both') {
    const entry = product === 'cards' ? cards : sealed;
    return entry && { product, change: entry.change, series: entry.series };
  }
  const series = cards && sealed ? blendSeries(cards.series, sealed.series) : [];
  if (series.length < 2) return null;
  const blended = INDEX_WINDOWS.map((window) => [
    window,
    blendChange(cards!.change[window], sealed!.change[window]),
  ]);
  return { product, change: Object.fromEntries(blended) as IndexChange, series };
}

export const availableProducts = (payload: Maybe<Partial<SetIndexPayload>>, setId: number): MarketProduct[] =>
  PRODUCTS.filter((product) => setTrend(payload, setId, product) !== null);

export const resolveProduct = (
  wanted: MarketProduct,
  available: readonly MarketProduct[],
): MarketProduct | null => (available.includes(wanted) ? wanted : (available[0] ?? null));

/** Small or half-priced sets would lead every ranking by a few odd prices. */
const SET_MOVERS_MIN_VALUE = 25;
const SET_MOVERS_MIN_PRICED = 0.8;
export const SEALED_MOVERS_MIN_PRODUCTS = 3;

function rankMovers<Entry extends SetIndexEntry | SealedSetIndexEntry>(
  entries: readonly Entry[],
  window: IndexWindow,
  direction: MoverDirection,
  limit: number,
): Entry[] {
  const sign = direction === 'gainers' ? 1 : -1;
  const gain = (entry: Entry) => sign * (entry.change[window] ?? 0);
  return entries
    .filter((entry) => gain(entry) > 0)
    .sort((a, b) => gain(b) - gain(a))
    .slice(0, limit);
}

export const rankSetMovers = (
  entries: readonly SetIndexEntry[],
  window: IndexWindow,
  direction: MoverDirection,
  limit = Infinity,
): SetIndexEntry[] =>
  rankMovers(
    entries.filter(
      ({ value, cardCount, pricedCount }) =>
        value >= SET_MOVERS_MIN_VALUE && cardCount > 0 && pricedCount / cardCount >= SET_MOVERS_MIN_PRICED,
    ),
    window,
    direction,
    limit,
  );

export const rankSealedSetMovers = (
  entries: readonly SealedSetIndexEntry[],
  window: IndexWindow,
  direction: MoverDirection,
  limit = Infinity,
): SealedSetIndexEntry[] =>
  rankMovers(
    entries.filter(({ pricedCount }) => pricedCount >= SEALED_MOVERS_MIN_PRODUCTS),
    window,
    direction,
    limit,
  );

/** The sets that moved most, of those that the catalogue has; of all until that is read. */
export function rankKnownSets(
  payload: SetIndexPayload | null,
  product: MarketProduct,
  window: IndexWindow,
  direction: MoverDirection,
  known: ReadonlyMap<number, unknown>,
): (SetIndexEntry | SealedSetIndexEntry)[] {
  if (!payload) return [];
  const ranked =
    product === 'sealed'
      ? rankSealedSetMovers(payload.sealedSets, window, direction)
      : rankSetMovers(payload.sets, window, direction);
  return ranked.filter(({ setId }) => known.size === 0 || known.has(setId));
}
