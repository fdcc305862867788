/** Hooks that ask the catalogue one question each. */
import { useMemo } from 'react';
import { CATEGORY_IDS, type CategoryId } from '../regions';
import {
  fetchPokemonItems,
  getItemPrices,
  getSet,
  getSetItemIds,
  getSetsByIds,
  listArtistCounts,
  listSetsByCategory,
  type ArtistCount,
  type CatalogItem,
  type CatalogSet,
  type ProductType,
  type VariantPrice,
} from '../queries';
import { usePatientAnswer } from '@app/lib/query/answer';
import { useQuery } from '@app/lib/query';
import { useAnyCatalogVersion, useAnyValuesVersion, useCatalogVersion } from './status';

type Nothing = null | undefined;

// Shared empty values, whose identity stays the same, so that views don't render anew while they load.
const NONE: readonly never[] = [];
const NO_SETS: ReadonlyMap<number, CatalogSet> = new Map();

export function useItemPrices(id: unknown): { prices: readonly VariantPrice[]; loading: boolean } {
  const version = useAnyValuesVersion();
  const { data: prices, loading } = useQuery<readonly VariantPrice[]>(
    () => getItemPrices(id),
    NONE,
    [id],
    [id, version],
  );
  return { prices, loading };
}

/** Most screens of a set are opened from a list that has read it, and are drawn at once in their final shape. */
const knownSets = new Map<number, CatalogSet>();

function remember<Sets extends Iterable<CatalogSet>>(sets: Sets): Sets {
  for (const set of sets) knownSets.set(set.id, set);
  return sets;
}

/** A set that any screen has read is there at once, and is read again behind the scenes. */
export function useSet(id: number | Nothing): { set: CatalogSet | null; loading: boolean } {
  const version = useAnyCatalogVersion();
  const { data: set, loading } = useQuery(
    async () => {
      const found = id == null ? null : await getSet(id);
      if (found) remember([found]);
      return found;
    },
    (id != null && knownSets.get(id)) || null,
    [id],
    [id, version],
  );
  return { set, loading: loading && !set };
}

export function useSets(category: CategoryId): {
  sets: readonly CatalogSet[];
  byId: ReadonlyMap<number, CatalogSet>;
  loading: boolean;
} {
  const version = useCatalogVersion(category);
  const { data: sets, loading } = useQuery<readonly CatalogSet[]>(
    async () => remember(await listSetsByCategory(category)),
    NONE,
    [category],
    [category, version],
  );
  const byId = useMemo(() => new Map(sets.map((set) => [set.id, set])), [sets]);
  return { sets, byId, loading };
}

/** Sets that are here already stay visible while others are loaded. */
export function useSetsByIds(ids: readonly number[]): {
  sets: ReadonlyMap<number, CatalogSet>;
  loading: boolean;
} {
  const version = useAnyCatalogVersion();
  const distinct = [...new Set(ids)].sort((one, other) => one - other);
  const key = distinct.join();
  const { answer, isCurrent } = usePatientAnswer<ReadonlyMap<number, CatalogSet>>(
    () => getSetsByIds(distinct),
    NO_SETS,
    [key],
    [key, key && version],
  );
  return key && answer ? { sets: answer.data, loading: !isCurrent } : { sets: NO_SETS, loading: key !== '' };
}

/** In the order of their printed numbers. */
export function useSetItems(
  setId: number | Nothing,
  productType: ProductType,
): { ids: readonly string[]; loading: boolean } {
  const version = useAnyCatalogVersion();
  const { data: ids, loading } = useQuery<readonly string[]>(
    async () => (setId == null ? NONE : getSetItemIds(setId, productType)),
    NONE,
    [setId, productType],
    [setId, productType, version],
  );
  return { ids, loading };
}

export function useArtistCounts(): { rows: readonly ArtistCount[]; loading: boolean } {
  const version = useAnyCatalogVersion();
  const { data: rows, loading } = useQuery<readonly ArtistCount[]>(listArtistCounts, NONE, [], [version]);
  return { rows, loading };
}

export function usePokemonItems(dexId: string | Nothing): {
  byCategory: Readonly<Record<CategoryId, readonly CatalogItem[]>>;
  loading: boolean;
} {
  const version = useAnyValuesVersion();
  const { data: items, loading } = useQuery<readonly CatalogItem[]>(
    async () => (dexId ? fetchPokemonItems(dexId) : NONE),
    NONE,
    [dexId],
    [dexId, version],
  );
  const byCategory = useMemo(
    () =>
      Object.fromEntries(
        CATEGORY_IDS.map((category) => [category, items.filter(({ categoryId }) => categoryId === category)]),
      ) as unknown as Record<CategoryId, CatalogItem[]>,
    [items],
  );
  return { byCategory, loading };
}
