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
import { useSnapshot, type Question } from './snapshots';

type Id = string | null | undefined;

export interface UserDataCounts {
  lists: number;
  /** Different cards that the user owns. */
  cards: number;
  watched: number;
}

const NO_IDS: readonly string[] = [];
const NO_ROWS: readonly CollectionRow[] = [];
const NO_LISTS: ReadonlyMap<string, VariantCounts> = new Map();
const NO_ITEMS: ReadonlyMap<string, readonly CollectionRow[]> = new Map();
const NO_GRADES: GradeSets = Object.freeze({ graded: new Set<string>(), raw: new Set<string>() });
const NO_VARIANTS: ReadonlyMap<string, ReadonlySet<string>> = new Map();
const NOTHING_OWNED: OwnedMap = new Map();
const NO_COUNTS: UserDataCounts = { lists: 0, cards: 0, watched: 0 };

/** In ascending order. */
export const useListItemIds = (listId: Id): readonly string[] =>
  useSnapshot(
    listId
      ? {
          key: `listIds:${listId}`,
          version: () => listMembershipVersion(listId),
          read: () => getListItemIds(listId),
        }
      : null,
    NO_IDS,
  );

/** Undefined when the list holds no copy of the item. */
export const useListCardCounts = (listId: Id, itemId: string): VariantCounts | undefined =>
  useSnapshot(
    listId
      ? {
          key: `cell:${listId}|${itemId}`,
          version: () => cellVersion(listId, itemId),
          read: () => getCardCountsInList(listId, itemId),
        }
      : null,
    undefined,
  );

export const useListGradeSets = (listId: Id, enabled: boolean): GradeSets =>
  useSnapshot(
    listId && enabled
      ? {
          key: `gradeSets:${listId}`,
          version: () => listVersion(listId),
          read: () => getListGradeSets(listId),
        }
      : null,
    NO_GRADES,
  );

export const useListVariantSets = (listId: Id, enabled: boolean): ReadonlyMap<string, ReadonlySet<string>> =>
  useSnapshot(
    listId && enabled
      ? {
          key: `variantSets:${listId}`,
          version: () => listVersion(listId),
          read: () => getListVariantSets(listId),
        }
      : null,
    NO_VARIANTS,
  );

/** List id → the item's copies there, by printing. */
export const useCardLists = (itemId: string): ReadonlyMap<string, VariantCounts> =>
  useSnapshot(
    {
      key: `cardLists:${itemId}`,
      version: () => itemVersion(itemId),
      read: () => countByList(getItemRows(itemId)),
    },
    NO_LISTS,
  );

/** The item's rows in every list. */
export const useCardRows = (itemId: string): readonly CollectionRow[] =>
  useSnapshot(
    { key: `cardRows:${itemId}`, version: () => itemVersion(itemId), read: () => getItemRows(itemId) },
    NO_ROWS,
  );

export const useRow = (clientId: Id): CollectionRow | null =>
  useSnapshot(
    clientId
      ? {
          key: `row:${clientId}`,
          version: () => globalVersion('cells'),
          read: () => getRow(clientId) ?? null,
        }
      : null,
    null,
  );

export const useItemsRows = (itemIds: readonly string[]): ReadonlyMap<string, readonly CollectionRow[]> =>
  useSnapshot(
    {
      key: `itemsRows:${itemIds.join()}`,
      version: () => globalVersion('cells'),
      read: () => new Map(itemIds.map((itemId) => [itemId, getItemRows(itemId)])),
    },
    NO_ITEMS,
  );

/** Undefined when the user owns no copy. */
export const useOwned = (itemId: string): OwnedEntry | undefined =>
  useSnapshot(
    { key: `owned:${itemId}`, version: () => itemVersion(itemId), read: () => getOwned(itemId) },
    undefined,
  );

const ownedMap: Question<OwnedMap> = {
  key: 'ownedMap',
  version: () => globalVersion('owned'),
  read: getOwnedMap,
};

export const useOwnedMap = (enabled = true): OwnedMap =>
  useSnapshot(enabled ? ownedMap : null, NOTHING_OWNED);

const counts: Question<UserDataCounts> = {
  key: 'counts',
  version: () => globalVersion('listSet', 'ownedMembership', 'watchlistMembership'),
  read(previous) {
    const now = { lists: getListCount(), cards: getOwnedMap().size, watched: getWatchedItemCount() };
    const same =
      previous?.lists === now.lists && previous.cards === now.cards && previous.watched === now.watched;
    return same ? previous : now;
  },
};

export const useUserDataCounts = (): UserDataCounts => useSnapshot(counts, NO_COUNTS);

function countByList(rows: readonly CollectionRow[]): ReadonlyMap<string, VariantCounts> {
  const lists = new Map<string, VariantCounts>();
  for (const { listId, variant, quantity } of rows) {
    const counts = lists.get(listId) ?? {};
    counts[variant] = (counts[variant] ?? 0) + quantity;
    lists.set(listId, counts);
  }
  return lists;
}
