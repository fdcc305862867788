/*
 * Turns changes to watchlists and their entries into database requests, and the answers back into
 * typed rows. Watchlist ids arrive as strings and become numbers just before they are sent. Nearly
 * every request goes through `ask`; the insert of entries looks at its errors itself, because a
 * conflict there is an expected outcome. Removing an entry only stamps `deleted_at`, so the update
 * of an entry and the removals both leave out rows where that column is already set.
 */
import { classifyError, fail } from './errors';
import { IDS_A_REQUEST } from './reads';
import { ask, inParts, now, rowGone, type Client } from './request';
import { ITEM_TABLE_COLUMNS, itemRows, listOf, theWatchlistRow, WATCHLIST_COLUMNS } from './rows';
import { WATCHED_VERSION } from '@app/lib/userData/details';
import type { WatchVersion } from '@app/lib/userData/fields';
import type { ServerWatchlistRow, ServerWatchRow, WatchEntryInput } from './types';

const WATCH_COLUMNS = ITEM_TABLE_COLUMNS.watchlist;

/** Sent again with the same client id, it returns the watchlist that exists already. */
export async function createWatchlistRpc(
  client: Client,
  name: string,
  makeDefault: boolean,
  isPublic = true,
  clientId?: string,
): Promise<ServerWatchlistRow> {
  // JSON leaves out keys that are undefined, so a public watchlist and a missing client id are
  // sent by omitting the parameter. Only a private watchlist sends `p_is_public`, as false.
  const { data, status } = await ask(
    client
      .rpc('create_watchlist', {
        p_name: name,
        p_make_default: makeDefault,
        p_is_public: isPublic ? undefined : false,
        p_client_id: clientId,
      })
      .select(WATCHLIST_COLUMNS)
      .single(),
  );
  return theWatchlistRow(data, status);
}

export const renameWatchlistRow = (client: Client, watchlistId: string, name: string) =>
  updateWatchlist(client, watchlistId, { name });

export const setWatchlistPrivateRow = (client: Client, watchlistId: string, isPrivate: boolean) =>
  updateWatchlist(client, watchlistId, { is_public: !isPrivate });

async function updateWatchlist(
  client: Client,
  id: string,
  patch: { name: string } | { is_public: boolean },
): Promise<ServerWatchlistRow> {
  // With `single()` an id that matches no row is answered with an error, not with an empty result.
  const { data, status } = await ask(
    client.from('watchlists').update(patch).eq('id', Number(id)).select(WATCHLIST_COLUMNS).single(),
  );
  return theWatchlistRow(data, status);
}

export async function setDefaultWatchlistRpc(client: Client, watchlistId: string | null): Promise<void> {
  // Null is kept apart because `Number(null)` is 0, which would be sent as an id.
  const id = watchlistId === null ? null : Number(watchlistId);
  await ask(client.rpc('set_default_watchlist', { p_watchlist_id: id }));
}

export async function deleteWatchlistRpc(client: Client, watchlistId: string): Promise<void> {
  await ask(client.rpc('delete_watchlist', { p_watchlist_id: Number(watchlistId) }));
}

/** Versions that the watchlist already holds are named in `conflicted` and don't keep the others out. */
export async function insertWatchlistItems(
  client: Client,
  userId: string,
  watchlistId: string,
  entries: readonly WatchEntryInput[],
): Promise<{ rows: ServerWatchRow[]; conflicted: string[] }> {
  if (entries.length === 0) return { rows: [], conflicted: [] };
  // `clientId` and `itemId` are taken out first, so that `toColumns` gets only the fields of the
  // version.
  const inserted = entries.map(({ clientId, itemId, ...version }) => ({
    user_id: userId,
    watchlist_id: Number(watchlistId),
    item_id: itemId,
    client_id: clientId,
    ...WATCHED_VERSION.toColumns(version),
  }));
  const insert = (rows: typeof inserted) => client.from('watchlist').insert(rows).select(WATCH_COLUMNS);

  // One insert is all or nothing: a single conflict rejects the whole batch and leaves nothing
  // written. Only then are the rows sent one by one.
  const all = await insert(inserted);
  if (!all.error) return { rows: itemRows('watchlist', listOf(all.data, all.status)), conflicted: [] };
  if (classifyError(all.error, all.status) !== 'conflict') fail(all.error, all.status);

  const rows: ServerWatchRow[] = [];
  const conflicted: string[] = [];
  // With three entries of which the second exists already, the batch fails, three single inserts
  // follow, `rows` gets the first and third, and `conflicted` gets the second's client id. Each
  // insert stands alone, so rows written before a different failure stay in the table.
  for (const row of inserted) {
    const { data, error, status } = await insert([row]);
    if (!error) rows.push(...itemRows('watchlist', listOf(data, status)));
    else if (classifyError(error, status) === 'conflict') conflicted.push(row.client_id);
    else fail(error, status);
  }
  return { rows, conflicted };
}

export async function updateWatchlistItemVersion(
  client: Client,
  clientId: string,
  version: WatchVersion,
): Promise<ServerWatchRow> {
  const { data, status } = await ask(
    client
      .from('watchlist')
      .update(WATCHED_VERSION.toColumns(version))
      .eq('client_id', clientId)
      .is('deleted_at', null)
      .select(WATCH_COLUMNS),
  );
  // Without `single()`, an entry that is gone or marked as deleted gives an empty list, which
  // becomes the `rowGone` error below.
  const [row] = itemRows('watchlist', listOf(data, status));
  if (row) return row;
  throw rowGone('a watchlist entry was removed on another device', status);
}

export const removeWatchlistEntries = (client: Client, clientIds: readonly string[]) =>
  removeInChunks(clientIds, (chunk) => remove(client).in('client_id', chunk));

export const removeWatchlistItems = (client: Client, watchlistId: string, itemIds: readonly number[]) =>
  removeInChunks(itemIds, (chunk) =>
    remove(client).eq('watchlist_id', Number(watchlistId)).in('item_id', chunk),
  );

/**
 * The filter on null keeps the time of the first removal, and entries removed earlier are not
 * among the returned rows.
 */
const remove = (client: Client) =>
  client.from('watchlist').update({ deleted_at: now() }).is('deleted_at', null);

const removeInChunks = <Id>(
  ids: readonly Id[],
  removal: (chunk: readonly Id[]) => ReturnType<typeof remove>,
): Promise<ServerWatchRow[]> =>
  inParts(ids, IDS_A_REQUEST, async (chunk) => {
    // The select is added here, so the callers differ only in their filters and both return the
    // rows they removed.
    const { data, status } = await ask(removal(chunk).select(WATCH_COLUMNS));
    return itemRows('watchlist', listOf(data, status));
  });
