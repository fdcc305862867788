import type { Columns } from '@app/lib/supabase';
import { keysetOrFilter, lastPosition, PAGE_SIZE, type KeysetPosition } from '@app/store/sync/cursor';
import { fail } from './errors';
import { ask, inParts, type Client } from './request';
import {
  COLLECTION_COLUMNS,
  ITEM_TABLE_COLUMNS,
  itemRows,
  listOf,
  theCollectionRow,
  theWatchlistRow,
  WATCHLIST_COLUMNS,
} from './rows';
import type { ItemTable, ItemTableRows, ServerCollectionRow, ServerWatchlistRow } from './types';

/** The next page of rows in the order of their changes, tombstones of removed rows included. Empty at the end. */
export async function fetchItemPage<Table extends ItemTable>(
  client: Client,
  table: Table,
  userId: string,
  since: string | null,
  after: KeysetPosition | null,
  limit = PAGE_SIZE,
): Promise<ItemTableRows[Table][]> {
  for (let position = after; ;) {
    let query = client.from(table).select(ITEM_TABLE_COLUMNS[table]).eq('user_id', userId);
    // The position alone would do, but its filter makes the backend look through all that came before.
    const from = position?.updatedAt ?? since;
    if (from !== null) query = query.gte('updated_at', from);
    if (position) query = query.or(keysetOrFilter(position));
    const { data, status } = await ask(query.order('updated_at').order('id').limit(limit));
    const page = listOf(data, status) as ItemTableRows[Table][];
    const rows = itemRows(table, page);
    // A whole page that can't be used is not the end of the table.
    if (rows.length > 0 || page.length === 0) return rows;
    position = lastPosition(page);
  }
}

/** The most ids in one request, since more would make its address too long. */
export const IDS_A_REQUEST = 200;

/** These copies, entries or sales as the backend has them now, tombstones of removed ones included. */
export const fetchItems = <Table extends ItemTable>(
  client: Client,
  table: Table,
  clientIds: readonly string[],
): Promise<ItemTableRows[Table][]> =>
  inParts(clientIds, IDS_A_REQUEST, async (ids) => {
    const { data, status } = await ask(
      client.from(table).select(ITEM_TABLE_COLUMNS[table]).in('client_id', ids),
    );
    return itemRows(table, listOf(data, status));
  });

/** How many copies a list has, or entries a watchlist. */
export async function countLivingItems(
  client: Client,
  table: 'collection_items' | 'watchlist',
  containerId: string,
): Promise<number> {
  const column = table === 'watchlist' ? 'watchlist_id' : 'collection_id';
  const { count, error, status } = await client
    .from(table)
    .select('id', { count: 'exact', head: true })
    .eq(column, Number(containerId))
    .is('deleted_at', null);
  if (error) fail(error, status);
  return count ?? 0;
}

/** All lists and watchlists that aren't deleted. */
export async function fetchContainers(
  client: Client,
  userId: string,
): Promise<{ collections: ServerCollectionRow[]; watchlists: ServerWatchlistRow[] }> {
  return {
    collections: await fetchLive(client, 'collections', COLLECTION_COLUMNS, userId, theCollectionRow),
    watchlists: await fetchLive(client, 'watchlists', WATCHLIST_COLUMNS, userId, theWatchlistRow),
  };
}

/** Reads on until an empty page, since a backend may return fewer rows than it was asked for. */
async function fetchLive<Row extends { id: number }>(
  client: Client,
  table: 'collections' | 'watchlists',
  columns: Columns<'collections' | 'watchlists'>,
  userId: string,
  check: (row: unknown, status: number) => Row,
): Promise<Row[]> {
  const rows: Row[] = [];
  for (let last = 0; ;) {
    const { data, status } = await ask(
      client
        .from(table)
        .select(columns)
        .eq('user_id', userId)
        .is('deleted_at', null)
        .gt('id', last)
        .order('id')
        .limit(PAGE_SIZE),
    );
    const page = listOf(data, status).map((row) => check(row, status));
    if (page.length === 0) return rows;
    rows.push(...page);
    last = page.at(-1)!.id;
  }
}

/** Whether the user has ever had a list; deleted ones count. */
export async function hasEverHadCollection(client: Client, userId: string): Promise<boolean> {
  const { data, status } = await ask(client.from('collections').select('id').eq('user_id', userId).limit(1));
  return listOf(data, status).length > 0;
}

export async function fetchWatchlistRow(client: Client, id: string): Promise<ServerWatchlistRow | null> {
  const { data, status } = await ask(
    client
      .from('watchlists')
      .select(WATCHLIST_COLUMNS)
      .eq('id', Number(id))
      .is('deleted_at', null)
      .maybeSingle(),
  );
  return data === null ? null : theWatchlistRow(data, status);
}
