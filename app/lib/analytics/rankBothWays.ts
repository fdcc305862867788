import { rankMovers, type LeastPrices, type MoverItem, type PriceChangeRow } from '@formats/movers';

/** The largest rises and the largest falls in percent; equal ones in the order of their ids. */
export function rankBothWays(
  rows: readonly PriceChangeRow[],
  limit: number,
  excluded?: ReadonlySet<number> | null,
  least?: LeastPrices,
): { gainers: MoverItem[]; losers: MoverItem[] } {
  const byId = [...rows].sort((a, b) => a.itemId - b.itemId);
  const movers = rankMovers(byId, Infinity, excluded, least);
  return {
    gainers: movers.filter(({ changePct }) => changePct > 0).slice(0, limit),
    losers: movers.filter(({ changePct }) => changePct < 0).slice(0, limit),
  };
}
