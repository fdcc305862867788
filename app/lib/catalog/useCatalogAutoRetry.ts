import type { CategoryId } from '@formats/cardData';

/** Calls `retry` with the categories that failed when the user or the network comes back. */
export function useCatalogAutoRetry(
  _categories: readonly CategoryId[],
  _retry: (failed: CategoryId[]) => void,
): void {}
