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
  const only = listIds ? 'WHERE collection_id IN (SELECT value FROM json_each(?))' : '';
  const parameters = listIds ? [idList(listIds)] : [];
  const variants = all<{ collection_id: number; variant: string; q: number }>(
    `SELECT collection_id, variant, SUM(quantity) AS q FROM collection_items ${only} GROUP BY collection_id, variant`,
    parameters,
  );
  const uniques = all<{ collection_id: number; u: number }>(
    `SELECT collection_id, COUNT(DISTINCT item_id) AS u FROM collection_items ${only} GROUP BY collection_id`,
    parameters,
  );

  const countsOf = (listId: string): ListCounts => {
    const known = counts.get(listId) ?? { totalCount: 0, uniques: 0, variantCounts: {} };
    counts.set(listId, known);
    return known;
  };
  listIds?.forEach(countsOf);
  for (const { collection_id, variant, q } of variants) {
    const list = countsOf(String(collection_id));
    list.totalCount += q;
    list.variantCounts[variant] = q;
  }
  for (const { collection_id, u } of uniques) countsOf(String(collection_id)).uniques = u;
  return counts;
}
