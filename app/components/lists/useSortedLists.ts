import { useMemo } from 'react';
import { isByTotal, sortLists } from '@app/lib/lists/ordering';
import { useListIndex, useListTotals, type IndexedList } from '@app/lib/userData/hooks';
import type { ListSortOrder } from '@app/store/slices/list';
import { isTempId } from '@app/store/sync/pending';

/** The user's lists, by age without an order. Those that the backend hasn't numbered yet come last among equals. */
export function useSortedLists(order?: ListSortOrder): readonly IndexedList[] {
  const { ids, byId } = useListIndex();
  const totals = useListTotals(order !== undefined && isByTotal(order));
  return useMemo(() => {
    const byAge = [...ids.filter((id) => !isTempId(id)), ...ids.filter(isTempId)];
    return (order ? sortLists(byAge, order, byId, totals) : byAge).map((id) => byId.get(id)!);
  }, [ids, byId, order, totals]);
}
