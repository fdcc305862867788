/*
 * Reads the current backend state behind a set of keys and returns a lookup from key to unit. Item
 * keys are grouped by table and fetched by client id, one table after another; containers are
 * fetched together, and only when needed. Both fill one map, which the returned function consults
 * later without further requests.
 */
import { COPY, SALE_TERMS, WATCHED_VERSION } from '@app/lib/userData/details';
import { fetchContainers, fetchItems, type ItemTable, type ItemTableRows } from '@app/services/userData';
import { containerKey, parseItemKey, rowItemKey, WATCHLIST_DEFAULT_KEY, type WriteKey } from '../keys';
import { ITEM_TABLES } from '../types';
import { unitOf, type Unit } from './units';

const TABLE_OF = { c: 'collection_items', w: 'watchlist', s: 'collection_sales' } as const;

/** The units as the backend has them now, with as few requests as there are tables. */
export async function readUnits(userId: string, keys: readonly WriteKey[]): Promise<(key: WriteKey) => Unit> {
  const values = new Map<WriteKey, unknown>();
  const items = keys.flatMap((key) => parseItemKey(key) ?? []);
  for (const table of ITEM_TABLES) {
    const ids = new Set(items.filter(({ kind }) => TABLE_OF[kind] === table).map(({ clientId }) => clientId));
    const rows = ids.size > 0 ? await fetchItems(table, [...ids]) : [];
    // A deleted row leaves no value, so its key looks the same as one that the backend never had.
    for (const row of rows) if (row.deleted_at === null) values.set(rowItemKey(table, row), itemOf(row));
  }
  // Keys that don't parse as items are missing from items: with three keys and two items, 2 < 3,
  // and the containers are read.
  if (items.length < keys.length) await readContainers(userId, values);
  return (key) => unitOf(key, values.get(key));
}

function itemOf(row: ItemTableRows[ItemTable]): unknown {
  const itemId = String(row.item_id);
  if ('watchlist_id' in row) return { itemId, ...WATCHED_VERSION.read(row) };
  // Only rows with a sale date get the sale terms; spreading false adds nothing.
  return { itemId, ...COPY.read(row), ...('sold_date' in row && SALE_TERMS.read(row)) };
}

async function readContainers(userId: string, values: Map<WriteKey, unknown>): Promise<void> {
  const { collections, watchlists } = await fetchContainers(userId);
  for (const { id, name, description, image, is_public } of collections) {
    const list = { name, description: description ?? '', image: image ?? '', isPrivate: !is_public };
    values.set(containerKey('c', String(id)), list);
  }
  for (const { id, name, is_public, is_default } of watchlists) {
    // Null stays null, since negating it would turn an unset visibility into private.
    const isPrivate = is_public === null ? null : !is_public;
    values.set(containerKey('w', String(id)), { name, isPrivate });
    if (is_default) values.set(WATCHLIST_DEFAULT_KEY, String(id));
  }
}
