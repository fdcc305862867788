import { isSealed } from '@app/lib/catalog/regions';
import type { SaleRow } from './saleRow';

/** Sums are in US dollars, over the sales whose money can be told in them. */
export interface SoldSummary {
  sales: number;
  cardsSold: number;
  sealedSold: number;
  /** Sales that the sums are made of. */
  rated: number;
  revenueUsd: number;
  feesUsd: number;
  shippingUsd: number;
  netUsd: number;
  /** Null when no profit is known. */
  profitUsd: number | null;
  profitSales: number;
  wins: number;
  breakEven: number;
  losses: number;
  winRate: number | null;
  avgHoldDays: number | null;
  /** Sales without a profit, since nobody wrote down what was paid. */
  noCost: number;
  /** Sales without a profit, since a currency has no rate. */
  noRate: number;
}

/** Half a cent: less than that is neither won nor lost. */
export const BREAK_EVEN_USD = 0.005;

export function soldSummary(rows: readonly SaleRow[]): SoldSummary {
  const sum = (of: readonly SaleRow[], value: (row: SaleRow) => number | null) =>
    of.reduce((total, row) => total + (value(row) ?? 0), 0);
  // The net is known exactly where revenue, fees and shipping are.
  const rated = rows.filter(({ netUsd }) => netUsd !== null);
  const profits = rated.filter(({ profitUsd }) => profitUsd !== null);
  const held = rows.filter(({ holdDays }) => holdDays !== null);
  const quantity = ({ sale }: SaleRow) => sale.quantity;

  const wins = profits.filter(({ profitUsd }) => profitUsd! >= BREAK_EVEN_USD).length;
  const losses = profits.filter(({ profitUsd }) => profitUsd! <= -BREAK_EVEN_USD).length;
  const noCost = rated.filter(
    ({ profitUsd, sale }) => profitUsd === null && sale.purchasePrice === null,
  ).length;
  return {
    sales: rows.length,
    cardsSold: sum(
      rows.filter((row) => !isSealed(row)),
      quantity,
    ),
    sealedSold: sum(rows.filter(isSealed), quantity),
    rated: rated.length,
    revenueUsd: sum(rated, ({ revenueUsd }) => revenueUsd),
    feesUsd: sum(rated, ({ feesUsd }) => feesUsd),
    shippingUsd: sum(rated, ({ shippingUsd }) => shippingUsd),
    netUsd: sum(rated, ({ netUsd }) => netUsd),
    profitUsd: profits.length ? sum(profits, ({ profitUsd }) => profitUsd) : null,
    profitSales: profits.length,
    wins,
    losses,
    breakEven: profits.length - wins - losses,
    winRate: profits.length ? wins / profits.length : null,
    avgHoldDays: held.length ? sum(held, ({ holdDays }) => holdDays) / held.length : null,
    noCost,
    noRate: rows.length - profits.length - noCost,
  };
}
