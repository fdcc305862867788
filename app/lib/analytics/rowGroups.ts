import type { ItemId } from '@app/lib/catalog/regions';
import type { AnalyticsRow } from '@app/lib/userData/joins';
import { groupBy } from '@app/utils/groupBy';

type Rows = readonly AnalyticsRow[];

/** Caches a result by the array of rows that it was made from, which may hold thousands of cards. */
export function oncePerRows<Value extends object>(make: (rows: Rows) => Value): (rows: Rows) => Value {
  const made = new WeakMap<Rows, Value>();
  return (rows) => {
    const known = made.get(rows);
    if (known) return known;
    const value = make(rows);
    made.set(rows, value);
    return value;
  };
}

/** Most analyses begin with this. */
export const copiesByItem = oncePerRows((rows): ReadonlyMap<ItemId, Rows> =>
  groupBy(rows, ({ itemId }) => itemId),
);

/** The copies of an item that are alike. Nearly always all of them are, which needs no sorting out. */
export function splitCopies(copies: Rows, keyOf: (row: AnalyticsRow) => string): Rows[] {
  if (!copies.length) return [];
  const key = keyOf(copies[0]!);
  return copies.every((row) => keyOf(row) === key) ? [copies] : [...groupBy(copies, keyOf).values()];
}
