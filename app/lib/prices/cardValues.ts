/**
 * The value of a card at this moment, for code that draws again by itself when prices change. Only items in the cache
 * have a value.
 */
import { toUsd } from '@app/lib/currency';
import { peekItem } from '@app/lib/catalog/itemCache';
import { getItemMarket, getItemValue, itemPriceInput } from '@app/lib/prices/itemPrices';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { DEFAULT_VARIANT_PREF, resolveDefaultVariant, type VariantCode } from '@app/lib/catalog/variantTypes';
import { formatConvertedPrice } from '@app/lib/i18n';
import { getItemRows } from '@app/lib/userData/reads';
import type { CollectionRow } from '@app/lib/userData/records';
import { rowUnitValueUsd } from '@app/lib/userData/valuation';
import { store } from '@app/store/handle';

export { formatLocaleNumber, formatNumber } from '@app/lib/i18n';

type Id = string | number;

const displayCurrency = () => store.getState().loginReducer.currency;

/** In US dollars, rounded as prices are shown; of the card's first printing unless another is named. */
export const getValue = (id: Id, variant?: VariantCode): number | null => getItemValue(id, variant);

/** The value of the printing that the user usually has. */
export function getValueForPreferredVariant(id: Id, preference = DEFAULT_VARIANT_PREF): number | null {
  const item = peekItem(id);
  return item ? getItemValue(id, resolveDefaultVariant(item, preference) ?? undefined) : null;
}

/** In the user's currency; null where there is no price, or nothing to convert it by. */
export const getValueConverted = (id: Id, variant?: VariantCode): string | null =>
  formatConvertedPrice(getItemMarket(id, variant), displayCurrency(), false);

export const getValueConvertedWithSymbol = (id: Id, variant?: VariantCode): string | null =>
  formatConvertedPrice(getItemMarket(id, variant), displayCurrency());

/** The value of one copy, in US dollars. Without the catalogue's item only a value that the user has set is known. */
export function copyValueUsd(row: CollectionRow, item: CatalogItem | undefined): number | null {
  if (item) return rowUnitValueUsd(row, itemPriceInput(item, row.variant), toUsd);
  return row.customValue === null ? null : toUsd(row.customValue, row.customValueCurrency);
}

/** The value of all the user's copies, in every list. "0" when they are worth nothing. */
export function getCollectedValue(id: Id, withSymbol = false): string {
  const currency = displayCurrency();
  const item = peekItem(id);
  let sum = 0;
  for (const row of getItemRows(String(id))) sum += (copyValueUsd(row, item) ?? 0) * row.quantity;
  return formatConvertedPrice(sum, currency, withSymbol) ?? (withSymbol ? currency.symbol : '') + '0';
}
