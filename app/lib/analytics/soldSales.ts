/** The sold log by month, by venue, and from the best to the worst sale. All money is in US dollars. */
import { isSealed, type CategoryId } from '@app/lib/catalog/regions';
import type { SaleRow } from '@app/lib/sales/saleRow';
import { SALE_VENUES, venueOf, type SaleVenue } from '@app/lib/sales/saleVenues';
import { compareText } from '@app/utils/compareText';
import { groupBy } from '@app/utils/groupBy';
import { sumOfKnown } from '@app/utils/sums';
import { bestAndWorst } from './costs';
import { ACTIVITY_MONTHS, lastMonths } from './months';

type Sales = readonly SaleRow[];

/**
 * With no category and product 'all' the very same array comes back, so callers that compare by
 * identity see no change; otherwise it is a new, filtered one. For 'cards' the right side of the
 * comparison is false, so rows pass for which isSealed is false; for 'sealed' it is true and the
 * test turns round.
 */
export const scopeSales = (
  rows: Sales,
  categoryId: CategoryId | null,
  product: 'all' | 'cards' | 'sealed',
): Sales =>
  categoryId === null && product === 'all'
    ? rows
    : rows.filter(
        (row) =>
          (categoryId === null || row.categoryId === categoryId) &&
          (product === 'all' || isSealed(row) === (product === 'sealed')),
      );

export interface MonthSales {
  month: string;
  sales: number;
  revenueUsd: number | null;
  profitUsd: number | null;
}

/** The last months up to this one, oldest first. */
export function salesByMonth(rows: Sales, now: number, months = ACTIVITY_MONTHS): MonthSales[] {
  // The first seven characters of the date are the key, so '2026-12-24' falls under '2026-12'. The
  // keys must have the same form as the months from lastMonths, or the lookup below finds nothing.
  const byMonth = groupBy(rows, ({ sale }) => sale.soldDate.slice(0, 7));
  // The list of months leads, not the groups: a month without sales still gets its row with 0
  // sales, and sales outside the span are left out.
  return lastMonths(now, months).map((month) => {
    const sales = byMonth.get(month) ?? [];
    return {
      month,
      sales: sales.length,
      revenueUsd: sumOfKnown(sales.map(({ revenueUsd }) => revenueUsd)),
      profitUsd: sumOfKnown(sales.map(({ profitUsd }) => profitUsd)),
    };
  });
}

export interface VenueSales {
  venue: SaleVenue | null;
  sales: number;
  /** The number of sales whose revenue is known. */
  rated: number;
  /**
   * 0 also when no revenue is known at all; rated tells the two cases apart.
   */
  revenueUsd: number;
  profitUsd: number | null;
}

/**
 * Sales without a venue rank one place behind the last known venue.
 */
const venuePlace = (venue: SaleVenue | null) =>
  venue === null ? SALE_VENUES.length : SALE_VENUES.indexOf(venue);

/**
 * More sales come first, then more revenue: with 3 sales each, a venue with 120 dollars stands
 * before one with 80. The fixed order of venues settles full ties.
 */
export const salesByVenue = (rows: Sales): VenueSales[] =>
  [...groupBy(rows, ({ sale }) => venueOf(sale.venue))]
    .map(([venue, sales]) => {
      const revenues = sales.map(({ revenueUsd }) => revenueUsd);
      return {
        venue,
        sales: sales.length,
        rated: revenues.filter((revenue) => revenue !== null).length,
        revenueUsd: sumOfKnown(revenues) ?? 0,
        profitUsd: sumOfKnown(sales.map(({ profitUsd }) => profitUsd)),
      };
    })
    .sort(
      (a, b) => b.sales - a.sales || b.revenueUsd - a.revenueUsd || venuePlace(a.venue) - venuePlace(b.venue),
    );

const TOP_SALES = 5;

/**
 * Sales of unknown profit are left out first, which is what permits the non-null assertions in the
 * comparison. The filter also makes a new array, so sorting in place leaves the caller's rows
 * alone. Equal profits are ordered by clientId, which keeps the result independent of the order of
 * the input.
 */
export const bestAndWorstSales = (rows: Sales, count = TOP_SALES) =>
  bestAndWorst(
    rows
      .filter(({ profitUsd }) => profitUsd !== null)
      .sort((a, b) => b.profitUsd! - a.profitUsd! || compareText(a.sale.clientId, b.sale.clientId)),
    count,
  );
