/**
 * The price range of a card filter, and the round amounts that a slider offers for it: eight steps from each power of
 * ten to the next, and only those that the prices of a list reach.
 */
import type { CardFilter } from '.';

/** The range's place in a filter: the keys "min:…" and "max:…" with amounts in US dollars. */
export const VALUE_GROUP = 'value';

/** At least one end is there. */
export interface ValueRange {
  min?: number;
  max?: number;
}

const STEPS = [1, 1.5, 2, 2.5, 3, 4, 5, 7.5];
/** Amounts that differ by less than this share are the same: one of them went through another currency. */
const NEARLY = 1e-9;

export function readValueRange(filter: CardFilter): ValueRange | null {
  const range: ValueRange = {};
  for (const [text, chosen] of Object.entries(filter[VALUE_GROUP] ?? {})) {
    const amount = Number.parseFloat(text.slice(4));
    if (!chosen || !Number.isFinite(amount)) continue;
    if (text.startsWith('min:')) range.min = amount;
    else if (text.startsWith('max:')) range.max = amount;
  }
  return isOpen(range) ? null : range;
}

const isOpen = ({ min, max }: ValueRange) => min === undefined && max === undefined;

export function withValueRange(filter: CardFilter, range: ValueRange | null): CardFilter {
  const { [VALUE_GROUP]: _, ...others } = filter;
  if (!range || isOpen(range)) return others;
  const ends = [
    range.min !== undefined && `min:${range.min}`,
    range.max !== undefined && `max:${range.max}`,
  ].filter((end) => end !== false);
  return { ...others, [VALUE_GROUP]: Object.fromEntries(ends.map((end) => [end, true])) };
}

const decadeOf = (amount: number) => 10 ** Math.floor(Math.log10(amount));

/** Without the last digits, in which products of the same steps may differ. */
const rounded = (amount: number) => Number(amount.toPrecision(10));

/** The lowest step that isn't below the amount. */
export function roundUpToLadder(amount: number): number {
  if (!(amount > 0)) return 0;
  const decade = decadeOf(amount);
  return rounded(decade * (STEPS.find((step) => step * decade >= amount * (1 - NEARLY)) ?? 10));
}

/** The highest step that isn't above the amount. */
export function ladderFloor(amount: number): number {
  if (!(amount > 0)) return 0;
  const decade = decadeOf(amount);
  return rounded(decade * (STEPS.findLast((step) => step * decade <= amount * (1 + NEARLY)) ?? 1));
}

/** Where the slider stops, from the lowest amount to the highest. */
export function buildValueStops(prices: readonly number[]): number[] {
  if (!prices.length) return [];
  const lowest = prices.reduce((one, other) => Math.min(one, other));
  return [...new Set([ladderFloor(lowest), ...prices.map(roundUpToLadder)])].sort((a, b) => a - b);
}

export const distinctPriceCount = (prices: readonly (number | null)[]): number =>
  new Set(prices.filter(Number.isFinite)).size;

/** The places of the slider's two thumbs. They share one only where there is no other. */
export function rangeToIndices(range: ValueRange | null, stops: readonly number[]): [number, number] {
  const last = Math.max(0, stops.length - 1);
  const { min, max } = range ?? {};
  const from = min === undefined ? 0 : stops.findIndex((stop) => stop >= min * (1 - NEARLY));
  const to = max === undefined ? last : stops.findLastIndex((stop) => stop <= max * (1 + NEARLY));
  const ends = [from < 0 ? last : from, Math.max(0, to)];
  const [low, high] = [Math.min(...ends), Math.max(...ends)];
  if (low !== high || last === 0) return [low, high];
  return high === last ? [low - 1, high] : [low, high + 1];
}

/** A thumb at its end of the slider leaves that side open. */
export function indicesToRange(low: number, high: number, stops: readonly number[]): ValueRange | null {
  const range: ValueRange = {};
  if (low > 0) range.min = stops[low];
  if (high < stops.length - 1) range.max = stops[high];
  return isOpen(range) ? null : range;
}
