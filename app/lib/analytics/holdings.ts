/** Where the value of a collection lies. All money is in US dollars. */
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { isSealed, type ItemId } from '@app/lib/catalog/regions';
import type { WatchGrade } from '@app/lib/userData/fields';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { firstOf } from '@app/utils/firstOf';
import { sumBy } from '@app/utils/sums';
import { copiesByItem, splitCopies } from './rowGroups';

export interface HoldingGroup {
  key: string;
  itemId: ItemId;
  grade: WatchGrade | null;
  qty: number;
  valueUsd: number;
}

type Rows = readonly AnalyticsRow[];

const valueOf = ({ valueUsd }: { valueUsd: number }) => valueUsd;

const gradeOf = ({ grade }: AnalyticsRow) => (grade ? gradeShortLabel(grade) : '');

const isPriced = ({ unitUsd }: AnalyticsRow) => unitUsd !== null;

export type HoldingProduct = 'cards' | 'sealed';

/** The most valuable first, without what is worth nothing. A card held raw and in a slab stands there twice. */
export function topHoldings(
  rows: Rows,
  { product, limit }: { product: HoldingProduct; limit: number },
): HoldingGroup[] {
  const held = [...copiesByItem(rows).values()]
    .filter(([item]) => isSealed(item!) === (product === 'sealed'))
    .flatMap((copies) => splitCopies(copies, gradeOf))
    .map((copies) => ({ copies, item: copies[0]!, valueUsd: sumBy(copies, valueOf) }))
    .filter(({ valueUsd }) => valueUsd > 0);
  return firstOf(
    held,
    limit,
    (a, b) =>
      b.valueUsd - a.valueUsd ||
      a.item.itemId - b.item.itemId ||
      compareText(gradeOf(a.item), gradeOf(b.item)),
  ).map(({ copies, item, valueUsd }) => ({
    key: `${item.itemId}|${gradeOf(item)}`,
    itemId: item.itemId,
    grade: item.grade,
    qty: sumBy(copies.filter(isPriced), ({ qty }) => qty),
    valueUsd,
  }));
}

export interface ConcentrationStats {
  itemCount: number;
  /** Fractions of the whole value, sealed products included. */
  top1Share: number;
  top10Share: number;
  /** How many cards make up half of the value; null where all of them don't. */
  halfCount: number | null;
}

const MIN_ITEMS = 5;
export const CONCENTRATION_TOP = 10;
/** Sums of the same amounts in another order differ by less than this part of them. */
const ROUNDING = 1e-9;

/** Null for a handful of cards, where it would say nothing. */
export function concentration(rows: Rows): ConcentrationStats | null {
  const cards = [...copiesByItem(rows).values()].filter(([item]) => !isSealed(item!));
  const values = Float64Array.from(cards, (copies) => sumBy(copies, valueOf))
    .filter((value) => value > 0)
    .sort()
    .reverse();
  if (values.length < MIN_ITEMS) return null;
  const total = sumBy(rows, valueOf);
  const half = total / 2 - total * ROUNDING;
  let running = 0;
  const halfAt = values.findIndex((value) => (running += value) >= half);
  return {
    itemCount: values.length,
    top1Share: values[0]! / total,
    top10Share: values.slice(0, CONCENTRATION_TOP).reduce((some, value) => some + value, 0) / total,
    halfCount: halfAt < 0 ? null : halfAt + 1,
  };
}
