/*
 * Hooks that bring the community statistics into React: the index of one or several categories,
 * the scores to sort a card list by, and a filter for rare cards. The sort hook collects the
 * categories of the listed cards and hands them to the hook for several indexes, which asks the
 * shared store for their files. An index belongs to its store entry, so memoised results keep
 * their identity until a file changes. The rarity filter works apart from this, on a cache that
 * components share.
 */
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { useCatalogVersion } from '@app/lib/catalog/hooks';
import { listCardRarities, type CatalogListKey } from '@app/lib/catalog/queries';
import type { CategoryId } from '@app/lib/catalog/regions';
import { COMMUNITY_SORTS, type CardSortOrder } from '@app/lib/catalog/sortOrders';
import { useIndexFile } from '@app/lib/market/hooks';
import { recordErrorOnce } from '@app/utils/logs';
import { communityStore } from './files';
import { communityIndexOf, communityScore, isRareOrAbove, type CommunityIndex } from './ranking';

export function useCommunityIndex(category: CategoryId | null): {
  index: CommunityIndex | null;
  loading: boolean;
  /** True when there is no index because it couldn't be fetched. */
  error: boolean;
  retry: () => void;
} {
  const { entry, loading, error, retry } = useIndexFile(communityStore, category);
  const index = communityIndexOf(entry);
  return useMemo(() => ({ index, loading, error, retry }), [index, loading, error, retry]);
}

const NO_INDEXES: ReadonlyMap<CategoryId, CommunityIndex> = new Map();

/** The indexes of several categories. They are settled once each has an index or has been tried. */
export function useCommunityIndexes(categories: readonly CategoryId[]): {
  indexes: ReadonlyMap<CategoryId, CommunityIndex>;
  settled: boolean;
} {
  // Sorted and without duplicates, so [7, 3, 3] and [3, 7] both give "3,7" and a new array with
  // the same content restarts nothing.
  const key = [...new Set(categories)].sort((one, other) => one - other).join();
  // The empty key is caught first, because splitting it would give one empty text and thus
  // category 0.
  const distinct = useMemo(() => (key ? key.split(',').map((id) => Number(id) as CategoryId) : []), [key]);
  // A text that changes whenever one of the files does.
  const files = useSyncExternalStore(communityStore.subscribe, () =>
    distinct
      .map((category) => {
        // The snapshot has to be plain text: React compares snapshots by identity, and a new array
        // each time would render without end.
        const entry = communityStore.peek(category);
        return entry && `${entry.versionLabel}@${entry.fetchedAt}`;
      })
      .join(),
  );
  const [tried, setTried] = useState<{ key: string; ids: readonly CategoryId[] }>({ key: '', ids: [] });
  useEffect(() => {
    let isWanted = true;
    for (const category of distinct) {
      const settle = () =>
        isWanted && setTried((known) => ({ key, ids: [...(known.key === key ? known.ids : []), category] }));
      // Given for success and failure alike, so a file that can't be fetched doesn't hold up the
      // list forever.
      void communityStore.ensure(category).then(settle, settle);
    }
    return () => void (isWanted = false);
  }, [key, distinct]);

  const indexes = useMemo(() => {
    // Named only as a dependency: `peek` reads the store directly, so the map is rebuilt when this
    // text changes.
    void files;
    if (!distinct.length) return NO_INDEXES;
    return new Map(
      distinct.flatMap((category): [CategoryId, CommunityIndex][] => {
        const index = communityIndexOf(communityStore.peek(category));
        return index ? [[category, index]] : [];
      }),
    );
  }, [distinct, files]);
  // Right after a change of categories the state still holds the former ids, hence the check of
  // the key.
  const isTried = (category: CategoryId) => tried.key === key && tried.ids.includes(category);
  return { indexes, settled: distinct.every((category) => indexes.has(category) || isTried(category)) };
}

const NO_CATEGORIES: readonly CategoryId[] = [];

/**
 * The scores by which a card list is sorted when its order is that of other collectors. The list waits until they are
 * ready.
 */
export function useCommunitySort(
  sortOrder: CardSortOrder,
  keys: ReadonlyMap<string, CatalogListKey>,
  ids: readonly string[],
): { ready: boolean; scoreOf?: (id: string) => number | null } {
  const metric = COMMUNITY_SORTS[sortOrder];
  const categories = useMemo(
    () => (metric ? [...new Set(ids.flatMap((id) => keys.get(id)?.categoryId ?? []))] : NO_CATEGORIES),
    [metric, ids, keys],
  );
  const { indexes, settled } = useCommunityIndexes(categories);
  return useMemo(() => {
    if (!metric) return { ready: true };
    const scoreOf = (id: string) => {
      const key = keys.get(id);
      return key ? communityScore(indexes.get(key.categoryId), key.id, metric) : null;
    };
    // A category whose file failed counts as settled, and its cards then score null.
    return { ready: settled, scoreOf };
  }, [metric, settled, keys, indexes]);
}

type Keep = (itemId: number) => boolean;

interface RareCards {
  version: number;
  building: Promise<Keep>;
  keep?: Keep;
}

/** Cached by category, and made anew when its cards change. */
const rareCards = new Map<CategoryId, RareCards>();

/**
 * Callers with the same version share one promise, even while it is pending; another version
 * replaces the entry at once.
 */
function buildRareCards(category: CategoryId, version: number): Promise<Keep> {
  const known = rareCards.get(category);
  if (known?.version === version) return known.building;
  const building = listCardRarities(category).then((cards) => {
    const ids = new Set(cards.filter(({ rarity }) => isRareOrAbove(rarity)).map(({ id }) => id));
    // `entry` is declared further down, but this callback runs only after that.
    return (entry.keep = (itemId: number) => ids.has(itemId));
  });
  const entry: RareCards = { version, building };
  rareCards.set(category, entry);
  // A failure is forgotten so that the next call tries again; the comparison spares an entry that
  // another version has put in its place.
  building.catch(() => {
    if (rareCards.get(category) === entry) rareCards.delete(category);
  });
  return building;
}

const NOTHING: Keep = () => false;

/** Tells cards of rarity rare or above from all others; null until it can. */
export function useRareCardKeep(category: CategoryId | null): Keep | null {
  // A hook can't be skipped, so some category is passed even for null; the result then goes
  // unused.
  const version = useCatalogVersion(category ?? 3);
  const [built, setBuilt] = useState<{ category: CategoryId; keep: Keep }>();
  useEffect(() => {
    if (category === null) return;
    let isWanted = true;
    void buildRareCards(category, version)
      .catch((error) => {
        // After a failure the filter keeps nothing, instead of leaving callers waiting on null.
        recordErrorOnce(error);
        return NOTHING;
      })
      .then((keep) => isWanted && setBuilt({ category, keep }));
    return () => void (isWanted = false);
  }, [category, version]);
  if (category === null) return null;
  const ready = rareCards.get(category);
  if (ready?.version === version && ready.keep) return ready.keep;
  // After a catalogue change the former filter of the same category serves until the new one is
  // built.
  return built?.category === category ? built.keep : null;
}
