/*
 * Gives components answers joined from the user's copies and the catalogue, which reload by
 * themselves. Each hook takes a version of the user's data and one of the catalogue or its values,
 * and passes both to `useJoin` with the function that fetches. The ids go in as `about`, so
 * another set or list drops the old answer, whereas a moved version leaves it on show until the
 * next has come.
 */
import { useMemo } from 'react';
import { useAnyCatalogVersion, useAnyValuesVersion, useCatalogVersion } from '@app/lib/catalog/hooks';
import type { CategoryId } from '@app/lib/catalog/regions';
import { globalVersion } from '../changes';
import {
  fetchDexCollectedSpecies,
  fetchMissingCards,
  fetchMonthlyAdditions,
  fetchSetCards,
  fetchSetCollectedCounts,
  fetchSetCompletion,
  type AdditionRow,
  type SetCardRow,
  type SetCompletionRow,
} from '../joins';
import { useJoin, useUserDataVersion } from './join';
import { useNamed, useScopeMembershipVersion, useScopeVersion, type Reloadable } from './scope';

/**
 * Each empty answer is one shared object: a new one at each render would change an input of the
 * memo in `useNamed` and give callers a new result every time.
 */
const NO_COUNTS: ReadonlyMap<number, number> = new Map();
const NO_SPECIES: ReadonlySet<number> = new Set();
const NO_SETS: readonly SetCompletionRow[] = [];
const NO_IDS: readonly string[] = [];
const NO_CARDS: readonly SetCardRow[] = [];
const NO_ADDITIONS: readonly AdditionRow[] = [];

/** Set id → how many different cards of it the user owns. */
export function useSetCollectedCounts(
  categoryId: CategoryId,
): Reloadable<'counts', ReadonlyMap<number, number>> {
  // Different cards are counted, not copies, so the membership version is enough.
  const version = useUserDataVersion(() => globalVersion('ownedMembership'));
  const catalogVersion = useCatalogVersion(categoryId);
  const answer = useJoin({
    load: () => fetchSetCollectedCounts(categoryId),
    empty: NO_COUNTS,
    about: [categoryId],
    versions: [version, catalogVersion],
  });
  return useNamed('counts', answer);
}

interface DexCollected {
  species: ReadonlySet<number>;
  loading: boolean;
}

/** The national numbers of the species of which the user owns a card. */
export function useDexCollected(options: { enabled?: boolean; withLoading: true }): DexCollected;
export function useDexCollected(options?: { enabled?: boolean; withLoading?: false }): ReadonlySet<number>;
export function useDexCollected({
  enabled = true,
  withLoading = false,
}: { enabled?: boolean; withLoading?: boolean } = {}): DexCollected | ReadonlySet<number> {
  const version = useUserDataVersion(() => globalVersion('ownedMembership'));
  const catalogVersion = useAnyCatalogVersion();
  const { data: species, loading } = useJoin({
    load: fetchDexCollectedSpecies,
    empty: NO_SPECIES,
    about: [],
    versions: [version, catalogVersion],
    enabled,
  });
  // A disabled join stays loading for good, so `enabled &&` reports false for it. The memo stands
  // before the choice by `withLoading`, since hooks must run in the same order at each render.
  const answer = useMemo(() => ({ species, loading: enabled && loading }), [species, enabled, loading]);
  return withLoading ? answer : species;
}

/** One row for each set of which the list, or any list, holds a card. */
export function useSetCompletion(
  listId: string | null,
  categoryId: CategoryId | null,
): Reloadable<'sets', readonly SetCompletionRow[] | null> {
  const version = useScopeMembershipVersion(listId);
  const valuesVersion = useAnyValuesVersion();
  const answer = useJoin<readonly SetCompletionRow[] | null>({
    load: () => fetchSetCompletion(listId, categoryId),
    empty: NO_SETS,
    about: [listId, categoryId],
    versions: [version, valuesVersion],
  });
  return useNamed('sets', answer);
}

/** The set's cards that the list, or any list, lacks: the cheapest first. */
export function useMissingCards(
  setId: number | null,
  listId: string | null,
): Reloadable<'ids', readonly string[] | null> {
  const version = useScopeMembershipVersion(listId);
  const valuesVersion = useAnyValuesVersion();
  const answer = useJoin<readonly string[] | null>({
    // A null set doesn't get here: `enabled` is false then, and `useJoin` doesn't call `load`.
    load: () => fetchMissingCards(setId!, listId),
    empty: NO_IDS,
    about: [setId, listId],
    versions: [version, valuesVersion],
    enabled: setId !== null,
  });
  // Without a set nothing is on its way, so loading becomes false instead of staying true. The
  // spread makes a new object at each render, but `useNamed` compares its fields, so the result
  // stays the same.
  return useNamed('ids', { ...answer, loading: setId !== null && answer.loading });
}

/** The set's cards with their prices and the user's marks. */
export function useSetCards(setId: number | null): Reloadable<'cards', readonly SetCardRow[] | null> {
  // The rows carry the user's marks, so owned copies and watchlist membership both count.
  const version = useUserDataVersion(() => globalVersion('owned', 'watchlistMembership'));
  const valuesVersion = useAnyValuesVersion();
  const answer = useJoin<readonly SetCardRow[] | null>({
    load: () => fetchSetCards(setId!),
    empty: NO_CARDS,
    about: [setId],
    versions: [version, valuesVersion],
    enabled: setId !== null,
  });
  return useNamed('cards', { ...answer, loading: setId !== null && answer.loading });
}

/** How many copies were added at which time. */
export function useMonthlyAdditions(
  listId: string | null,
  { setId = null }: { setId?: number | null } = {},
): Reloadable<'entries', readonly AdditionRow[]> {
  // Follows the copies and not only membership, because quantities are summed: going from 1 to 3
  // copies changes the answer.
  const version = useScopeVersion(listId);
  const valuesVersion = useAnyValuesVersion();
  const answer = useJoin({
    load: (): Promise<readonly AdditionRow[]> => fetchMonthlyAdditions(listId, { setId }),
    empty: NO_ADDITIONS,
    about: [listId, setId],
    versions: [version, valuesVersion],
  });
  return useNamed('entries', answer);
}
