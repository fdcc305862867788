import { openUserDataDb } from '../db';
import type { ListCounts, ListRecord } from '../records';
import { all, first, idList } from './query';

interface StoredList {
  id: number;
  name: string;
  description: string;
  image: string;
  is_public: number;
  created_at_ms: number;
  updated_at_ms: number;
}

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

/** The counts of the named lists, empty ones included; without names, of every list that holds something. */
export function getListCounts(listIds?: readonly string[]): ReadonlyMap<string, ListCounts> {
  const counts = new Map<string, ListCounts>();
  if (!openUserDataDb()) return counts;
  listIds?.forEach((listId) => counts.set(listId, { totalCount: 0, uniques: 0, variantCounts: {} }));
  // Printings and quantities come as two texts: grouping by printing as well takes SQLite twice as long.
  const found = all<{ collection_id: number; uniques: number; variants: string; quantities: string }>(
    `SELECT collection_id, COUNT(DISTINCT item_id) AS uniques, json_group_array(variant) AS variants,
       json_group_array(quantity) AS quantities
     FROM collection_items ${listIds ? 'WHERE collection_id IN (SELECT value FROM json_each(?))' : ''}
     GROUP BY collection_id`,
    listIds ? [idList(listIds)] : [],
  );
  for (const list of found) {
    const variants = JSON.parse(list.variants) as string[];
    const quantities = JSON.parse(list.quantities) as number[];
    const variantCounts: Record<string, number> = {};
    let totalCount = 0;
    variants.forEach((variant, row) => {
      totalCount += quantities[row]!;
      variantCounts[variant] = (variantCounts[variant] ?? 0) + quantities[row]!;
    });
    counts.set(String(list.collection_id), { totalCount, uniques: list.uniques, variantCounts });
  }
  return counts;
}
