/** Which printing the links are for, and when there is a choice at all. */
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getVariantLabel, type VariantCode } from '@app/lib/catalog/variantTypes';
import { basePrinting, printingChangesEbay } from '@app/lib/marketplaces/ebayKeywords';
import type { TcgplayerProducts } from '@app/lib/marketplaces/tcgplayer';
import type { PrintingChoice } from '@app/lib/prices/priceRows';

type Item = CatalogItem | undefined;

const hasPrintings = (item: Item): item is CatalogItem =>
  item !== undefined && item.productType !== 2 && item.variants.length > 1;

export const wantsTcgplayerProducts = (item: Item): boolean => hasPrintings(item) && item.categoryId !== 1001;

/** The printings to choose from. Empty where all of them would lead to the same offers. */
export function purchasePrintingChoices(
  item: Item,
  products: TcgplayerProducts | undefined,
): PrintingChoice[] {
  if (!hasPrintings(item)) return [];
  const { variants } = item;
  const isApart = (code: VariantCode) => printingChangesEbay(variants, code) || products?.has(code);
  return variants.some(isApart) ? variants.map((code) => ({ code, label: getVariantLabel(code) })) : [];
}

export function shownPurchasePrinting(item: Item, chosen: VariantCode | null): VariantCode | null {
  if (!hasPrintings(item)) return null;
  return chosen !== null && item.variants.includes(chosen) ? chosen : basePrinting(item.variants);
}
