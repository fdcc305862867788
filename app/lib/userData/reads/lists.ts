/*
 * Reads the user's lists and the numbers of copies in them. Ids are integers in the tables and
 * strings outside, so each function converts them on the way in or out. Without a database the
 * results are undefined, empty or zero.
 */
import type { ListCounts, ListRecord } from '../records';
import { all, first } from './query';

interface StoredList {
  id: number;
  name: string;
  description: string;
  image: string;
  is_public: number;
  created_at_ms: number;
  updated_at_ms: number;
}

/**
 * Has to name the columns of `StoredList`, because the type given to a query isn't checked against
 * its SQL.
 */
const LIST_COLS = 'id, name, description, image, is_public, created_at_ms, updated_at_ms';

export const toListRecord = (list: StoredList): ListRecord => ({
  id: String(list.id),
  name: list.name,
  description: list.description,
  image: list.image,
  isPrivate: list.is_public === 0,
  createdAt: list.created_at_ms,
  updatedAt: list.updated_at_ms,
});

export function getList(listId: string): ListRecord | undefined {
  const list = first<StoredList>(`SELECT ${LIST_COLS} FROM collections WHERE id = ?`, [Number(listId)]);
  return list && toListRecord(list);
}

/** By ascending id, so lists that the backend doesn't know yet come first. */
export const getListRecords = (): ListRecord[] =>
  all<StoredList>(`SELECT ${LIST_COLS} FROM collections ORDER BY id`).map(toListRecord);

export const getListCount = (): number =>
  first<{ n: number }>('SELECT COUNT(*) AS n FROM collections')?.n ?? 0;

/** List id → the number of copies in it; empty lists are absent. */
export const getListTotals = (): ReadonlyMap<string, number> =>
  new Map(
    all<{ collection_id: number; total: number }>(
      'SELECT collection_id, SUM(quantity) AS total FROM collection_items GROUP BY collection_id',
    ).map(({ collection_id, total }) => [String(collection_id), total]),
  );

/**
 * `totalCount` adds up quantities, while `uniques` counts different items, whatever their
 * printings.
 */
export function getListCounts(listId: string): ListCounts {
  const counts: ListCounts = { totalCount: 0, uniques: 0, variantCounts: {} };
  // Printings and quantities come as two texts: grouping by printing takes SQLite twice as long.
  const found = first<{ uniques: number; variants: string; quantities: string }>(
    `SELECT COUNT(DISTINCT item_id) AS uniques, json_group_array(variant) AS variants,
       json_group_array(quantity) AS quantities
     FROM collection_items WHERE collection_id = ?`,
    [Number(listId)],
  );
  // An aggregate without GROUP BY gives a row even for an empty list, with 0 and two empty arrays,
  // so this is the case without a database.
  if (!found) return counts;
  const variants = JSON.parse(found.variants) as string[];
  const quantities = JSON.parse(found.quantities) as number[];
  // Both arrays are gathered from the same rows in one pass, so equal positions belong together.
  // Variants A, B, A with quantities 2, 1, 3 give a total of 6, with 5 of A and 1 of B.
  variants.forEach((variant, row) => {
    counts.totalCount += quantities[row]!;
    counts.variantCounts[variant] = (counts.variantCounts[variant] ?? 0) + quantities[row]!;
  });
  return { ...counts, uniques: found.uniques };
}
