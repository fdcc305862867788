/** What the user could sell: spare copies, bulk, and what has lately become dear. All money is in US dollars. */
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { isSealed, type ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { compareText } from '@app/utils/compareText';
import { sumBy } from '@app/utils/sums';
import { copiesByItem, splitCopies } from './rowGroups';

/** A card worth less is bulk. */
export const BULK_MAX_USD = 1;

export const RUN_UP_WINDOWS = ['3m', '1yr'] as const;
export type RunUpWindow = (typeof RUN_UP_WINDOWS)[number];

const RUN_UP_MIN_PRICE = 10;
const RUN_UP_MIN_PREVIOUS_PRICE = 1;
const RUN_UP_LIMIT = 10;

type Rows = readonly AnalyticsRow[];

const qtyOf = ({ qty }: AnalyticsRow) => qty;
/** 0 for copies without a price. */
const valueOf = ({ valueUsd }: AnalyticsRow) => valueUsd;

const isKnownCard = (row: AnalyticsRow) => row.inCatalog && !isSealed(row);

export interface DuplicateItem {
  itemId: ItemId;
  variant: string;
  /** As on badges; empty for raw copies. */
  grade: string;
  extrasQty: number;
  extrasValueUsd: number;
}

export interface DuplicatesSummary {
  extrasQty: number;
  extrasValueUsd: number;
  items: DuplicateItem[];
}

/** Copies beyond the most valuable one of a printing. A slab is no duplicate of a raw copy, nor of another grade. */
export function duplicates(rows: Rows): DuplicatesSummary {
  const items = [...copiesByItem(rows).values()]
    .filter((copies) => isKnownCard(copies[0]!) && sumBy(copies, qtyOf) > 1)
    .flatMap(extrasOf)
    .sort(
      (a, b) =>
        b.extrasValueUsd - a.extrasValueUsd ||
        b.extrasQty - a.extrasQty ||
        a.itemId - b.itemId ||
        compareText(a.variant, b.variant) ||
        compareText(a.grade, b.grade),
    );
  return {
    extrasQty: sumBy(items, ({ extrasQty }) => extrasQty),
    extrasValueUsd: sumBy(items, ({ extrasValueUsd }) => extrasValueUsd),
    items,
  };
}

/** The spare copies of one item. */
function extrasOf(copies: Rows): DuplicateItem[] {
  const gradeOf = ({ grade }: AnalyticsRow) => (grade ? gradeShortLabel(grade) : '');
  return splitCopies(copies, (row) => `${row.variant}|${gradeOf(row)}`)
    .map((alike) => {
      const { itemId, variant } = alike[0]!;
      const dearest = Math.max(0, ...alike.map(({ unitUsd }) => unitUsd ?? 0));
      return {
        itemId,
        variant,
        grade: gradeOf(alike[0]!),
        extrasQty: sumBy(alike, qtyOf) - 1,
        extrasValueUsd: Math.max(0, sumBy(alike, valueOf) - dearest),
      };
    })
    .filter(({ extrasQty }) => extrasQty > 0);
}

export interface BulkSummary {
  qty: number;
  valueUsd: number;
}

export function bulk(rows: Rows): BulkSummary {
  const cheap = rows.filter((row) => isKnownCard(row) && row.unitUsd !== null && row.unitUsd < BULK_MAX_USD);
  return { qty: sumBy(cheap, qtyOf), valueUsd: sumBy(cheap, valueOf) };
}

export interface RunUp {
  itemId: ItemId;
  /** By how many percent it rose. */
  pct: number;
  priceUsd: number;
  /** The value of all the user's copies of the card. */
  heldValueUsd: number;
}

/** Whether the copies' value follows the market at all. */
const followsMarket = ({ basis, grader }: AnalyticsRow) =>
  basis !== 'fixed' && basis !== 'none' && grader === null;

export const runUps = (
  rows: Rows,
  window: RunUpWindow,
  illiquid: ReadonlySet<ItemId> | null,
  limit = RUN_UP_LIMIT,
): RunUp[] =>
  [...copiesByItem(rows)]
    .flatMap(([itemId, copies]): RunUp[] => {
      const { inCatalog, pct, headlineUsd: priceUsd } = copies[0]!;
      const rise = pct[window];
      if (!inCatalog || rise === null || rise <= 0 || priceUsd === null || illiquid?.has(itemId)) return [];
      if (priceUsd < RUN_UP_MIN_PRICE || priceUsd / (1 + rise / 100) < RUN_UP_MIN_PREVIOUS_PRICE) return [];
      if (!copies.some(followsMarket)) return [];
      return [{ itemId, pct: rise, priceUsd, heldValueUsd: sumBy(copies, valueOf) }];
    })
    .sort((a, b) => b.pct - a.pct || a.itemId - b.itemId)
    .slice(0, limit);

/** How much of the value sits in cards that hardly ever sell; null where that isn't known. */
export function illiquidShare(rows: Rows, illiquid: ReadonlySet<ItemId> | null): number | null {
  const total = sumBy(rows, valueOf);
  if (!illiquid || total <= 0) return null;
  const stuck = rows.filter(
    (row) => !isSealed(row) && row.basis !== 'fixed' && row.grader === null && illiquid.has(row.itemId),
  );
  return sumBy(stuck, valueOf) / total;
}
