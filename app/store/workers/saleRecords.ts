/** Converts the copies of a list to a sale, and back. */
import type { SaleChanges, SellData } from '@app/actions/collectionActions';
import { COPY, SALE_TERMS } from '@app/lib/userData/details';
import { isCurrencyCode, isIsoCalendarDate } from '@app/lib/userData/fields';
import type { CollectionRow } from '@app/lib/userData/reads';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import type { RowWrite } from '@app/lib/userData/writes';
import type { SaleInput, SalePatch } from '@app/services/userData';

/** Anything but a number counts as one copy. */
export const wholeCopies = (quantity: unknown): number => Math.max(1, Math.floor(Number(quantity)) || 1);

/**
 * Accepts only finite numbers from 0 up. A numeric string such as "5" gives null, and so does -1,
 * while 0 is a real amount.
 */
const amountOf = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null;

/**
 * Trims text and turns blank or non-text input into null, so " Fair " becomes "Fair" and "  "
 * becomes null.
 */
const textOf = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null;

/**
 * Builds the sale for some copies of a row. The quantity must already be limited to what the row
 * holds, since it is not checked here.
 */
export function saleFromRow(
  copies: CollectionRow,
  acquiredAt: string | null,
  { soldPrice, soldPriceCurrency, soldDate, fees, shipping, venue, soldNote }: SellData,
  clientId: string,
  quantity: number,
): SaleRecord {
  // The row is spread first, so the fields below win over its own clientId and quantity. The id
  // and times are null because the backend has not stored the sale yet.
  return {
    ...copies,
    clientId,
    quantity,
    acquiredAt,
    soldPrice,
    soldPriceCurrency,
    soldDate,
    fees: amountOf(fees),
    shipping: amountOf(shipping),
    venue: textOf(venue),
    soldNote: textOf(soldNote),
    id: null,
    createdAt: null,
    updatedAt: null,
  };
}

/**
 * Takes clientId and quantity out before the conversion and adds them back under the names that
 * the backend expects.
 */
export function saleInputOf({ clientId, quantity, ...sale }: SaleRecord): SaleInput {
  // The backend knows itself when its row was acquired.
  const { acquired_at: _, ...terms } = SALE_TERMS.toColumns(sale);
  return { client_id: clientId, quantity, ...terms };
}

/**
 * The quantity is what remains after the sale, so 0 is possible when every copy is sold.
 */
export const rowWriteAfterSale = (row: CollectionRow, quantity: number): RowWrite => ({
  clientId: row.clientId,
  itemId: row.itemId,
  variant: row.variant,
  condition: row.condition,
  quantity,
});

/**
 * The clientId comes after the spread, since the returned copies get a row id of their own and not
 * the one of the sale.
 */
export const rowWriteFromSale = (sale: SaleRecord, clientId: string): RowWrite => ({
  ...COPY.pick(sale),
  clientId,
  itemId: sale.itemId,
});

/** Returns null when a date or a currency is invalid. */
export function applySaleChanges(sale: SaleRecord, changes: SaleChanges): SaleRecord | null {
  // An undefined field means "leave as it is". The purchase fields may also be null, which empties
  // them; for the sale's own currency and date null is refused.
  const { soldPriceCurrency, purchasePriceCurrency, soldDate, purchaseDate } = changes;
  const isValid =
    (soldPriceCurrency === undefined || isCurrencyCode(soldPriceCurrency)) &&
    (purchasePriceCurrency == null || isCurrencyCode(purchasePriceCurrency)) &&
    (soldDate === undefined || isIsoCalendarDate(soldDate)) &&
    (purchaseDate == null || isIsoCalendarDate(purchaseDate));
  // Checked before anything is copied, so one bad date or currency refuses the whole edit. Bad
  // amounts are handled field by field below.
  if (!isValid) return null;

  // A copy, so the sale passed in stays as it was and can serve as the state before the edit.
  const edited = { ...sale };
  // A certificate belongs to one copy.
  if (Number.isFinite(changes.quantity))
    edited.quantity = sale.grade?.cert ? 1 : wholeCopies(changes.quantity);
  // A sale always keeps a price: an invalid one, such as -1, falls back to the old price. Invalid
  // fees or shipping become null instead.
  edited.soldPrice = amountOf(changes.soldPrice) ?? sale.soldPrice;
  if (soldPriceCurrency !== undefined) edited.soldPriceCurrency = soldPriceCurrency;
  if (soldDate !== undefined) edited.soldDate = soldDate;
  if (changes.fees !== undefined) edited.fees = amountOf(changes.fees);
  if (changes.shipping !== undefined) edited.shipping = amountOf(changes.shipping);
  if (changes.venue !== undefined) edited.venue = textOf(changes.venue);
  if (changes.soldNote !== undefined) edited.soldNote = textOf(changes.soldNote);
  // Price and currency are only valid as a pair. With 4 USD stored, a new currency of EUR gives 4
  // EUR; with no currency stored, a new price of 5 leaves both null.
  if (changes.purchasePrice !== undefined || purchasePriceCurrency !== undefined) {
    // Tests for undefined and not with ??, because null is a valid way to remove the price.
    const price = changes.purchasePrice === undefined ? sale.purchasePrice : amountOf(changes.purchasePrice);
    const currency = purchasePriceCurrency === undefined ? sale.purchasePriceCurrency : purchasePriceCurrency;
    const isPriced = price !== null && currency !== null;
    edited.purchasePrice = isPriced ? price : null;
    edited.purchasePriceCurrency = isPriced ? currency : null;
  }
  if (purchaseDate !== undefined) edited.purchaseDate = purchaseDate;
  if (changes.notes !== undefined) edited.notes = textOf(changes.notes);
  return edited;
}

/** The changed columns; price and currency of the purchase go together. */
export function salePatchOf(before: SaleRecord, after: SaleRecord): SalePatch {
  // Both sales are converted to columns first, so the comparison uses the backend's names and
  // values.
  const [old, current] = [columnsOf(before), columnsOf(after)];
  // Compares with !==, which works for plain values. A column holding an object would count as
  // changed whenever the object is a new one.
  const changed = Object.entries(current).filter(
    ([column, value]) => old[column as keyof SalePatch] !== value,
  );
  const patch: SalePatch = Object.fromEntries(changed);
  const { purchase_price, purchase_price_currency } = current;
  // If either half of the pair has changed, both are taken from the edited sale, even if the other
  // half is the same as before.
  return 'purchase_price' in patch || 'purchase_price_currency' in patch
    ? { ...patch, purchase_price, purchase_price_currency }
    : patch;
}

/**
 * Joins the columns that describe the copy with those of the sale's terms, so an edit to either
 * shows up in the patch.
 */
const columnsOf = (sale: SaleRecord): SalePatch => ({
  ...COPY.toColumns(sale),
  ...SALE_TERMS.toColumns(sale),
});
