/** The prices of an item and one of its printings, from which every value of a copy is worked out. In US dollars. */
import { finite, marketPriceOf, roundMarket, type ItemPriceInput } from '@app/lib/userData/valuation';
import { peekItem } from '@app/lib/catalog/itemCache';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { resolveDefaultVariant, type VariantCode } from '@app/lib/catalog/variantTypes';

export { roundMarket };

/** An item that the catalogue has withdrawn has no prices any more, whatever it still holds. */
export function itemPriceInput(item: CatalogItem, variant: VariantCode): ItemPriceInput {
  const { categoryId, productType, active } = item;
  const hasPrintings = item.variants.length > 0;
  const priced = active && hasPrintings;
  return {
    categoryId,
    productType,
    hasPrintings,
    headline: active ? item.headline : null,
    variantPrice: priced ? (item.prices[variant] ?? null) : null,
    variantConditions: active ? (item.conditionPrices[variant] ?? null) : null,
    variantGraded: priced ? (item.gradedPrices[variant] ?? null) : null,
  };
}

const rounded = (price: number | null): number | null => (price === null ? null : roundMarket(price));

/** The market price of a cached item, for a printing or its first one. */
export function getItemMarket(itemId: unknown, variant?: VariantCode): number | null {
  const item = peekItem(itemId);
  if (!item) return null;
  const printing = variant ?? resolveDefaultVariant(item, 'primary');
  return marketPriceOf({
    hasPrintings: item.variants.length > 0,
    headline: item.headline,
    variantPrice: printing === null ? null : (item.prices[printing] ?? null),
  });
}

export const getItemValue = (itemId: unknown, variant?: VariantCode): number | null =>
  rounded(getItemMarket(itemId, variant));

export function getHeadlineValue(itemId: unknown): number | null {
  const headline = peekItem(itemId)?.headline;
  return finite(headline) ? roundMarket(headline) : null;
}
