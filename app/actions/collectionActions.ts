/**
 * The actions that change the user's collection or how it is shown. Types that end in _SAGA are commands: no slice
 * handles them, a worker carries them out.
 */
import type { ChangeWindow, Region } from '@app/lib/catalog/regions';
import type { CardSortOrder } from '@app/lib/catalog/sortOrders';
import { BARE_VERSION, type Condition, type WatchVersion } from '@app/lib/userData/fields';
import type {
  CardFilter,
  CardListPreferences,
  ListSortOrder,
  SetSortOrder,
  ViewMode,
} from '@app/store/slices/list';
import type {
  BulkCallback,
  ListEdit,
  NewList,
  NewWatchlist,
  RowWrite,
  ScannedCard,
  SyncReason,
  WatchEntry,
} from './commandTypes';

export { logOut } from './loginActions';
export type * from './commandTypes';

// Lists and their rows

/** The variant "primary" stands for each card's default printing. */
const copies = (
  cardIds: readonly string[],
  variants: readonly string[],
  quantity: number,
  callback?: BulkCallback,
  condition: Condition = 'NM',
  language: string | null = null,
) => ({ cardIds, variants, quantity, callback, condition, language });

export const bulkAddToList = (listId: string, ...added: Parameters<typeof copies>) => ({
  type: 'BULK_ADD_TO_LIST_SAGA' as const,
  listId,
  ...copies(...added),
});

export const bulkAddToNewList = (listName: string, ...added: Parameters<typeof copies>) => ({
  type: 'BULK_ADD_TO_NEW_LIST_SAGA' as const,
  listName,
  ...copies(...added),
});

export const bulkRemoveFromList = (listId: string, cardIds: readonly string[], callback?: BulkCallback) => ({
  type: 'BULK_REMOVE_FROM_LIST_SAGA' as const,
  listId,
  cardIds,
  callback,
});

export const bulkMoveToList = (
  sourceListId: string,
  targetListId: string,
  cardIds: readonly string[],
  callback?: BulkCallback,
) => ({ type: 'BULK_MOVE_TO_LIST_SAGA' as const, sourceListId, targetListId, cardIds, callback });

export const addToListBulk2025 = (
  listId: string,
  scanListData: Readonly<Record<string, ScannedCard>>,
  callback?: BulkCallback,
) => ({ type: 'ADD_TO_LIST_BULK_2025_SAGA' as const, listId, scanListData, callback });

export const createList = (data: NewList) => ({ type: 'ADD_LIST_SAGA' as const, data });

export const editList = (data: ListEdit) => ({ type: 'EDIT_LIST_SAGA' as const, data });

/** Removes all copies from the list, which itself stays. */
export const removeCardsFromList = (listId: string) => ({
  type: 'REMOVE_CARDS_FROM_LIST_SAGA' as const,
  listId,
});

export const removeList = (listId: string) => ({ type: 'REMOVE_LIST_SAGA' as const, listId });

export const editRows = (listId: string, rows: readonly RowWrite[], options?: { silent?: boolean }) => ({
  type: 'EDIT_ROWS_SAGA' as const,
  listId,
  rows,
  silent: options?.silent === true,
});

// Watchlists

export const addToWatchlist = (
  watchlistId: string,
  itemId: string,
  notify = false,
  version: WatchVersion = BARE_VERSION,
) => ({ type: 'ADD_TO_WATCHLIST_SAGA' as const, watchlistId, itemId, notify, version });

export const addWatchlistEntries = (watchlistId: string, entries: readonly WatchEntry[]) => ({
  type: 'ADD_WATCHLIST_ENTRIES_SAGA' as const,
  watchlistId,
  entries,
});

export const setWatchlistEntryVersion = (watchlistId: string, clientId: string, version: WatchVersion) => ({
  type: 'SET_WATCHLIST_ENTRY_VERSION_SAGA' as const,
  watchlistId,
  clientId,
  version,
});

export const removeWatchlistEntry = (watchlistId: string, clientId: string, notify = false) => ({
  type: 'REMOVE_WATCHLIST_ENTRY_SAGA' as const,
  watchlistId,
  clientId,
  notify,
});

/** Removes the item in every version that is watched. */
export const removeFromWatchlist = (watchlistId: string, itemId: string, notify = false) => ({
  type: 'REMOVE_FROM_WATCHLIST_SAGA' as const,
  watchlistId,
  itemId,
  notify,
});

export const watchlistBulkAdd = (
  watchlistId: string,
  itemIds: readonly string[],
  callback?: BulkCallback,
) => ({ type: 'WATCHLIST_BULK_ADD_SAGA' as const, watchlistId, itemIds, callback });

export const watchlistBulkRemove = (
  watchlistId: string,
  itemIds: readonly string[],
  callback?: BulkCallback,
) => ({ type: 'WATCHLIST_BULK_REMOVE_SAGA' as const, watchlistId, itemIds, callback });

export const clearWatchlist = (watchlistId: string) => ({
  type: 'CLEAR_WATCHLIST_SAGA' as const,
  watchlistId,
});

export const createWatchlist = (watchlist: NewWatchlist) => ({
  ...watchlist,
  type: 'CREATE_WATCHLIST_SAGA' as const,
});

export const renameWatchlist = (watchlistId: string, name: string) => ({
  type: 'RENAME_WATCHLIST_SAGA' as const,
  watchlistId,
  name,
});

/** With `force` it is sent even when the device believes that nothing changes. */
export const setWatchlistPrivate = (
  watchlistId: string,
  isPrivate: boolean,
  options?: { force?: boolean },
) => ({
  type: 'SET_WATCHLIST_PRIVATE_SAGA' as const,
  watchlistId,
  isPrivate,
  ...(options?.force && { force: true }),
});

/** With null, no watchlist is the default. */
export const setDefaultWatchlist = (watchlistId: string | null) => ({
  type: 'SET_DEFAULT_WATCHLIST_SAGA' as const,
  watchlistId,
});

export const deleteWatchlist = (watchlistId: string) => ({
  type: 'DELETE_WATCHLIST_SAGA' as const,
  watchlistId,
});

// The server

/** `done` is called once everything that this request led to has ended, well or not. */
export const syncUserData = (reason: SyncReason, done?: () => void) => ({
  type: 'SYNC_USER_DATA_SAGA' as const,
  reason,
  done,
});

/** The server has replaced a list's temporary id. Times are milliseconds since 1970. */
export const replaceListId = (tempId: string, realId: string, createdAt: number, updatedAt: number) => ({
  type: 'REPLACE_LIST_ID' as const,
  tempId,
  realId,
  createdAt,
  updatedAt,
});

export const replaceWatchlistId = (tempId: string, realId: string, createdAt: number, updatedAt: number) => ({
  type: 'REPLACE_WATCHLIST_ID' as const,
  tempId,
  realId,
  createdAt,
  updatedAt,
});

export const USER_DATA_WRITE_CONFIRMED = 'USER_DATA_WRITE_CONFIRMED' as const;
export const userDataWriteConfirmed = () => ({ type: USER_DATA_WRITE_CONFIRMED });

export const USER_DATA_SYNCED = 'USER_DATA_SYNCED' as const;
export const userDataSynced = () => ({ type: USER_DATA_SYNCED });

// What is shown, and how

export const setRegion = (region: Region) => ({ type: 'SET_REGION' as const, region });

export const setViewMode = (viewMode: ViewMode) => ({ type: 'SET_VIEW_MODE_CARDS' as const, viewMode });

export const setChangeWindow = (changeWindow: ChangeWindow) => ({
  type: 'SET_CHANGE_WINDOW' as const,
  changeWindow,
});

export const saveSortFilterCards = (options: CardListPreferences) => ({
  type: 'SAVE_SORT_FILTER_CARDS' as const,
  options,
});

export const saveSortOrderSealed = (sortOrder: CardSortOrder) => ({
  type: 'SAVE_SORT_ORDER_SEALED' as const,
  sortOrder,
});

export const saveSortOrderLists = (sortOrder: ListSortOrder) => ({
  type: 'SAVE_SORT_ORDER_LISTS' as const,
  sortOrder,
});

export const saveSortOrderSets = (sortOrder: SetSortOrder) => ({
  type: 'SAVE_SORT_ORDER_SETS' as const,
  sortOrder,
});

/** With `on`, the filter is kept from list to list, beginning with this one. */
export const setFilterSticky = (on: boolean, filter: CardFilter) => ({
  type: 'SET_FILTER_STICKY' as const,
  on,
  filter,
});

export const applyListFilter = (filter: CardFilter) => ({ type: 'APPLY_LIST_FILTER' as const, filter });

/** The list that adding goes to; empty for none. */
export const setSelectedListId = (listId: string) => ({ type: 'SET_SELECTED_LIST' as const, listId });

export const incrementCardAddedCount = (n: number) => ({ type: 'CARD_ADDED_COUNT_INCREMENT' as const, n });

export const addRecentViewedCard = (cardId: string) => ({ type: 'ADD_RECENT_VIEWED_CARD' as const, cardId });

export const popRecentViewedCard = (cardId: string) => ({ type: 'POP_RECENT_VIEWED_CARD' as const, cardId });

export const clearRecentViewedCards = () => ({ type: 'CLEAR_RECENT_VIEWED_CARDS' as const });

export const addRecentSearch = (term: string) => ({ type: 'ADD_RECENT_SEARCH' as const, term });

export const removeRecentSearch = (term: string) => ({ type: 'REMOVE_RECENT_SEARCH' as const, term });

export const clearRecentSearches = () => ({ type: 'CLEAR_RECENT_SEARCHES' as const });
