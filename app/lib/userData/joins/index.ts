/** Questions that need the user's data and the catalogue together. Answers come later, and nothing here writes. */
export { fetchAnalyticsRows, toAnalyticsRow, type RawAnalyticsRow } from './analyticsRows';
export { fetchDexCollectedSpecies, fetchMonthlyAdditions, type AdditionRow } from './collected';
export { rarityBucketOf, unitUsdOfGroupRow, type GroupRow } from './groups';
export { fetchListedCopies, type ListedCopies } from './listedCopies';
export { ALL_LISTS, fetchUserListValues, foldListValueRows } from './listValues';
export { fetchSaleRows, type SaleJoinRow } from './sales';
export {
  fetchMissingCards,
  fetchSetCards,
  fetchSetCollectedCounts,
  fetchSetCompletion,
  type SetCardRow,
  type SetCompletionRow,
} from './sets';
export type { AnalyticsRow, ListValueStats, ValueBasis, WatchlistAnalyticsRow, WindowPcts } from './types';
export { fetchAllWatchlistAnalyticsRows, fetchWatchlistAnalyticsRows } from './watchlistRows';
