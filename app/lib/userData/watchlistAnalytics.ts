/** The figures of watched versions on the watchlist screens. All money is in US dollars. */
import { compareText } from '@app/utils/compareText';
import type { WatchlistAnalyticsRow } from './joins';

export { ALL_WATCHLISTS_SCOPE_ID, watchlistScopeId } from './watchlistScopes';

type Rows = readonly WatchlistAnalyticsRow[];

interface Totals {
  listValueUsd: number;
  stillToBuyUsd: number;
  owned: number;
  total: number;
  unpriced: number;
}

export interface WatchlistTiles extends Totals {
  notInCatalog: number;
  /** Graded versions. */
  slabs: number;
}

export interface WatchlistTotals extends Totals {
  listId: string;
  /** Different items, however many versions. */
  cards: number;
}

interface CostPoint {
  count: number;
  spentUsd: number;
}

export interface CostCurve {
  points: CostPoint[];
  /** Round numbers on the way; the end itself is told by the total. */
  marks: CostPoint[];
  totalUsd: number;
  unpriced: number;
}

export type WatchlistSort = 'value' | 'toBuy' | 'complete' | 'cards' | 'name';

const MARKS = [5, 10, 25, 50, 100];

const noTotals = (): Totals => ({ listValueUsd: 0, stillToBuyUsd: 0, owned: 0, total: 0, unpriced: 0 });

function add(totals: Totals, { owned, unitUsd }: WatchlistAnalyticsRow): void {
  totals.total++;
  if (owned) totals.owned++;
  if (unitUsd === null) {
    totals.unpriced++;
    return;
  }
  totals.listValueUsd += unitUsd;
  if (!owned) totals.stillToBuyUsd += unitUsd;
}

export function watchlistTiles(rows: Rows): WatchlistTiles {
  const totals = noTotals();
  for (const row of rows) add(totals, row);
  return {
    ...totals,
    notInCatalog: rows.filter(({ inCatalog }) => !inCatalog).length,
    slabs: rows.filter(({ grader }) => grader !== null).length,
  };
}

/** A version counts on every watchlist that holds it. */
export function byWatchlist(rows: Rows): WatchlistTotals[] {
  const lists = new Map<string, { totals: Totals; items: Set<number> }>();
  for (const row of rows) {
    for (const listId of row.lists) {
      let list = lists.get(listId);
      if (!list) lists.set(listId, (list = { totals: noTotals(), items: new Set() }));
      add(list.totals, row);
      list.items.add(row.itemId);
    }
  }
  return [...lists].map(([listId, { totals, items }]) => ({ listId, ...totals, cards: items.size }));
}

export const isUnpricedList = ({ unpriced, total }: WatchlistTotals): boolean => unpriced === total;

/** Only watchlists with a name take part. */
export function sortByWatchlist(
  lists: readonly WatchlistTotals[],
  sort: WatchlistSort,
  names: ReadonlyMap<string, string>,
): WatchlistTotals[] {
  const nameOf = ({ listId }: WatchlistTotals) => names.get(listId)!.toLowerCase();
  return lists
    .filter(({ listId }) => names.has(listId))
    .sort(
      (a, b) => ORDERS[sort](a, b) || compareText(nameOf(a), nameOf(b)) || compareText(a.listId, b.listId),
    );
}

type Order = (a: WatchlistTotals, b: WatchlistTotals) => number;

const unpricedLast: Order = (a, b) => Number(isUnpricedList(a)) - Number(isUnpricedList(b));
const shareOwned = ({ owned, total }: WatchlistTotals) => (total ? owned / total : 0);

const ORDERS: Readonly<Record<WatchlistSort, Order>> = {
  value: (a, b) => unpricedLast(a, b) || b.listValueUsd - a.listValueUsd,
  toBuy: (a, b) => unpricedLast(a, b) || a.stillToBuyUsd - b.stillToBuyUsd,
  complete: (a, b) => shareOwned(b) - shareOwned(a),
  cards: (a, b) => b.cards - a.cards,
  name: () => 0,
};

/** The cost of buying the missing versions, the cheapest first. */
export function cheapestFirst(rows: Rows): CostCurve {
  const missing = rows.filter(({ owned }) => !owned).map(({ unitUsd }) => unitUsd);
  const prices = missing.filter((price) => price !== null).sort((a, b) => a - b);
  const points: CostPoint[] = [{ count: 0, spentUsd: 0 }];
  for (const price of prices)
    points.push({ count: points.length, spentUsd: points.at(-1)!.spentUsd + price });
  return {
    points,
    marks: MARKS.filter((count) => count < prices.length).map((count) => points[count]!),
    totalUsd: points.at(-1)!.spentUsd,
    unpriced: missing.length - prices.length,
  };
}

/** The versions that more than one watchlist holds, the dearest first. */
export const mergedRows = (rows: Rows): WatchlistAnalyticsRow[] =>
  rows
    .filter(({ lists }) => lists.length > 1)
    .sort(
      (a, b) =>
        Number(a.unitUsd === null) - Number(b.unitUsd === null) ||
        (b.unitUsd ?? 0) - (a.unitUsd ?? 0) ||
        a.itemId - b.itemId ||
        compareText(a.versionKey, b.versionKey),
    );

/** One row an item, its dearest ungraded one: graded prices don't move with the market price. */
export function dedupeMoverRows(rows: Rows): WatchlistAnalyticsRow[] {
  const best = new Map<number, WatchlistAnalyticsRow>();
  for (const row of rows) {
    if (row.grader !== null) continue;
    const known = best.get(row.itemId);
    if (!known || (row.unitUsd ?? -1) > (known.unitUsd ?? -1)) best.set(row.itemId, row);
  }
  return [...best.values()];
}

/** Item id → the value of its priced versions together; null when none is priced. */
export function versionTotals(rows: Rows): ReadonlyMap<string, number | null> {
  const totals = new Map<string, number | null>();
  for (const { itemId, unitUsd } of rows) {
    const id = String(itemId);
    const sum = totals.get(id) ?? null;
    totals.set(id, unitUsd === null ? sum : (sum ?? 0) + unitUsd);
  }
  return totals;
}
