import { useMemo } from 'react';
import { useAnyValuesVersion } from '@app/lib/catalog/hooks';
import { useFxVersion } from '@app/lib/currency';
import { globalVersion, listVersion, watchlistVersion } from '../changes';
import {
  fetchAllWatchlistAnalyticsRows,
  fetchAnalyticsRows,
  fetchUserListValues,
  fetchWatchlistAnalyticsRows,
  type AnalyticsRow,
  type ListValueStats,
  type WatchlistAnalyticsRow,
} from '../joins';
import { useJoin, useUserDataVersion, type JoinAnswer } from './join';
import { useNamed, useScopeVersion, type Reloadable } from './scope';

const NO_VALUES: ReadonlyMap<string, ListValueStats> = new Map();
const NO_ROWS: readonly AnalyticsRow[] = [];
const NO_VERSIONS: readonly WatchlistAnalyticsRow[] = [];

/** The versions of the catalogue and the exchange rates, on which values depend besides the user's data. */
const usePriceVersions = () => [useAnyValuesVersion(), useFxVersion()];

/** The value of each of the lists; with "all", that of all lists together, under `ALL_LISTS`. */
export function useListValues(scope: 'all' | readonly string[]): {
  values: ReadonlyMap<string, ListValueStats>;
  loading: boolean;
  /** The values are those of all copies and prices that are on the device. */
  isSettled: boolean;
} {
  const version = useUserDataVersion(() =>
    scope === 'all' ? globalVersion('cells') : scope.map(listVersion).join(),
  );
  const {
    data: values,
    loading: isLoading,
    error,
    isSettled,
  } = useJoin({
    load: () => fetchUserListValues(scope),
    empty: NO_VALUES,
    // One list more or less leaves the others with their values.
    about: [scope === 'all'],
    versions: [version, scope === 'all' || scope.join(), ...usePriceVersions()],
  });
  const isComplete = scope === 'all' || scope.every((id) => values.has(id));
  const loading = isLoading || (!isComplete && !error);
  return useMemo(() => ({ values, loading, isSettled }), [values, loading, isSettled]);
}

/** The copies of the list, or of all lists, valued. The rows are null while there is no catalogue. */
export function useAnalyticsRows(
  listId: string | null,
  { enabled = true, setId = null }: { enabled?: boolean; setId?: number | null } = {},
): Reloadable<'rows', readonly AnalyticsRow[] | null> {
  const version = useScopeVersion(listId, enabled);
  const answer = useJoin<readonly AnalyticsRow[] | null>({
    load: () => fetchAnalyticsRows(listId, { setId }),
    empty: NO_ROWS,
    about: [listId, setId],
    versions: [version, ...usePriceVersions()],
    enabled,
  });
  return useNamed('rows', answer);
}

type WatchlistRows = readonly WatchlistAnalyticsRow[] | null;

export function useWatchlistAnalyticsRows(
  watchlistId: string | null,
  { enabled = true }: { enabled?: boolean } = {},
): Reloadable<'rows', WatchlistRows> {
  const on = enabled && watchlistId !== null;
  const version = useUserDataVersion(() =>
    on ? `${watchlistVersion(watchlistId)}:${globalVersion('cells')}` : 'off',
  );
  const answer = useWatchlistJoin(() => fetchWatchlistAnalyticsRows(watchlistId!), watchlistId, version, on);
  return useNamed('rows', answer);
}

/** Every watched version once, however many watchlists hold it. */
export function useAllWatchlistAnalyticsRows({ enabled = true }: { enabled?: boolean } = {}): Reloadable<
  'rows',
  WatchlistRows
> {
  const version = useUserDataVersion(() => (enabled ? globalVersion('watchlistItems', 'cells') : 'off'));
  const answer = useWatchlistJoin(fetchAllWatchlistAnalyticsRows, null, version, enabled);
  return useNamed('rows', answer);
}

const useWatchlistJoin = (
  load: () => Promise<WatchlistRows>,
  watchlistId: string | null,
  version: string,
  enabled: boolean,
): JoinAnswer<WatchlistRows> =>
  useJoin<WatchlistRows>({
    load,
    empty: NO_VERSIONS,
    about: [watchlistId],
    versions: [version, ...usePriceVersions()],
    enabled,
  });
