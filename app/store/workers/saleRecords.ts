/** Copies on their way from a list into a sale, and back. */
import type { SaleChanges, SellData } from '@app/actions/collectionActions';
import { isCurrencyCode, isIsoCalendarDate } from '@app/lib/userData/fields';
import type { CollectionRow } from '@app/lib/userData/reads';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import type { RowWrite } from '@app/lib/userData/writes';
import type { SaleInput, SalePatch } from '@app/services/userData';

/** Anything but a number counts as one copy. */
export const wholeCopies = (quantity: unknown): number => Math.max(1, Math.floor(Number(quantity)) || 1);

const amountOf = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null;

const textOf = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null;

export function saleFromRow(
  copies: CollectionRow,
  acquiredAt: string | null,
  { soldPrice, soldPriceCurrency, soldDate, fees, shipping, venue, soldNote }: SellData,
  clientId: string,
  quantity: number,
): SaleRecord {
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

export const saleInputOf = (sale: SaleRecord): SaleInput => ({
  client_id: sale.clientId,
  quantity: sale.quantity,
  sold_price: sale.soldPrice,
  sold_price_currency: sale.soldPriceCurrency,
  sold_date: sale.soldDate,
  fees: sale.fees,
  shipping: sale.shipping,
  venue: sale.venue,
  sold_note: sale.soldNote,
});

export const rowWriteAfterSale = (row: CollectionRow, quantity: number): RowWrite => ({
  clientId: row.clientId,
  itemId: row.itemId,
  variant: row.variant,
  condition: row.condition,
  quantity,
});

export const rowWriteFromSale = (sale: SaleRecord, clientId: string): RowWrite => ({
  clientId,
  itemId: sale.itemId,
  variant: sale.variant,
  condition: sale.condition,
  language: sale.language,
  grade: sale.grade,
  quantity: sale.quantity,
  customValue: sale.customValue,
  customValueCurrency: sale.customValueCurrency,
  modifierPercent: sale.modifierPercent,
  purchasePrice: sale.purchasePrice,
  purchasePriceCurrency: sale.purchasePriceCurrency,
  purchaseDate: sale.purchaseDate,
  notes: sale.notes,
});

/** Null when a date or a currency isn't one. */
export function applySaleChanges(sale: SaleRecord, changes: SaleChanges): SaleRecord | null {
  const { soldPriceCurrency, purchasePriceCurrency, soldDate, purchaseDate } = changes;
  const isValid =
    (soldPriceCurrency === undefined || isCurrencyCode(soldPriceCurrency)) &&
    (purchasePriceCurrency == null || isCurrencyCode(purchasePriceCurrency)) &&
    (soldDate === undefined || isIsoCalendarDate(soldDate)) &&
    (purchaseDate == null || isIsoCalendarDate(purchaseDate));
  if (!isValid) return null;

  const edited = { ...sale };
  // A certificate belongs to one copy.
  if (Number.isFinite(changes.quantity))
    edited.quantity = sale.grade?.cert ? 1 : wholeCopies(changes.quantity);
  edited.soldPrice = amountOf(changes.soldPrice) ?? sale.soldPrice;
  if (soldPriceCurrency !== undefined) edited.soldPriceCurrency = soldPriceCurrency;
  if (soldDate !== undefined) edited.soldDate = soldDate;
  if (changes.fees !== undefined) edited.fees = amountOf(changes.fees);
  if (changes.shipping !== undefined) edited.shipping = amountOf(changes.shipping);
  if (changes.venue !== undefined) edited.venue = textOf(changes.venue);
  if (changes.soldNote !== undefined) edited.soldNote = textOf(changes.soldNote);
  if (changes.purchasePrice !== undefined || purchasePriceCurrency !== undefined) {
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

const PATCHED = {
  quantity: 'quantity',
  soldPrice: 'sold_price',
  soldPriceCurrency: 'sold_price_currency',
  soldDate: 'sold_date',
  fees: 'fees',
  shipping: 'shipping',
  venue: 'venue',
  soldNote: 'sold_note',
  purchaseDate: 'purchase_date',
  notes: 'notes',
} as const satisfies Partial<Record<keyof SaleRecord, keyof SalePatch>>;

/** The changed columns; price and currency of the purchase go together. */
export function salePatchOf(before: SaleRecord, after: SaleRecord): SalePatch {
  const fields = Object.keys(PATCHED) as (keyof typeof PATCHED)[];
  const patch: SalePatch = Object.fromEntries(
    fields.filter((field) => before[field] !== after[field]).map((field) => [PATCHED[field], after[field]]),
  );
  const { purchasePrice, purchasePriceCurrency } = after;
  if (before.purchasePrice !== purchasePrice || before.purchasePriceCurrency !== purchasePriceCurrency) {
    patch.purchase_price = purchasePrice;
    patch.purchase_price_currency = purchasePriceCurrency;
  }
  return patch;
}
