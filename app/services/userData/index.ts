/** Every call of the backend on the user's own lists, copies, watchlists and sales. Each fails with `UserDataError`. */
import { supabase } from '@app/lib/supabase';
import type { ItemTable, ItemTableRows } from './types';
import type { KeysetPosition } from '@app/store/sync/cursor';
import * as lists from './lists';
import * as reads from './reads';
import type { Client } from './request';
import * as sales from './sales';
import * as users from './users';
import * as watchlists from './watchlists';

export { classifyError, toUserDataError, UserDataError, type UserDataErrorKind } from './errors';
export { WATCHLIST_COLUMNS } from './rows';
export type * from './types';

const bound =
  <Arguments extends unknown[], Result>(call: (client: Client, ...given: Arguments) => Promise<Result>) =>
  async (...given: Arguments): Promise<Result> =>
    call(await supabase(), ...given);

export const fetchItemPage = async <Table extends ItemTable>(
  table: Table,
  userId: string,
  since: string | null,
  after: KeysetPosition | null,
  limit?: number,
): Promise<ItemTableRows[Table][]> =>
  reads.fetchItemPage(await supabase(), table, userId, since, after, limit);
export const fetchItems = async <Table extends ItemTable>(
  table: Table,
  clientIds: readonly string[],
): Promise<ItemTableRows[Table][]> => reads.fetchItems(await supabase(), table, clientIds);
export const countLivingItems = bound(reads.countLivingItems);
export const fetchContainers = bound(reads.fetchContainers);
export const hasEverHadCollection = bound(reads.hasEverHadCollection);
export const fetchWatchlistRow = bound(reads.fetchWatchlistRow);

export const insertCollection = bound(lists.insertCollection);
export const createFirstCollection = bound(lists.createFirstCollection);
export const updateCollection = bound(lists.updateCollection);
export const softDeleteCollection = bound(lists.softDeleteCollection);
export const upsertCollectionItems = bound(lists.upsertCollectionItems);
export const moveCollectionItems = bound(lists.moveCollectionItems);

export const createWatchlistRpc = bound(watchlists.createWatchlistRpc);
export const renameWatchlistRow = bound(watchlists.renameWatchlistRow);
export const setWatchlistPrivateRow = bound(watchlists.setWatchlistPrivateRow);
export const setDefaultWatchlistRpc = bound(watchlists.setDefaultWatchlistRpc);
export const deleteWatchlistRpc = bound(watchlists.deleteWatchlistRpc);
export const insertWatchlistItems = bound(watchlists.insertWatchlistItems);
export const updateWatchlistItemVersion = bound(watchlists.updateWatchlistItemVersion);
export const removeWatchlistEntries = bound(watchlists.removeWatchlistEntries);
export const removeWatchlistItems = bound(watchlists.removeWatchlistItems);

export const sellCollectionItem = bound(sales.sellCollectionItem);
export const updateCollectionSale = bound(sales.updateCollectionSale);
export const returnCollectionSale = bound(sales.returnCollectionSale);
export const deleteCollectionSales = bound(sales.deleteCollectionSales);

export const setReviewOptedOut = bound(users.setReviewOptedOut);
