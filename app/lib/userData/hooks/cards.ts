/*
 * Gives components the user's cards, rows and counts as cached snapshots. A hook passes
 * useCachedSnapshot a question, made of a key, a version and a read, together with a fallback. The
 * version has to cover whatever the read looks at, so its reach differs: one item in one list, an
 * item, a list, or global counters.
 */
import {
  cellVersion,
  getOwned,
  getOwnedMap,
  globalVersion,
  itemVersion,
  listMembershipVersion,
  listVersion,
  type OwnedEntry,
  type OwnedMap,
} from '../changes';
import {
  getCardCountsInList,
  getItemRows,
  getListCount,
  getListGradeSets,
  getListItemIds,
  getListVariantSets,
  getRow,
  getWatchedItemCount,
  type GradeSets,
} from '../reads';
import type { CollectionRow, VariantCounts } from '../records';
import { about, useCachedSnapshot, type Question } from './snapshots';

type Id = string | null | undefined;

export interface UserDataCounts {
  lists: number;
  /** Different cards that the user owns. */
  cards: number;
  watched: number;
}

/**
 * Constants, because a literal inside a hook would be a new object at every render. They are
 * shared between callers, so nobody may write to them.
 */
const NO_IDS: readonly string[] = [];
const NO_ROWS: readonly CollectionRow[] = [];
const NO_LISTS: ReadonlyMap<string, VariantCounts> = new Map();
const NO_ITEMS: ReadonlyMap<string, readonly CollectionRow[]> = new Map();
const NO_GRADES: GradeSets = Object.freeze({ graded: new Set<string>(), raw: new Set<string>() });
const NO_VARIANTS: ReadonlyMap<string, ReadonlySet<string>> = new Map();
const NOTHING_OWNED: OwnedMap = new Map();
const NO_COUNTS: UserDataCounts = { lists: 0, cards: 0, watched: 0 };

/**
 * For questions whose ids don't tell which list or item to follow, or that span several items: a
 * change to any cell counts.
 */
const anyRowVersion = () => globalVersion('cells');

/** In ascending order. */
export const useListItemIds = (listId: Id): readonly string[] =>
  useCachedSnapshot(about('listIds', listId, listMembershipVersion, getListItemIds), NO_IDS);

/** Undefined when the list holds no copy of the item. */
export const useListCardCounts = (listId: Id, itemId: string): VariantCounts | undefined =>
  useCachedSnapshot(
    about(
      `cell:${itemId}`,
      listId,
      (list) => cellVersion(list, itemId),
      (list) => getCardCountsInList(list, itemId),
    ),
    undefined,
  );

/**
 * While not enabled, the id is replaced by null instead of leaving out the call, since hooks must
 * run in the same order at every render.
 */
export const useListGradeSets = (listId: Id, enabled: boolean): GradeSets =>
  useCachedSnapshot(about('gradeSets', enabled ? listId : null, listVersion, getListGradeSets), NO_GRADES);

export const useListVariantSets = (listId: Id, enabled: boolean): ReadonlyMap<string, ReadonlySet<string>> =>
  useCachedSnapshot(
    about('variantSets', enabled ? listId : null, listVersion, getListVariantSets),
    NO_VARIANTS,
  );

/** List id → the item's copies there, by printing. */
export const useCardLists = (itemId: string): ReadonlyMap<string, VariantCounts> =>
  useCachedSnapshot(
    about('cardLists', itemId, itemVersion, (id) => countByList(getItemRows(id))),
    NO_LISTS,
  );

/** The item's rows in every list. */
export const useCardRows = (itemId: string): readonly CollectionRow[] =>
  useCachedSnapshot(about('cardRows', itemId, itemVersion, getItemRows), NO_ROWS);

/**
 * The fallback is undefined, which becomes null here, so callers meet one kind of nothing.
 */
export const useRow = (clientId: Id): CollectionRow | null =>
  useCachedSnapshot(about('row', clientId, anyRowVersion, getRow), undefined) ?? null;

/**
 * The order of the ids is part of the key: a,b and b,a are two questions. Each id asked for gets
 * an entry in the map.
 */
export const useItemsRows = (itemIds: readonly string[]): ReadonlyMap<string, readonly CollectionRow[]> =>
  useCachedSnapshot(
    {
      key: `itemsRows:${itemIds.join()}`,
      version: anyRowVersion,
      read: () => new Map(itemIds.map((itemId) => [itemId, getItemRows(itemId)])),
    },
    NO_ITEMS,
  );

/** Undefined when the user owns no copy. */
export const useOwned = (itemId: string): OwnedEntry | undefined =>
  useCachedSnapshot(about('owned', itemId, itemVersion, getOwned), undefined);

const ownedMap: Question<OwnedMap> = {
  key: 'ownedMap',
  version: () => globalVersion('owned'),
  read: getOwnedMap,
};

export const useOwnedMap = (enabled = true): OwnedMap =>
  useCachedSnapshot(enabled ? ownedMap : null, NOTHING_OWNED);

const counts: Question<UserDataCounts> = {
  key: 'counts',
  version: () => globalVersion('listSet', 'ownedMembership', 'watchlistMembership'),
  // Hands back the previous object when all three numbers are equal, for example after one card
  // came and another went, so its identity shows whether a count changed. On the first read
  // previous is undefined, so the new object is returned.
  read(previous) {
    const now = { lists: getListCount(), cards: getOwnedMap().size, watched: getWatchedItemCount() };
    const same =
      previous?.lists === now.lists && previous.cards === now.cards && previous.watched === now.watched;
    return same ? previous : now;
  },
};

export const useUserDataCounts = (): UserDataCounts => useCachedSnapshot(counts, NO_COUNTS);

/**
 * Adds up quantities by list and printing. Rows of 2 and 1 copies of "h" in list A and 1 of "rh"
 * in list B give A → { h: 3 } and B → { rh: 1 }.
 */
function countByList(rows: readonly CollectionRow[]): ReadonlyMap<string, VariantCounts> {
  const lists = new Map<string, VariantCounts>();
  for (const { listId, variant, quantity } of rows) {
    const counts = lists.get(listId) ?? {};
    counts[variant] = (counts[variant] ?? 0) + quantity;
    lists.set(listId, counts);
  }
  return lists;
}
