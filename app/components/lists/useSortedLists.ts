import { useMemo } from 'react';
import { sortLists } from '@app/lib/lists/ordering';
import { useListIndex, type IndexedList } from '@app/lib/userData/hooks';
import type { ListSortOrder } from '@app/store/slices/list';
import { isTempId } from '@app/store/sync/pending';

/** The user's lists. Among equals those that the backend hasn't numbered yet come last. */
export function useSortedLists(order: ListSortOrder): readonly IndexedList[] {
  const { ids, byId } = useListIndex();
  return useMemo(() => {
    const base = [...ids.filter((id) => !isTempId(id)), ...ids.filter(isTempId)];
    return sortLists(base, order, byId).map((id) => byId.get(id)!);
  }, [ids, byId, order]);
}
