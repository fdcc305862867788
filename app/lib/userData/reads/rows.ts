import { groupBy } from '@app/utils/groupBy';
import type { Parameters } from '@platform/sqlite';
import { countCopies } from '../countCopies';
import { openUserDataDb } from '../db';
import { COPY } from '../details';
import type { Condition } from '../fields';
import { plainRowsOf } from '../plainRows';
import type { CardCounts, CollectionRow, VariantCounts } from '../records';
import type { StoredRow } from '../storedRows';
import { all, first, idList } from './query';

const ROW_COLS = `client_id, collection_id, item_id, ${COPY.columns.join(', ')}, id, created_at, updated_at`;

export const toRowValue = (row: StoredRow): CollectionRow => ({
  clientId: row.client_id,
  listId: String(row.collection_id),
  itemId: String(row.item_id),
  ...COPY.read(row),
  id: row.id,
  createdAt: row.created_at,
  updatedAt: row.updated_at,
});

export function getRow(clientId: string): CollectionRow | undefined {
  return rows('client_id = ?', [clientId])[0];
}

export function getCardRows(listId: string, itemId: string): CollectionRow[] {
  return rows('collection_id = ? AND item_id = ? ORDER BY local_id', [Number(listId), Number(itemId)]);
}

/** The rows of a list by item; of all its items when none are named. */
export function getCardsRows(
  listId: string,
  itemIds?: readonly string[] | null,
): ReadonlyMap<string, CollectionRow[]> {
  const order = 'ORDER BY item_id, local_id';
  const found = itemIds
    ? rows(`collection_id = ? AND item_id IN (SELECT value FROM json_each(?)) ${order}`, [
        Number(listId),
        idList(itemIds),
      ])
    : rows(`collection_id = ? ${order}`, [Number(listId)]);
  return groupBy(found, ({ itemId }) => itemId);
}

/** The item's rows in every list. */
export function getItemRows(itemId: string): CollectionRow[] {
  return rows('item_id = ? ORDER BY collection_id, local_id', [Number(itemId)]);
}

/** The plain row, without any detail of its own, to which copies are added by a tap. */
export function findPlainRow(
  listId: string,
  itemId: string,
  variant: string,
  condition: Condition | null,
  language: string | null,
): CollectionRow | undefined {
  return plainRowsOf(getCardRows(listId, itemId), condition, language).get(variant);
}

/** When the backend first had the row; this is when its copies count as acquired. */
export function getRowAcquiredAt(clientId: string): string | null {
  const row = first<{ created_at: string | null }>(
    'SELECT created_at FROM collection_items WHERE client_id = ?',
    [clientId],
  );
  return row?.created_at ?? null;
}

export function getListCards(listId: string): CardCounts {
  const database = openUserDataDb();
  return database ? countCopies(database, 'collection_id = ?', [Number(listId)]) : new Map();
}

/** Undefined when the list holds no copy of the item. */
export function getCardCountsInList(listId: string, itemId: string): VariantCounts | undefined {
  const counted = all<{ variant: string; q: number }>(
    'SELECT variant, SUM(quantity) AS q FROM collection_items WHERE collection_id = ? AND item_id = ? GROUP BY variant',
    [Number(listId), Number(itemId)],
  );
  return counted.length ? Object.fromEntries(counted.map(({ variant, q }) => [variant, q])) : undefined;
}

export interface GradeSets {
  graded: ReadonlySet<string>;
  raw: ReadonlySet<string>;
}

/** The list's items with graded copies and those with raw ones; some have both. */
export function getListGradeSets(listId: string): GradeSets {
  const items = all<{ item_id: number; g: number; r: number }>(
    `SELECT item_id, MAX(grading_company IS NOT NULL) AS g, MAX(grading_company IS NULL) AS r
     FROM collection_items WHERE collection_id = ? GROUP BY item_id`,
    [Number(listId)],
  );
  const idsWhere = (kind: 'g' | 'r') =>
    new Set(items.filter((item) => item[kind]).map(({ item_id }) => String(item_id)));
  return { graded: idsWhere('g'), raw: idsWhere('r') };
}

/** Item id → the codes of its printings in the list. */
export function getListVariantSets(listId: string): ReadonlyMap<string, ReadonlySet<string>> {
  const found = all<{ item_id: number; variant: string }>(
    'SELECT DISTINCT item_id, variant FROM collection_items WHERE collection_id = ?',
    [Number(listId)],
  );
  const sets = new Map<string, Set<string>>();
  for (const { item_id, variant } of found) {
    const id = String(item_id);
    const codes = sets.get(id) ?? new Set();
    codes.add(variant);
    sets.set(id, codes);
  }
  return sets;
}

/** In ascending order. */
export function getListItemIds(listId: string): string[] {
  return all<{ item_id: number }>(
    'SELECT DISTINCT item_id FROM collection_items WHERE collection_id = ? ORDER BY item_id',
    [Number(listId)],
  ).map(({ item_id }) => String(item_id));
}

const rows = (condition: string, parameters: Parameters): CollectionRow[] =>
  all<StoredRow>(`SELECT ${ROW_COLS} FROM collection_items WHERE ${condition}`, parameters).map(toRowValue);
