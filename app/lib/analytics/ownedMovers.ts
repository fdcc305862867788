/** How the prices of the user's cards have changed. All money is in US dollars. */
import type { ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow, WindowPcts } from '@app/lib/userData/joins';
import { rankBothWays } from './rankBothWays';
import { copiesByItem } from './rowGroups';

export const ITEM_MILESTONES = [100, 500, 1000] as const;
const MILESTONES_SHOWN = 5;

type Rows = readonly AnalyticsRow[];

/** Prices of slabs don't move with the market price. */
const moves = ({ inCatalog, grader }: AnalyticsRow) => inCatalog && grader === null;

/** One row an item: its price and changes are the same in all of them. */
const movingItems = (rows: Rows): AnalyticsRow[] =>
  [...copiesByItem(rows).values()].flatMap((copies) => copies.find(moves) ?? []);

export const rankOwnedMovers = (
  rows: Rows,
  window: keyof WindowPcts,
  limit: number,
  illiquid?: ReadonlySet<ItemId>,
) =>
  rankBothWays(
    movingItems(rows).map((row) => ({
      itemId: row.itemId,
      current: row.headlineUsd,
      change: row.pct[window],
    })),
    limit,
    illiquid,
  );

/** Whether anything is known of the window: "nothing moved" and "nobody knows" are different answers. */
export const hasMoveData = (rows: Rows, window: keyof WindowPcts): boolean =>
  rows.some((row) => moves(row) && row.pct[window] !== null);

export interface ItemMilestone {
  itemId: ItemId;
  /** The highest round price that the card has passed. */
  threshold: number;
  currentPrice: number;
}

/** The user's cards that have passed a round price within the last seven days. */
export const itemMilestones = (rows: Rows, limit = MILESTONES_SHOWN): ItemMilestone[] =>
  movingItems(rows)
    .flatMap(({ itemId, headlineUsd: currentPrice, pct }): ItemMilestone[] => {
      const change = pct['7d'];
      if (currentPrice === null || change === null || change <= 0) return [];
      const before = currentPrice / (1 + change / 100);
      const threshold = ITEM_MILESTONES.findLast((price) => before < price && price <= currentPrice);
      return threshold === undefined ? [] : [{ itemId, threshold, currentPrice }];
    })
    .sort((a, b) => b.threshold - a.threshold || b.currentPrice - a.currentPrice)
    .slice(0, limit);
