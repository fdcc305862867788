/** The user's data for components: there at once, and drawn again only when what was asked for has changed. */
export {
  useCardLists,
  useCardRows,
  useItemsRows,
  useListCardCounts,
  useListGradeSets,
  useListItemIds,
  useListVariantSets,
  useOwned,
  useOwnedMap,
  useRow,
  useUserDataCounts,
  type UserDataCounts,
} from './cards';
export {
  useListCards,
  useListIndex,
  useListMeta,
  useListsCards,
  useListTotals,
  type IndexedList,
  type ListIndex,
} from './lists';
export { useHasSales, useSale } from './sales';
export { useSyncState } from './syncState';
export {
  useItemEntries,
  useMembershipInputs,
  useOfWatchlists,
  useWatchedBy,
  useWatchlist,
  useWatchlistEntries,
  useWatchlistItems,
  useWatchlists,
  type MembershipInputs,
} from './watchlists';
