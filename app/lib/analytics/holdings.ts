/** Where the value of a collection lies. All money is in US dollars. */
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { isSealed, type ItemId } from '@app/lib/catalog/regions';
import type { WatchGrade } from '@app/lib/userData/fields';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { groupBy } from '@app/utils/groupBy';

export interface HoldingGroup {
  key: string;
  itemId: ItemId;
  grade: WatchGrade | null;
  qty: number;
  valueUsd: number;
}

type Rows = readonly AnalyticsRow[];

const sum = <Part>(parts: readonly Part[], value: (part: Part) => number) =>
  parts.reduce((total, part) => total + value(part), 0);
const valueOf = ({ valueUsd }: { valueUsd: number }) => valueUsd;

/** The most valuable first; what has no value is left out. */
const groupHoldings = (rows: Rows, gradeOf: (row: AnalyticsRow) => WatchGrade | null): HoldingGroup[] =>
  [
    ...groupBy(rows, (row) => {
      const grade = gradeOf(row);
      return `${row.itemId}|${grade ? gradeShortLabel(grade) : ''}`;
    }),
  ]
    .map(([key, copies]) => ({
      key,
      itemId: copies[0]!.itemId,
      grade: gradeOf(copies[0]!),
      qty: sum(copies, ({ qty }) => qty),
      valueUsd: sum(copies, valueOf),
    }))
    .filter(({ valueUsd }) => valueUsd > 0)
    .sort((a, b) => b.valueUsd - a.valueUsd || a.itemId - b.itemId || compareText(a.key, b.key));

const isPriced = ({ unitUsd }: AnalyticsRow) => unitUsd !== null;

export type HoldingProduct = 'cards' | 'sealed';

/** A card held raw and in a slab stands there twice. */
export const topHoldings = (
  rows: Rows,
  { product, limit }: { product: HoldingProduct; limit: number },
): HoldingGroup[] =>
  groupHoldings(
    rows.filter((row) => isPriced(row) && isSealed(row) === (product === 'sealed')),
    ({ grade }) => grade,
  ).slice(0, limit);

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
  const priced = rows.filter(isPriced);
  const cards = groupHoldings(
    priced.filter((row) => !isSealed(row)),
    () => null,
  );
  if (cards.length < MIN_ITEMS) return null;
  const total = sum(cards, valueOf) + sum(priced.filter(isSealed), valueOf);
  const half = total / 2 - total * ROUNDING;
  let running = 0;
  const halfAt = cards.findIndex(({ valueUsd }) => (running += valueUsd) >= half);
  return {
    itemCount: cards.length,
    top1Share: cards[0]!.valueUsd / total,
    top10Share: sum(cards.slice(0, CONCENTRATION_TOP), valueOf) / total,
    halfCount: halfAt < 0 ? null : halfAt + 1,
  };
}
