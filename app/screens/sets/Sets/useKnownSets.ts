import { useMemo } from 'react';
import { LAST_COLLECTED_KEY } from '@app/config/userData';
import { useSets } from '@app/lib/catalog/hooks';
import type { CatalogSet } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { SCHEMA_VERSION } from '@app/lib/catalog/db/schema';
import { useSetCollectedCounts } from '@app/lib/userData/joinHooks';
import { useAppState } from '@app/store/useAppState';
import { useLastAnswer } from './useLastAnswer';

const NO_SETS: readonly CatalogSet[] = [];

/**
 * A region's sets and how many cards of each the user has. Opening the databases takes a while, so the app begins with
 * what it showed last.
 */
export function useKnownSets(categoryId: CategoryId) {
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const { sets, loading } = useSets(categoryId);
  const { counts, loading: isCounting, error } = useSetCollectedCounts(categoryId);

  const region = `${SCHEMA_VERSION}/${categoryId}`;
  const known = useLastAnswer('sets.last', region, loading || sets.length === 0 ? undefined : sets);
  const entries = useMemo(() => (isCounting || error ? undefined : [...counts]), [isCounting, error, counts]);
  const collected = useLastAnswer(LAST_COLLECTED_KEY, `${region}/${uid}`, entries);
  return {
    sets: known ?? NO_SETS,
    collected: useMemo(() => new Map(collected), [collected]),
    loading: loading && !known,
  };
}
