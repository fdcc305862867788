/**
 * Every question that can be answered at once from the user's own data. Without a database the answers are empty.
 */
export type {
  CardCounts,
  CollectionRow,
  EntriesById,
  EntriesByItem,
  ListCounts,
  ListRecord,
  SyncState,
  VariantCounts,
  WatchlistEntry,
  WatchlistRecord,
} from '../records';
export { getList, getListCount, getListCounts, getListRecords, getListTotals, toListRecord } from './lists';
export {
  findPlainRow,
  getCardCountsInList,
  getCardRows,
  getCardsRows,
  getItemRows,
  getListCards,
  getListGradeSets,
  getListItemIds,
  getListVariantSets,
  getRow,
  getRowAcquiredAt,
  toRowValue,
  type GradeSets,
} from './rows';
export { getSale, getSales, hasSales } from './sales';
export { getSyncState, getTempIds, knownContainerIds } from './syncState';
export {
  getEntries,
  getEntry,
  getItemEntries,
  getWatchedBy,
  getWatchedItemCount,
  getWatchlist,
  getWatchlistItemCounts,
  getWatchlistItems,
  getWatchlists,
} from './watchlists';
