/** How the user's copies are spread over sets, types, grades …: rows fall into buckets, and those get their shares. */
import { OTHER_SERIES_ID } from '@app/lib/catalog/categories';
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { isSealed } from '@app/lib/catalog/regions';
import type { WatchGrade } from '@app/lib/userData/fields';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { sumBy } from '@app/utils/sums';

/** In the order in which users choose from them. */
// prettier-ignore
export const DIMENSIONS = [
  'set', 'series', 'year', 'rarity', 'type', 'pokemon', 'artist', 'region', 'product', 'printing', 'condition',
  'grading', 'grade', 'list',
] as const;
export type AnalyticsDimension = (typeof DIMENSIONS)[number];

// Keys of special buckets. No id and no name is equal to one.
export const UNKNOWN_KEY = '__unknown__';
export const SEALED_KEY = '__sealed__';
export const NONE_KEY = '__none__';
export const OTHER_KEY = '__other__';
export const UNGRADED_KEY = 'ungraded';
export const GRADED_KEY = 'graded';

export interface AllocationBucket {
  key: string;
  valueUsd: number;
  qty: number;
  /** The grade that all copies in the bucket have, if they are grouped by it. */
  grade?: WatchGrade;
}

/** A bucket with its part of the whole, from 0 to 1. */
export interface SharedBucket extends AllocationBucket {
  share: number;
}

export interface BreakdownContext {
  sets: ReadonlyMap<number, { seriesId: number | null; releaseDate: string | null }>;
}

/** For dimensions that know neither series nor years. */
export const NO_SETS: BreakdownContext = { sets: new Map() };

export type Measure = 'value' | 'count';

const CARD_ONLY: ReadonlySet<AnalyticsDimension> = new Set([
  'rarity',
  'type',
  'pokemon',
  'artist',
  'printing',
  'grading',
  'grade',
] as const);

export function bucketKey(
  row: AnalyticsRow,
  dimension: AnalyticsDimension,
  { sets }: BreakdownContext,
): string {
  if (dimension === 'list') return row.listId;
  if (!row.inCatalog) return UNKNOWN_KEY;
  if (CARD_ONLY.has(dimension) && isSealed(row)) return SEALED_KEY;
  switch (dimension) {
    case 'set':
      return row.setId === null ? UNKNOWN_KEY : String(row.setId);
    case 'series':
      return row.setId === null ? UNKNOWN_KEY : String(sets.get(row.setId)?.seriesId ?? OTHER_SERIES_ID);
    case 'year':
      return (row.setId !== null && yearOf(sets.get(row.setId)?.releaseDate)) || UNKNOWN_KEY;
    case 'region':
      return row.categoryId === null ? UNKNOWN_KEY : String(row.categoryId);
    case 'product':
      return isSealed(row) ? 'sealed' : 'singles';
    case 'condition':
      if (row.grader !== null) return GRADED_KEY;
      return isSealed(row) || !row.hasPrintings ? NONE_KEY : (row.condition ?? 'NM');
    case 'rarity':
      return row.rarityBucket ?? 'NA';
    case 'type':
      return typeKey(row);
    case 'pokemon':
      return row.species.length ? String(row.species[0]) : NONE_KEY;
    case 'artist':
      return row.artist ?? NONE_KEY;
    case 'printing':
      return row.variant || NONE_KEY;
    case 'grading':
      return row.grader ?? UNGRADED_KEY;
    case 'grade':
      return row.grade ? gradeShortLabel(row.grade) : UNGRADED_KEY;
  }
}

const yearOf = (date: string | null | undefined): string | undefined => /^\d{4}/.exec(date ?? '')?.[0];

function typeKey({ supertype, types }: AnalyticsRow): string {
  if (supertype === 'Trainer' || supertype === 'Energy') return `super:${supertype}`;
  return (supertype === 'Pokémon' && types[0]) || NONE_KEY;
}

/** Compares by characters, the same in every language: "100" before "20". */
const byKey = (one: AllocationBucket, other: AllocationBucket): number => compareText(one.key, other.key);

const byMeasure =
  (measure: Measure) =>
  (one: AllocationBucket, other: AllocationBucket): number =>
    amountOf(other, measure) - amountOf(one, measure) || byKey(one, other);

const amountOf = ({ valueUsd, qty }: AllocationBucket, measure: Measure): number =>
  measure === 'value' ? valueUsd : qty;

/** The most valuable first. */
export const byValue = byMeasure('value');

export function breakdown(
  rows: readonly AnalyticsRow[],
  dimension: AnalyticsDimension,
  context: BreakdownContext,
): AllocationBucket[] {
  const buckets = new Map<string, AllocationBucket>();
  for (const row of rows) {
    const { valueUsd, qty, grade } = row;
    const key = bucketKey(row, dimension, context);
    const bucket = buckets.get(key);
    if (bucket) {
      bucket.valueUsd += valueUsd;
      bucket.qty += qty;
    } else buckets.set(key, { key, valueUsd, qty, ...(dimension === 'grade' && grade && { grade }) });
  }
  return [...buckets.values()].sort(byValue);
}

function withShares(buckets: readonly AllocationBucket[], measure: Measure, total: number): SharedBucket[] {
  return buckets.map((bucket) => ({ ...bucket, share: total > 0 ? amountOf(bucket, measure) / total : 0 }));
}

const totalOf = (buckets: readonly AllocationBucket[], measure: Measure): number =>
  sumBy(buckets, (bucket) => amountOf(bucket, measure));

export interface RankedBuckets {
  shown: SharedBucket[];
  /** All buckets beyond the limit, added up; null when there are none. */
  other: SharedBucket | null;
  otherCount: number;
}

/** The greatest first. Without a limit all of them are shown. */
export function rankBuckets(
  buckets: readonly AllocationBucket[],
  measure: Measure,
  limit: number | null,
): RankedBuckets {
  const ranked = [...buckets].sort(byMeasure(measure));
  const total = totalOf(ranked, measure);
  const shown = ranked.slice(0, limit ?? ranked.length);
  const rest = ranked.slice(shown.length);
  const folded = { key: OTHER_KEY, valueUsd: totalOf(rest, 'value'), qty: totalOf(rest, 'count') };
  return {
    shown: withShares(shown, measure, total),
    other: rest.length ? withShares([folded], measure, total)[0]! : null,
    otherCount: rest.length,
  };
}

/** The newest year first, and what has no year last. */
export function yearBuckets(buckets: readonly AllocationBucket[], measure: Measure): SharedBucket[] {
  const placeOf = ({ key }: AllocationBucket) => (key === UNKNOWN_KEY ? 2 : /^\d{4}$/.test(key) ? 0 : 1);
  const ordered = [...buckets].sort(
    (one, other) =>
      placeOf(one) - placeOf(other) || (placeOf(one) === 0 ? byKey(other, one) : byKey(one, other)),
  );
  return withShares(ordered, measure, totalOf(ordered, measure));
}

export interface PriceBand {
  fromUsd: number;
  /** Excluded; null for the highest band. */
  toUsd: number | null;
  qty: number;
  valueUsd: number;
}

export const PRICE_BANDS_USD = [0, 5, 20, 50, 100, 500] as const;

/** How many copies cost how much. Those without a price are in no band. */
export function priceBands(rows: readonly AnalyticsRow[]): PriceBand[] {
  const bands = PRICE_BANDS_USD.map((fromUsd, place): PriceBand => ({
    fromUsd,
    toUsd: PRICE_BANDS_USD[place + 1] ?? null,
    qty: 0,
    valueUsd: 0,
  }));
  for (const { unitUsd, qty, valueUsd } of rows) {
    if (unitUsd === null || !Number.isFinite(unitUsd)) continue;
    let band = bands.length - 1;
    while (band > 0 && bands[band]!.fromUsd > unitUsd) band--;
    bands[band]!.qty += qty;
    bands[band]!.valueUsd += valueUsd;
  }
  return bands;
}

export const clampShare = (share: number): number =>
  Number.isFinite(share) ? Math.min(1, Math.max(0, share)) : 0;

/** In whole percent, without the sign, for texts that have their own. */
export function shareWhole(share: number): string {
  const clamped = clampShare(share);
  const whole = Math.round(clamped * 100);
  return whole === 0 && clamped > 0 ? '<1' : String(whole);
}

export const sharePercentText = (share: number): string => `${shareWhole(share)}%`;
