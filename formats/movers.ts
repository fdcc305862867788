/** Which prices count as movers, and in which order. Changes are in percent, all else in US dollars. */

export interface MoverItem {
  itemId: number;
  price: number;
  prevPrice: number;
  changePct: number;
  absChange: number;
}

export interface PriceChangeRow {
  itemId: number;
  current: number | null;
  change: number | null;
}

/** The smallest change, up or down. */
export const MOVER_MIN_PCT = 5;
/** In US dollars. For cheaper items a change in percent means nothing. */
export const MOVER_MIN_PRICE = 10;

/** The least that an item must cost now, and have cost before, to count as a mover. */
export interface LeastPrices {
  now: number;
  before: number;
}
const OF_THE_MARKET: LeastPrices = { now: MOVER_MIN_PRICE, before: 1 };

const cents = (amount: number) => Math.round(amount * 100) / 100;
const previousPrice = (price: number, pct: number) => (pct === -100 ? 0 : price / (1 + pct / 100));

export function toMoverItem(itemId: number, price: number, changePct: number): MoverItem {
  const before = previousPrice(price, changePct);
  return { itemId, price, prevPrice: cents(before), changePct, absChange: cents(price - before) };
}

const isMover = (price: number, pct: number, least: LeastPrices) =>
  previousPrice(price, pct) >= least.before && price >= least.now && Math.abs(pct) >= MOVER_MIN_PCT;

/** The largest changes in percent first; equal ones in the order they came in. */
export const rankMovers = (
  rows: readonly PriceChangeRow[],
  limit: number,
  excluded?: ReadonlySet<number> | null,
  least = OF_THE_MARKET,
): MoverItem[] =>
  rows
    .flatMap(({ itemId, current, change }) =>
      current !== null && change !== null && !excluded?.has(itemId) && isMover(current, change, least)
        ? [toMoverItem(itemId, current, change)]
        : [],
    )
    .sort((a, b) => Math.abs(b.changePct) - Math.abs(a.changePct))
    .slice(0, limit);
