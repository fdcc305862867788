/**
 * A sale while it is entered or corrected. Numbers stay as they were typed until it is saved. Price, fees and shipping
 * are for all copies together and in one currency; the purchase price is for one copy and has its own.
 */
import type { SaleChanges, SellData } from '@app/actions/collectionActions';
import {
  amountOf,
  noteOf,
  purchaseForm,
  purchaseKeys,
  validateFixed,
  type PurchaseForm,
  type ValueError,
} from '@app/components/entry/entryForm';
import { amountText } from '@app/lib/prices/money';
import { saleMoney, type SaleMoney } from '@app/lib/sales/saleMoney';
import {
  isCurrencyCode,
  isIsoCalendarDate,
  NO_PURCHASE,
  type PurchaseFields,
} from '@app/lib/userData/fields';
import type { CollectionRow } from '@app/lib/userData/records';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import type { ToUsd } from '@app/lib/userData/valuation';

export interface SaleForm extends PurchaseForm {
  quantity: number;
  priceText: string;
  /** The currency of the price, the fees and the shipping. */
  currency: string;
  feesText: string;
  shippingText: string;
  /** The venue as stored, since another version of the app may know more venues. */
  venue: string | null;
  soldDate: string;
  noteText: string;
}

export type PriceError = ValueError | 'priceRequired';

export interface SaleErrors {
  price: PriceError | null;
  fees: ValueError | null;
  shipping: ValueError | null;
  purchase: ValueError | null;
  /** A currency or a date makes no sense. */
  invalid: boolean;
}

export const NO_SALE_ERRORS: Readonly<SaleErrors> = Object.freeze({
  price: null,
  fees: null,
  shipping: null,
  purchase: null,
  invalid: false,
});

/** A certificate belongs to one copy. */
export const saleQtyLocked = ({ grade }: Pick<CollectionRow, 'grade'>): boolean => Boolean(grade?.cert);

interface Defaults {
  displayCurrency: string;
  today: string;
}

/** The form starts with all copies of the entry, sold today. */
export const initialSellForm = (row: CollectionRow, { displayCurrency, today }: Defaults): SaleForm => ({
  quantity: saleQtyLocked(row) ? 1 : row.quantity,
  priceText: '',
  currency: displayCurrency,
  feesText: '',
  shippingText: '',
  venue: null,
  soldDate: today,
  noteText: '',
  // The copies take along what is known of their purchase.
  ...purchaseForm(NO_PURCHASE, displayCurrency),
});

export const initialEditForm = (sale: SaleRecord, displayCurrency: string): SaleForm => ({
  quantity: sale.quantity,
  priceText: amountText(sale.soldPrice),
  currency: sale.soldPriceCurrency,
  feesText: amountText(sale.fees),
  shippingText: amountText(sale.shipping),
  venue: sale.venue,
  soldDate: sale.soldDate,
  noteText: sale.soldNote ?? '',
  ...purchaseForm(sale, displayCurrency),
});

export const validateSalePrice = (text: string): PriceError | null =>
  text.trim() ? validateFixed(text) : 'priceRequired';

/** The purchase can be changed only in a recorded sale. */
export function saleFormErrors(form: SaleForm, { purchase }: { purchase: boolean }): SaleErrors {
  const { purchaseText, purchaseCurrency, purchaseDate } = form;
  const isPurchaseInvalid =
    (amountOf(purchaseText) !== null && !isCurrencyCode(purchaseCurrency)) ||
    (purchaseDate !== null && !isIsoCalendarDate(purchaseDate));
  return {
    price: validateSalePrice(form.priceText),
    fees: validateFixed(form.feesText),
    shipping: validateFixed(form.shippingText),
    purchase: purchase ? validateFixed(purchaseText) : null,
    invalid:
      !isCurrencyCode(form.currency) || !isIsoCalendarDate(form.soldDate) || (purchase && isPurchaseInvalid),
  };
}

export const hasSaleErrors = (errors: SaleErrors): boolean => Object.values(errors).some(Boolean);

const termsOf = (form: SaleForm) => ({
  // The form was found valid, so there is a price.
  soldPrice: amountOf(form.priceText)!,
  soldPriceCurrency: form.currency,
  soldDate: form.soldDate,
  fees: amountOf(form.feesText),
  shipping: amountOf(form.shippingText),
  venue: form.venue,
  soldNote: noteOf(form.noteText),
});

/** The form must have been found valid. */
export const buildSellData = (form: SaleForm, row: CollectionRow): SellData => ({
  rowClientId: row.clientId,
  quantity: saleQtyLocked(row) ? 1 : Math.min(form.quantity, row.quantity),
  ...termsOf(form),
});

/** Only the fields that the user has changed. The form must have been found valid. */
export function buildSaleChanges(form: SaleForm, before: SaleRecord): SaleChanges {
  const terms = { quantity: saleQtyLocked(before) ? 1 : form.quantity, ...termsOf(form) };
  const changed = Object.entries(terms).filter(
    ([field, value]) => before[field as keyof SaleRecord] !== value,
  );
  return { ...Object.fromEntries(changed), ...purchaseKeys(form, before) };
}

/** ISO dates can be compared as texts. */
export const isFutureDate = (date: string, today: string): boolean => isIsoCalendarDate(date) && date > today;

/** The proceeds, cost and profit of the sale in US dollars. Without a price only the cost is known. */
export function saleSummary(
  form: SaleForm,
  quantity: number,
  paid: Pick<PurchaseFields, 'purchasePrice' | 'purchasePriceCurrency'>,
  toUsd: ToUsd,
): Pick<SaleMoney, 'costUsd' | 'netUsd' | 'profitUsd'> {
  const soldPrice = amountOf(form.priceText) ?? 0;
  const sale = { ...termsOf(form), soldPrice, ...paid, quantity, purchaseDate: null, acquiredAt: null };
  const { costUsd, netUsd, profitUsd } = saleMoney(sale, toUsd);
  const isPriced = amountOf(form.priceText) !== null;
  return { costUsd, netUsd: isPriced ? netUsd : null, profitUsd: isPriced ? profitUsd : null };
}
