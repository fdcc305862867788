/** Validates the market's files. A file is refused as a whole where its frame is wrong, else only its bad parts. */
import type { CategoryId } from '@formats/cardData';
import {
  INDEX_WINDOWS,
  type IndexChange,
  type IndexSeries,
  type MarketIndexPayload,
  type SealedSetIndexEntry,
  type SetIndexEntry,
  type SetIndexPayload,
} from '@formats/marketFiles';
import { fieldsOf, isNumber, isText, type Fields } from '@app/utils/validation';

const text = (value: unknown): string => (isText(value) ? value : '');

/**
 * One bad point refuses the whole series, while an empty list passes. Points stay in the order
 * given, and `changePct` takes the first as the oldest.
 */
const isSeries = (value: unknown): value is IndexSeries =>
  Array.isArray(value) &&
  value.every((point) => Array.isArray(point) && isText(point[0]) && isNumber(point[1]));

const headOf = (file: Fields, category: CategoryId) =>
  file.categoryId === category && file.schemaVersion === 1
    ? ({ categoryId: category, schemaVersion: 1, generatedAt: text(file.generatedAt) } as const)
    : null;

export function validateMarketIndex(raw: unknown, category: CategoryId): MarketIndexPayload | null {
  const file = fieldsOf(raw);
  const head = headOf(file, category);
  // The default stands in only for a `sealed` that is absent; one that is there but no series
  // refuses the file.
  const { singles, sealed = [] } = fieldsOf(file.series);
  if (!head || !isSeries(singles) || !isSeries(sealed)) return null;
  const ids = Array.isArray(file.illiquidItemIds) ? file.illiquidItemIds.filter(isNumber) : [];
  return { ...head, series: { singles, sealed }, illiquidItemIds: ids };
}

const changeOf = (raw: unknown): IndexChange => {
  const change = fieldsOf(raw);
  // Goes by the known windows and not by the keys that came, so each window has a number or null
  // and the cast below holds.
  const known = INDEX_WINDOWS.map((window) => [window, isNumber(change[window]) ? change[window] : null]);
  return Object.fromEntries(known) as IndexChange;
};

/** An entry whose counts are all there. */
function entryOf<Count extends string>(raw: unknown, counts: readonly Count[]) {
  const entry = fieldsOf(raw);
  const { series, startDay, change } = entry;
  // An empty list drops the entry in the callers' `flatMap`, so one bad set doesn't cost the
  // others.
  if (!isSeries(series) || !counts.every((count) => isNumber(entry[count]))) return [];
  const numbers = Object.fromEntries(counts.map((count) => [count, entry[count]])) as Record<Count, number>;
  // Without a start day of its own, the entry begins at its series' first point.
  const start = isText(startDay) ? startDay : (series[0]?.[0] ?? '');
  return [{ ...numbers, startDay: start, change: changeOf(change), series }];
}

/**
 * `rankSetMovers` compares `value` and divides `pricedCount` by `cardCount`, so an entry lacking
 * one of them could not be ranked.
 */
const SET_COUNTS = ['setId', 'value', 'pricedCount', 'cardCount'] as const;
const SEALED_COUNTS = ['setId', 'pricedCount', 'productCount'] as const;

export function validateSetIndex(raw: unknown, category: CategoryId): SetIndexPayload | null {
  const file = fieldsOf(raw);
  const head = headOf(file, category);
  if (!head || file.currency !== 'USD' || !Array.isArray(file.sets)) return null;
  // Sealed sets may be missing as a whole; `sets` may not.
  const sealed: unknown[] = Array.isArray(file.sealedSets) ? file.sealedSets : [];
  return {
    ...head,
    currency: 'USD',
    sets: file.sets.flatMap((set): SetIndexEntry[] => entryOf(set, SET_COUNTS)),
    sealedSets: sealed.flatMap((set): SealedSetIndexEntry[] => entryOf(set, SEALED_COUNTS)),
  };
}
