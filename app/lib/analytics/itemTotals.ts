/** Figures of cards over all their copies, whatever their printing and grade. */
import { isSealed, type ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { groupBy } from '@app/utils/groupBy';
import { sumBy } from '@app/utils/sums';
import { duplicates } from './selling';

interface ItemTotal {
  itemId: ItemId;
  qty: number;
  valueUsd: number;
}

type Part = Pick<ItemTotal, 'itemId' | 'qty' | 'valueUsd'>;

const totalsOf = (parts: readonly Part[]): ItemTotal[] =>
  [...groupBy(parts, ({ itemId }) => itemId)].map(([itemId, group]) => ({
    itemId,
    qty: sumBy(group, ({ qty }) => qty),
    valueUsd: sumBy(group, ({ valueUsd }) => valueUsd),
  }));

/** The copies beyond the first, the most valuable ones first. */
export const duplicateCards = (rows: readonly AnalyticsRow[]): ItemTotal[] =>
  totalsOf(
    duplicates(rows).items.map(({ itemId, extrasQty, extrasValueUsd }) => ({
      itemId,
      qty: extrasQty,
      valueUsd: extrasValueUsd,
    })),
  ).sort((a, b) => b.valueUsd - a.valueUsd || b.qty - a.qty || a.itemId - b.itemId);

/** Cards without a price. Those that the catalogue no longer has come last. */
export function unpricedCards(rows: readonly AnalyticsRow[]): ItemTotal[] {
  const unpriced = rows.filter((row) => row.unitUsd === null && !isSealed(row));
  const known = new Set(unpriced.filter(({ inCatalog }) => inCatalog).map(({ itemId }) => itemId));
  return totalsOf(unpriced).sort(
    (a, b) =>
      Number(known.has(b.itemId)) - Number(known.has(a.itemId)) || b.qty - a.qty || a.itemId - b.itemId,
  );
}
