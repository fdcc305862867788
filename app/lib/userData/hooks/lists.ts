import { counters, globalVersion, listCounter, listJournalSince, listVersion } from '../changes';
import { PatchedMap } from '../patchedMap';
import {
  getCardCountsInList,
  getList,
  getListCards,
  getListCounts,
  getListRecords,
  getListTotals,
} from '../reads';
import type { CardCounts, ListCounts, ListRecord, VariantCounts } from '../records';
import { useCachedSnapshot, useCachedSnapshotPart, type Question } from './snapshots';

export interface IndexedList extends ListRecord {
  /** Counted when somebody first asks: most screens want no more than the names of the lists. */
  readonly counts: ListCounts;
}

/** All lists of the user. A list that a write didn't concern stays the same object. */
export interface ListIndex {
  /** By ascending id, so lists that the backend doesn't know yet come first. */
  ids: readonly string[];
  byId: ReadonlyMap<string, IndexedList>;
  /** The version at which each was read. */
  vers: ReadonlyMap<string, string>;
}

interface ListWithCards extends ListRecord {
  cards: CardCounts;
}

const NO_LISTS: ListIndex = { ids: [], byId: new Map(), vers: new Map() };
const NO_TOTALS: ReadonlyMap<string, number> = new Map();
const NO_CARDS: CardCounts = new Map();

const listIndex: Question<ListIndex> = {
  key: 'listIndex',
  version: () => globalVersion('listIndex'),
  read: refreshIndex,
};

export const useListIndex = (): ListIndex => useCachedSnapshot(listIndex, NO_LISTS);

export const useListMeta = (listId: string | null | undefined): IndexedList | undefined =>
  useCachedSnapshotPart(listId ? listIndex : null, ({ byId }) => byId.get(listId!), undefined);

const listTotals: Question<ReadonlyMap<string, number>> = {
  key: 'listTotals',
  version: () => globalVersion('cells'),
  read: getListTotals,
};

/** List id → the number of copies in it; empty lists are absent. This is far quicker than the counts of each. */
export const useListTotals = (enabled = true): ReadonlyMap<string, number> =>
  useCachedSnapshot(enabled ? listTotals : null, NO_TOTALS);

/** The list with everything in it. */
export const useListCards = (listId: string | null | undefined): ListWithCards | undefined =>
  useCachedSnapshotPart(listId ? listCards(listId) : null, ({ list }) => list, undefined);

/** The cards of several lists together. */
export const useListsCards = (listIds: readonly string[]): CardCounts =>
  useCachedSnapshot(
    {
      key: `listsCards:${listIds.join()}`,
      version: () => `${counters().epoch}:${listIds.map(listVersion).join('|')}`,
      read: () => sumCards(listIds.map(getListCards)),
    },
    NO_CARDS,
  );

function refreshIndex(previous: ListIndex | undefined): ListIndex {
  const lists = getListRecords();
  const isStale = ({ id }: ListRecord) => previous?.vers.get(id) !== listVersion(id);
  const ids = lists.map(({ id }) => id);
  return {
    ids: previous && sameIds(previous.ids, ids) ? previous.ids : ids,
    byId: new Map(
      lists.map((list) => [list.id, (!isStale(list) && previous?.byId.get(list.id)) || withCounts(list)]),
    ),
    vers: new Map(ids.map((id) => [id, listVersion(id)])),
  };
}

function withCounts(list: ListRecord): IndexedList {
  let counts: ListCounts | undefined;
  return {
    ...list,
    get counts() {
      return (counts ??= getListCounts(list.id));
    },
  };
}

const sameIds = (a: readonly string[], b: readonly string[]): boolean =>
  a.length === b.length && a.every((id, place) => id === b[place]);

interface ListCardsSnapshot {
  epoch: number;
  /** The list's change counter when it was read. */
  counter: number;
  list: (ListRecord & { cards: PatchedMap<VariantCounts> }) | undefined;
}

const listCards = (listId: string): Question<ListCardsSnapshot> => ({
  key: `listCards:${listId}`,
  version: () => listVersion(listId),
  read: (previous) => patchCards(listId, previous),
});

/** Reads only the cards that the list's journal names, where it goes back far enough. */
function patchCards(listId: string, previous: ListCardsSnapshot | undefined): ListCardsSnapshot {
  const { epoch } = counters();
  const counter = listCounter(listId);
  const list = getList(listId);
  if (!list) return { epoch, counter, list: undefined };

  const known = previous?.epoch === epoch ? previous.list?.cards : undefined;
  const changed = known ? listJournalSince(listId, previous!.counter) : null;
  const cards =
    known && changed
      ? known.patched(changed.map((itemId) => [itemId, getCardCountsInList(listId, itemId)]))
      : PatchedMap.of(getListCards(listId));
  return { epoch, counter, list: { ...list, cards } };
}

function sumCards(lists: readonly CardCounts[]): CardCounts {
  const sum = new Map<string, VariantCounts>();
  for (const [itemId, counts] of lists.flatMap((cards) => [...cards])) {
    const total = sum.get(itemId) ?? {};
    for (const [variant, quantity] of Object.entries(counts))
      total[variant] = (total[variant] ?? 0) + quantity;
    sum.set(itemId, total);
  }
  return sum;
}
