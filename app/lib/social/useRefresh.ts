import { useState } from 'react';
import type { DiscoverRefresh } from './useDiscoverRead';

/** Pulling a screen down has each of its `parts` read anew, and lasts until all of them have settled. */
export function useRefresh(parts = 1) {
  const [{ token, pending }, setPull] = useState({ token: 0, pending: 0 });
  const [onSettled] = useState(
    () => (settled: number) =>
      setPull((pull) =>
        pull.token === settled ? { ...pull, pending: Math.max(0, pull.pending - 1) } : pull,
      ),
  );
  const refresh: DiscoverRefresh = { token, onSettled };
  return {
    refresh,
    refreshing: pending > 0,
    onRefresh: () => setPull({ token: token + 1, pending: parts }),
  };
}
