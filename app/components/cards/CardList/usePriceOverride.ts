import { useMemo } from 'react';
import { useWatchlistAnalyticsRows } from '@app/lib/userData/joinHooks';
import { versionTotals } from '@app/lib/userData/watchlistAnalytics';
import type { PriceOverride } from '@app/lib/sheets/filter';
import type { CardsFlatListProps } from './types';

interface Inputs extends Pick<CardsFlatListProps, 'foreignHoldings' | 'watchlistId'> {
  /** Working out what a watchlist's versions are worth takes a while: only where something depends on it. */
  isWanted: boolean;
}

/** The worth of the list's items where it isn't the catalogue's price: other collectors' copies and watched versions. */
export function usePriceOverride({ foreignHoldings, watchlistId, isWanted }: Inputs): PriceOverride {
  const ofWatchlist = watchlistId !== undefined && !foreignHoldings;
  const { rows, loading } = useWatchlistAnalyticsRows(watchlistId ?? null, {
    enabled: ofWatchlist && isWanted,
  });
  return useMemo(() => {
    if (foreignHoldings)
      return new Map([...foreignHoldings].map(([id, { valueUsd }]) => [String(id), valueUsd]));
    if (!ofWatchlist) return undefined;
    return loading || !rows ? null : versionTotals(rows);
  }, [foreignHoldings, ofWatchlist, loading, rows]);
}
