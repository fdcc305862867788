import { useMemo, useState } from 'react';
import { useOwnedMap } from '@app/lib/userData/hooks';
import { getCollectedStats, type CollectedStats } from './counts';
import type { StatsRaritiesProps } from './types';

/** The screen's own counts, or else the header's. While a list loads anew, those of before stay; null before any. */
export function useStats({
  collectedStats,
  cardsArray,
  listKeys,
  keysReady = true,
}: StatsRaritiesProps): CollectedStats | null {
  const owned = useOwnedMap(!collectedStats);
  const fresh = useMemo(() => {
    if (collectedStats) return collectedStats;
    return cardsArray && listKeys && keysReady ? getCollectedStats(cardsArray, owned, listKeys) : null;
  }, [collectedStats, cardsArray, owned, listKeys, keysReady]);

  const [settled, settle] = useState(fresh);
  if (fresh && fresh !== settled) settle(fresh);
  return fresh ?? settled;
}
