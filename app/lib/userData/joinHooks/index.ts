/** For components: the user's data together with the catalogue, and whether that data is theirs and complete. */
export {
  useDexCollected,
  useMissingCards,
  useMonthlyAdditions,
  useSetCards,
  useSetCollectedCounts,
  useSetCompletion,
} from './progress';
export { useSessionPending, useSyncedUserId, useUserDataReady } from './readiness';
export { useSaleRows } from './sales';
export type { Reloadable } from './scope';
export {
  useAllWatchlistAnalyticsRows,
  useAnalyticsRows,
  useListValues,
  useWatchlistAnalyticsRows,
} from './values';
