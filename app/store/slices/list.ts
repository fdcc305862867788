/*
 * Holds browsing preferences and recent history in one immutable slice. Handlers return a new
 * state, but those for the region, the applied filter and a new search return the same object when
 * nothing changes, since saving compares slices by identity. Both histories put the newest entry
 * first, drop its earlier copy and cut off the tail. Signing out starts again from `initialState`,
 * with three preferences carried over.
 */
import type {
  addRecentSearch,
  addRecentViewedCard,
  applyListFilter,
  incrementCardAddedCount,
  popRecentViewedCard,
  removeRecentSearch,
  saveSortFilterCards,
  saveSortOrderLists,
  saveSortOrderSealed,
  saveSortOrderSets,
  setFilterSticky,
  setSelectedListId,
  setViewMode,
} from '@app/actions/collectionActions';
import { LOG_OUT } from '@app/actions/loginActions';
import {
  DEFAULT_CHANGE_WINDOW,
  isRegion,
  toChangeWindow,
  type ChangeWindow,
  type Region,
} from '@app/lib/catalog/regions';
import { SEALED_SORT_DEFAULT, type CardSortOrder } from '@app/lib/catalog/sortOrders';
import { createReducer } from '../createReducer';

/**
 * Both limits are applied when an entry is added; the oldest entries fall off the end.
 */
export const RECENT_VIEWED_CARDS_MAX = 30;
export const RECENT_SEARCHES_MAX = 20;

export type ViewMode = 'grid' | 'gridDetails' | 'list';

/**
 * Gives each field both directions: 'name' becomes 'nameasc' and 'namedesc'. The literal types
 * survive, so the types of the sort orders follow from the field names.
 */
const bothWays = <Field extends string>(...fields: Field[]) =>
  fields.flatMap((field) => [`${field}asc`, `${field}desc`] as const);

/** The order of lists and watchlists. */
export const LIST_SORT_ORDERS = bothWays('name', 'cardtotal', 'dateCreated', 'dateUpdated');
export type ListSortOrder = (typeof LIST_SORT_ORDERS)[number];

/** "grouped" is by series. */
export const SET_SORT_ORDERS = ['grouped', ...bothWays('name', 'cardtotal', 'date')] as const;
export type SetSortOrder = (typeof SET_SORT_ORDERS)[number];

/** The chosen values of each attribute. */
export type CardFilter = Readonly<Record<string, Readonly<Record<string, boolean>>>>;

export type CardListPreferences = Readonly<{ sortOrder: CardSortOrder; filterCollection: string }>;

/** How cards, lists and sets are shown, and what the user looked at last. */
export interface ListState {
  /** Item ids, the newest first. */
  readonly recentViewedCards: readonly string[];
  /** The newest first. */
  readonly recentSearches: readonly string[];
  /** The list that adding goes to; empty for none. */
  readonly selectedListId: string;
  readonly sortOrderLists: ListSortOrder;
  readonly sortOrderSets: SetSortOrder;
  /**
   * A running total: each action adds its `n`, and signing out sets it back to 0.
   */
  readonly cardAddedCount: number;
  readonly sortFilterCards: CardListPreferences;
  readonly sortOrderSealed: CardSortOrder;
  readonly viewMode: ViewMode;
  readonly changeWindow: ChangeWindow;
  readonly region: Region;
  /** The filter goes along from list to list. */
  readonly filterSticky: boolean;
  /**
   * Outlives turning `filterSticky` off, but not signing out.
   */
  readonly stickyFilter: CardFilter;
}

export const initialState: ListState = {
  recentViewedCards: [],
  recentSearches: [],
  selectedListId: '',
  sortOrderLists: 'nameasc',
  sortOrderSets: 'grouped',
  cardAddedCount: 0,
  sortFilterCards: { sortOrder: 'cardasc', filterCollection: 'any' },
  sortOrderSealed: SEALED_SORT_DEFAULT,
  viewMode: 'grid',
  changeWindow: DEFAULT_CHANGE_WINDOW,
  region: 'en',
  filterSticky: false,
  stickyFilter: {},
};

/**
 * Ignores case, so 'Pika' removes 'pika'. The default stands in for a list that is undefined; null
 * would still throw.
 */
const without = (searches: readonly string[] = [], term: string) =>
  searches.filter((search) => search.toLowerCase() !== term.toLowerCase());

export const listReducer = createReducer(initialState, {
  // The payload is unknown until `isRegion` accepts it. An invalid region or the current one
  // leaves the state untouched.
  SET_REGION: (state, { region }: { region: unknown }) =>
    isRegion(region) && region !== state.region ? { ...state, region } : state,
  SET_VIEW_MODE_CARDS: (state, { viewMode }: ReturnType<typeof setViewMode>) => ({ ...state, viewMode }),
  SET_CHANGE_WINDOW: (state, { changeWindow }: { changeWindow: unknown }) => ({
    ...state,
    changeWindow: toChangeWindow(changeWindow),
  }),
  SAVE_SORT_FILTER_CARDS: (state, { options }: ReturnType<typeof saveSortFilterCards>) => ({
    ...state,
    sortFilterCards: options,
  }),
  SAVE_SORT_ORDER_SEALED: (state, { sortOrder }: ReturnType<typeof saveSortOrderSealed>) => ({
    ...state,
    sortOrderSealed: sortOrder,
  }),
  SAVE_SORT_ORDER_LISTS: (state, { sortOrder }: ReturnType<typeof saveSortOrderLists>) => ({
    ...state,
    sortOrderLists: sortOrder,
  }),
  SAVE_SORT_ORDER_SETS: (state, { sortOrder }: ReturnType<typeof saveSortOrderSets>) => ({
    ...state,
    sortOrderSets: sortOrder,
  }),
  // Turning it on replaces the kept filter with the one given; turning it off changes only the
  // flag.
  SET_FILTER_STICKY: (state, { on, filter }: ReturnType<typeof setFilterSticky>) =>
    on ? { ...state, filterSticky: true, stickyFilter: filter } : { ...state, filterSticky: false },
  // Ignored unless the filter is sticky. The comparison is by identity, so an equal filter in a
  // new object is still stored.
  APPLY_LIST_FILTER: (state, { filter }: ReturnType<typeof applyListFilter>) =>
    state.filterSticky && filter !== state.stickyFilter ? { ...state, stickyFilter: filter } : state,
  CARD_ADDED_COUNT_INCREMENT: (state, { n }: ReturnType<typeof incrementCardAddedCount>) => ({
    ...state,
    cardAddedCount: state.cardAddedCount + n,
  }),
  // The earlier copy goes before the new one is put in front, so ids stay unique: viewing 1 in [3,
  // 2, 1] gives [1, 3, 2]. Cutting comes last, so a full list loses its oldest card only to one
  // that is new to it.
  ADD_RECENT_VIEWED_CARD: (state, { cardId }: ReturnType<typeof addRecentViewedCard>) => ({
    ...state,
    recentViewedCards: [cardId, ...state.recentViewedCards.filter((known) => known !== cardId)].slice(
      0,
      RECENT_VIEWED_CARDS_MAX,
    ),
  }),
  POP_RECENT_VIEWED_CARD: (state, { cardId }: ReturnType<typeof popRecentViewedCard>) => ({
    ...state,
    recentViewedCards: state.recentViewedCards.filter((known) => known !== cardId),
  }),
  CLEAR_RECENT_VIEWED_CARDS: (state) => ({ ...state, recentViewedCards: [] }),
  ADD_RECENT_SEARCH: (state, action: ReturnType<typeof addRecentSearch>) => {
    // Trimmed before comparing, so '  pika ' is the same search as 'pika', and blanks alone are
    // not kept.
    const term = action.term.trim();
    // This check does heed case: after 'pika', typing 'PIKA' goes on and replaces the entry with
    // the new spelling.
    if (!term || term === state.recentSearches?.[0]) return state;
    return {
      ...state,
      recentSearches: [term, ...without(state.recentSearches, term)].slice(0, RECENT_SEARCHES_MAX),
    };
  },
  // Matches without regard to case, like adding does.
  REMOVE_RECENT_SEARCH: (state, { term }: ReturnType<typeof removeRecentSearch>) => ({
    ...state,
    recentSearches: without(state.recentSearches, term),
  }),
  CLEAR_RECENT_SEARCHES: (state) => ({ ...state, recentSearches: [] }),
  SET_SELECTED_LIST: (state, { listId }: ReturnType<typeof setSelectedListId>) => ({
    ...state,
    selectedListId: listId,
  }),
  // Recent cards, searches and the selected list are dropped. `filterSticky` stays on while
  // `stickyFilter` becomes empty again, so the next applied filter is the one that sticks.
  [LOG_OUT]: (state) => ({
    ...initialState,
    sortOrderSets: state.sortOrderSets,
    region: state.region,
    filterSticky: state.filterSticky,
  }),
});
