import { useState } from 'react';
import type { CategoryId } from '../regions';
import { searchItemIds } from '../search';
import { usePatientAnswer } from '@app/lib/query/answer';
import { useCatalogVersion, useCategoryReady } from './status';

interface Found {
  ids: readonly string[];
  query: string;
  category: CategoryId;
}

interface Search {
  ids: readonly string[];
  /** The text that the ids were found with. */
  committedQuery: string;
  loading: boolean;
}

const NO_IDS: readonly string[] = [];

/** Runs searches one after the other, and skips those that are stale before their turn. */
function createSearchQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return async <Result>(
    isWanted: () => boolean,
    task: () => Promise<Result>,
  ): Promise<Result | undefined> => {
    await last;
    if (!isWanted()) return undefined;
    const result = task();
    last = result.catch(() => {});
    return result;
  };
}

/** The old ids stay until those of a new text have come; those of another category don't. */
export function useSearch(
  query: string,
  { categoryId: category, productType }: { categoryId: CategoryId; productType?: number },
): Search {
  const version = useCatalogVersion(category);
  const isReady = useCategoryReady(category);
  const nothing: Found = { ids: NO_IDS, query, category };
  // Otherwise every letter of a fast typist would queue up, and all that the screen reads besides behind them.
  const [enqueue] = useState(createSearchQueue);
  const search = () => searchItemIds(query, { categoryId: category, productType });
  const { answer } = usePatientAnswer<Found>(
    async (isWanted) =>
      query.trim() ? { ...nothing, ids: (await enqueue(isWanted, search)) ?? NO_IDS } : nothing,
    nothing,
    [query, category],
    [query, category, productType, version, isReady],
  );
  const found = answer?.data;
  // Nothing was searched here yet: with its text, an empty list would read as a search that found nothing.
  if (found && found.category !== category) return { ids: NO_IDS, committedQuery: '', loading: true };
  const { ids, query: committedQuery } = found ?? { ids: NO_IDS, query: '' };
  return { ids, committedQuery, loading: committedQuery !== query };
}
