import { isIsoCalendarDate } from '@app/lib/userData/fields';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import type { ToUsd } from '@app/lib/userData/valuation';

/** A recorded sale, or one that is being entered. */
export type SaleMoneyInput = Pick<
  SaleRecord,
  | 'quantity'
  | 'soldPrice'
  | 'soldPriceCurrency'
  | 'fees'
  | 'shipping'
  | 'purchasePrice'
  | 'purchasePriceCurrency'
  | 'purchaseDate'
  | 'acquiredAt'
  | 'soldDate'
>;

/** In US dollars; null where a price or a currency's rate isn't known. */
export interface SaleMoney {
  revenueUsd: number | null;
  feesUsd: number | null;
  shippingUsd: number | null;
  netUsd: number | null;
  costUsd: number | null;
  profitUsd: number | null;
  holdDays: number | null;
}

export function saleMoney(sale: SaleMoneyInput, toUsd: ToUsd): SaleMoney {
  const sold = (amount: number | null) => toUsd(amount ?? 0, sale.soldPriceCurrency);
  const [revenueUsd, feesUsd, shippingUsd] = [sold(sale.soldPrice), sold(sale.fees), sold(sale.shipping)];
  const netUsd = minus(minus(revenueUsd, feesUsd), shippingUsd);
  const paid = sale.purchasePrice === null ? null : toUsd(sale.purchasePrice, sale.purchasePriceCurrency);
  const costUsd = paid === null ? null : paid * sale.quantity;
  return {
    revenueUsd,
    feesUsd,
    shippingUsd,
    netUsd,
    costUsd,
    profitUsd: minus(netUsd, costUsd),
    holdDays: holdDaysOf(sale.soldDate, sale.purchaseDate, sale.acquiredAt),
  };
}

const minus = (a: number | null, b: number | null): number | null =>
  a === null || b === null ? null : a - b;

/**
 * For how many days the copies were held: from the purchase, or else from the day on which they came into the
 * collection.
 */
export function holdDaysOf(
  soldDate: string | null,
  purchaseDate: string | null,
  acquiredAt: string | null,
): number | null {
  const sold = dayNumber(soldDate);
  const start = dayNumber(purchaseDate ?? (acquiredAt === null ? null : localDay(acquiredAt)));
  return sold === null || start === null || sold < start ? null : sold - start;
}

const DAY = 86_400_000;

const dayNumber = (date: string | null): number | null =>
  isIsoCalendarDate(date) ? Date.parse(`${date}T00:00:00Z`) / DAY : null;

/** The day that the device's calendar showed. */
function localDay(time: string): string | null {
  const moment = new Date(time);
  if (Number.isNaN(moment.getTime())) return null;
  const two = (part: number) => String(part).padStart(2, '0');
  return `${moment.getFullYear()}-${two(moment.getMonth() + 1)}-${two(moment.getDate())}`;
}
