/** Filters, sorts and searches the ids that a screen gives its card list. */
import { useEffect, useMemo, useState } from 'react';
import { filterApply, type CardFilter, type ListKeys } from '@app/lib/cardFilter';
import { useCommunitySort } from '@app/lib/community/hooks';
import { toItemId } from '@app/lib/catalog/regions';
import { RELEVANCE_ORDER, sortCards, type CardSortOrder } from '@app/lib/catalog/sortCards';
import { VALUE_GROUP } from '@app/lib/cardFilter/valueRange';
import type { PriceOverride } from '@app/lib/sheets/filter';
import { useMembership } from './membership';
import { searchListIds } from './searchListIds';

type Ids = readonly string[];

/** A shared empty list, so that its identity never changes and nothing renders for it. */
export const EMPTY_IDS: Ids = [];
const NO_KEYS: ListKeys = new Map();

interface Inputs {
  sourceIds: Ids;
  keys: ListKeys;
  /** The keys are those of all source ids. */
  keysReady: boolean;
  filter: CardFilter;
  sortOrder: CardSortOrder;
  /** The question that the source ids answer, such as a searched text. */
  question?: unknown;
  /** The collection list that is shown. */
  gradeListId?: string;
  /** Trimmed and in small letters. */
  searchQuery: string;
  sourceLoading?: boolean;
  priceOverride?: PriceOverride;
}

export interface DisplayIds {
  /** Filtered and sorted, but not searched. */
  cardsArray: Ids;
  visibleCardIds: Ids;
  /** The filter and order that the shown ids were computed with. They lag a moment behind the user's choice. */
  shownFilter: CardFilter;
  shownOrder: CardSortOrder;
  shownQuestion: unknown;
  searchResults: Ids;
  searchActive: boolean;
  filterActive: boolean;
  /** The ids to show have been computed at least once. */
  hasComputed: boolean;
  /** Stays what it was while the source loads anew; nothing before it is first known. */
  shownCount?: number;
  reloading: boolean;
}

interface Computed extends Pick<Inputs, 'filter' | 'sortOrder' | 'question'> {
  ids: Ids;
  /** The inputs of the last computation. */
  source?: Ids;
  work?: () => Ids;
}

const isPriceOrder = (order: CardSortOrder) => order === 'priceasc' || order === 'pricedesc';

export const needsPrices = (order: CardSortOrder, filter: CardFilter) =>
  isPriceOrder(order) || VALUE_GROUP in filter;

/** The price function of an override: what it doesn't hold has no price. */
export const priceOf = (override: PriceOverride) =>
  override ? (id: string) => override.get(id) ?? null : undefined;

const areSame = (one: Ids, other: Ids) =>
  one.length === other.length && one.every((id, place) => id === other[place]);

export function useDisplayIds({
  sourceIds,
  keys,
  keysReady,
  filter,
  sortOrder,
  question,
  gradeListId,
  searchQuery,
  sourceLoading = false,
  priceOverride,
}: Inputs): DisplayIds {
  const filterActive = Object.keys(filter).length > 0;
  const needsKeys = filterActive || sortOrder !== RELEVANCE_ORDER;
  const usedKeys = needsKeys ? keys : NO_KEYS;
  const prices = needsPrices(sortOrder, filter) ? priceOverride : undefined;
  const membership = useMembership(filter, gradeListId);
  const community = useCommunitySort(sortOrder, usedKeys, sourceIds);

  /** Undefined while anything that the computation needs is still loading. */
  const work = useMemo(() => {
    const hasKeys =
      !needsKeys || keysReady || sourceIds.every((id) => usedKeys.has(id) || toItemId(id) === null);
    if (!hasKeys || prices === null || !community.ready) return undefined;
    const price = priceOf(prices);
    return () => {
      const passing = filterApply(sourceIds, filter, usedKeys, membership, price);
      return sortCards(
        passing,
        sortOrder,
        usedKeys,
        isPriceOrder(sortOrder) ? price : undefined,
        community.scoreOf,
      );
    };
  }, [sourceIds, needsKeys, usedKeys, keysReady, filter, sortOrder, membership, prices, community]);

  const [computed, setComputed] = useState<Computed>({ ids: EMPTY_IDS, filter, sortOrder, question });
  useEffect(() => {
    if (!work || work === computed.work) return;
    // The list is computed after the next frame, so that the user's tap is painted first.
    const frame = requestAnimationFrame(() => {
      const ids = work();
      const kept = areSame(ids, computed.ids) ? computed.ids : ids;
      setComputed({ ids: kept, source: sourceIds, work, filter, sortOrder, question });
    });
    return () => cancelAnimationFrame(frame);
  }, [work, computed, sourceIds, filter, sortOrder, question]);

  const cardsArray = computed.ids;
  const searchResults = useMemo(
    () => (searchQuery ? searchListIds(cardsArray, keys, searchQuery) : EMPTY_IDS),
    [cardsArray, keys, searchQuery],
  );
  const searchActive = searchQuery !== '';
  const visibleCardIds = searchActive ? searchResults : cardsArray;

  const isFresh = !sourceLoading && computed.source === sourceIds;
  const [freshCount, setFreshCount] = useState<number>();
  if (isFresh && freshCount !== visibleCardIds.length) setFreshCount(visibleCardIds.length);

  return {
    cardsArray,
    visibleCardIds,
    shownFilter: computed.filter,
    shownOrder: computed.sortOrder,
    shownQuestion: computed.question,
    searchResults,
    searchActive,
    filterActive,
    hasComputed: computed.work !== undefined,
    shownCount: isFresh ? visibleCardIds.length : freshCount,
    reloading: sourceLoading && freshCount !== undefined,
  };
}
