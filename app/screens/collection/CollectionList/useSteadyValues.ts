import { useState } from 'react';
import { useListValues } from '@app/lib/userData/joinHooks';
import type { ListValueStats } from '@app/lib/userData/joins';

/** The worth of a list. When a new list gets its id from the backend, the last answer stays until the next one has come. */
export function useSteadyValues(listId: string) {
  const { values, loading, isSettled } = useListValues([listId]);
  const fresh = values.get(listId);
  const [last, setLast] = useState<ListValueStats | undefined>(fresh);
  if (fresh && fresh !== last) setLast(fresh);
  return { values: fresh ?? last, loading: loading && !last, isSettled: isSettled && !loading };
}
