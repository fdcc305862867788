import type { CatalogItem } from '@app/lib/catalog/queries';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import { gradeOfColumns } from '@app/lib/userData/fields';
import { rowUnitValueUsd, type RowValueInput, type ToUsd } from '@app/lib/userData/valuation';
import type { PublicListItem } from '@app/services/social';

/** The copies that another collector has of one card. */
interface Holding {
  quantity: number;
  valueUsd: number | null;
}

const rowInput = (item: PublicListItem): RowValueInput => ({
  condition: item.condition,
  customValue: item.customValue ?? null,
  customValueCurrency: item.customValueCurrency ?? null,
  modifierPercent: item.valueModifierPercent ?? null,
  grade: gradeOfColumns({
    grading_company: item.gradingCompany,
    grade_name: item.gradeName,
    grade_number: item.gradeNumber,
  }),
});

/**
 * Values another collector's copies as the user's own are valued. The total is null where the owner hides values; cards
 * that the catalogue on this device lacks count without one.
 */
export function valuePublicItems(
  items: readonly PublicListItem[],
  catalog: ReadonlyMap<string, CatalogItem>,
  toUsd: ToUsd,
  hideValues: boolean,
): { totalUsd: number | null; byItem: ReadonlyMap<number, Holding> } {
  const byItem = new Map<number, Holding>();
  let totalUsd = 0;
  for (const item of items) {
    const { itemId, quantity, variant } = item;
    if (!(Number.isFinite(quantity) && quantity > 0)) continue;
    const holding = byItem.get(itemId) ?? { quantity: 0, valueUsd: null };
    byItem.set(itemId, holding);
    holding.quantity += quantity;
    const card = hideValues ? undefined : catalog.get(String(itemId));
    const unitUsd = card ? rowUnitValueUsd(rowInput(item), itemPriceInput(card, variant ?? ''), toUsd) : null;
    if (unitUsd === null) continue;
    holding.valueUsd = (holding.valueUsd ?? 0) + unitUsd * quantity;
    totalUsd += unitUsd * quantity;
  }
  return { totalUsd: hideValues ? null : totalUsd, byItem };
}

/** Each card once, in the order of its first entry. */
export const distinctItemIds = (entries: readonly { itemId: number }[]): string[] => [
  ...new Set(entries.map(({ itemId }) => String(itemId))),
];
