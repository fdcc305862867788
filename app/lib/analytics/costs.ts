/** What the user paid for copies against what they are worth now. All money is in US dollars. */
import type { ItemId } from '@app/lib/catalog/regions';
import { BREAK_EVEN_USD } from '@app/lib/sales/soldSummary';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { sumBy } from '@app/utils/sums';

export const TOP_BUYS = 5;

export interface CostSummary {
  /** Null when nobody wrote down what was paid for any of them. */
  investedUsd: number | null;
  /**
   * Copies, not rows: a row with a quantity of 2 adds 2.
   */
  costedQty: number;
  totalQty: number;
  /** Counts only the copies that have both a cost and a value. */
  profitUsd: number | null;
  /**
   * Relates the profit to the cost of the compared copies, not to investedUsd. Null without a
   * profit or when those copies cost nothing.
   */
  profitPct: number | null;
}

type Costed = AnalyticsRow & { costUsd: number };
type Compared = Costed & { unitUsd: number };

/**
 * Compares with null, so a cost of 0 counts as a known one.
 */
const hasCost = (row: AnalyticsRow): row is Costed => row.costUsd !== null;
const hasBoth = (row: AnalyticsRow): row is Compared => hasCost(row) && row.unitUsd !== null;

const qtyOf = ({ qty }: AnalyticsRow) => qty;
const costOf = ({ costUsd }: Costed) => costUsd;

/**
 * In percent: a profit of 5 on a cost of 10 gives 50. Null for a cost of 0, which would otherwise
 * yield Infinity or NaN.
 */
const returnPct = (profit: number, cost: number) => (cost > 0 ? (profit / cost) * 100 : null);

export function costSummary(rows: readonly AnalyticsRow[]): CostSummary {
  const costed = rows.filter(hasCost);
  const compared = costed.filter(hasBoth);
  // Only the cost of copies that also have a value. With costs of 10 and 5 where just the first
  // has a value of 15, the profit is 15 - 10 = 5; taking off all 15 would show 0.
  const cost = sumBy(compared, costOf);
  const profitUsd = compared.length ? sumBy(compared, ({ valueUsd }) => valueUsd) - cost : null;
  return {
    investedUsd: costed.length ? sumBy(costed, costOf) : null,
    costedQty: sumBy(costed, qtyOf),
    totalQty: sumBy(rows, qtyOf),
    profitUsd,
    profitPct: profitUsd === null ? null : returnPct(profitUsd, cost),
  };
}

export interface RankedBuy {
  /**
   * The item and its place in the ranking. The place keeps keys distinct when an item was bought
   * more than once, but a buy's key changes when its place does.
   */
  key: string;
  listId: string;
  itemId: ItemId;
  variant: string;
  qty: number;
  costUsd: number;
  valueUsd: number;
  profitUsd: number;
  returnPct: number;
}

/** The best returns first. What cost nothing has no return. */
export const rankBuys = (rows: readonly AnalyticsRow[]): RankedBuy[] =>
  rows
    .filter(hasBoth)
    .filter(({ costUsd }) => costUsd > 0)
    .map(({ listId, itemId, variant, qty, costUsd, valueUsd }) => {
      // Both amounts stand for the whole row, so the quantity isn't multiplied in again.
      const profitUsd = valueUsd - costUsd;
      const returnPct = (profitUsd / costUsd) * 100;
      return { listId, itemId, variant, qty, costUsd, valueUsd, profitUsd, returnPct };
    })
    .sort(
      (a, b) =>
        b.returnPct - a.returnPct ||
        b.profitUsd - a.profitUsd ||
        a.itemId - b.itemId ||
        compareText(a.listId, b.listId) ||
        compareText(a.variant, b.variant) ||
        a.costUsd - b.costUsd,
    )
    .map((buy, place) => ({ key: `${buy.itemId}#${place}`, ...buy }));

/** Splits a ranking into profits, the best first, and losses, the worst first. */
export function bestAndWorst<Ranked extends { profitUsd: number | null }>(
  ranked: readonly Ranked[],
  count: number,
): { best: Ranked[]; worst: Ranked[] } {
  // Filtering keeps the order of the ranking, so the input must already run from best to worst.
  // Results closer to zero than BREAK_EVEN_USD, and null ones, go into neither list.
  const won = ranked.filter(({ profitUsd }) => profitUsd !== null && profitUsd >= BREAK_EVEN_USD);
  const lost = ranked.filter(({ profitUsd }) => profitUsd !== null && profitUsd <= -BREAK_EVEN_USD);
  // The worst stand at the end of the ranking, so the losses are turned round before they are cut
  // to the count. The ranking itself stays as it was.
  return { best: won.slice(0, count), worst: lost.toReversed().slice(0, count) };
}

export const bestAndWorstBuys = (ranked: readonly RankedBuy[], count = TOP_BUYS) =>
  bestAndWorst(ranked, count);

export interface ReturnBucket {
  key: string;
  investedUsd: number;
  valueUsd: number;
  profitUsd: number;
  /**
   * Null when the whole bucket cost nothing.
   */
  returnPct: number | null;
  qty: number;
}

/**
 * Just the amounts that can be added. Profit and return are worked out from the sums, since
 * percentages of parts don't add up to that of the whole.
 */
type Sums = Pick<ReturnBucket, 'key' | 'investedUsd' | 'valueUsd' | 'qty'>;

/** The largest investments first. */
function sumUp(parts: readonly Sums[]): ReturnBucket[] {
  const buckets = new Map<string, Sums>();
  for (const part of parts) {
    const bucket = buckets.get(part.key);
    if (!bucket) {
      // A copy, because later parts are added to it in place and the caller's objects must not
      // change.
      buckets.set(part.key, { ...part });
      continue;
    }
    bucket.investedUsd += part.investedUsd;
    bucket.valueUsd += part.valueUsd;
    bucket.qty += part.qty;
  }
  // Picks the fields by name, so the old profit and return that folded buckets carry along are
  // dropped and computed anew.
  return [...buckets.values()]
    .map(({ key, investedUsd, valueUsd, qty }) => {
      const profitUsd = valueUsd - investedUsd;
      return { key, investedUsd, valueUsd, profitUsd, returnPct: returnPct(profitUsd, investedUsd), qty };
    })
    .sort((a, b) => b.investedUsd - a.investedUsd || compareText(a.key, b.key));
}

/**
 * Rows that lack a cost or a value are left out, quantity included, so a bucket can hold fewer
 * copies than the user owns.
 */
export const returnBy = (
  rows: readonly AnalyticsRow[],
  keyOf: (row: AnalyticsRow) => string,
): ReturnBucket[] =>
  sumUp(
    rows
      .filter(hasBoth)
      .map((row) => ({ key: keyOf(row), investedUsd: row.costUsd, valueUsd: row.valueUsd, qty: row.qty })),
  );

/** Buckets that would read alike become one. */
export const foldReturnBuckets = (
  buckets: readonly ReturnBucket[],
  shownKey: (key: string) => string,
): ReturnBucket[] => sumUp(buckets.map((bucket) => ({ ...bucket, key: shownKey(bucket.key) })));
