import type { ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { groupBy } from '@app/utils/groupBy';

type Groups = ReadonlyMap<ItemId, readonly AnalyticsRow[]>;

const known = new WeakMap<readonly AnalyticsRow[], Groups>();

/** Most analyses begin with this, and thousands of cards take a while: the same rows are grouped once for all. */
export function copiesByItem(rows: readonly AnalyticsRow[]): Groups {
  let groups = known.get(rows);
  if (!groups) known.set(rows, (groups = groupBy(rows, ({ itemId }) => itemId)));
  return groups;
}

/** The copies of an item that are alike. Most items have a single row, which needs no sorting out. */
export const splitCopies = (
  copies: readonly AnalyticsRow[],
  keyOf: (row: AnalyticsRow) => string,
): (readonly AnalyticsRow[])[] =>
  copies.length > 1 ? [...groupBy(copies, keyOf).values()] : copies.length ? [copies] : [];
