/**
 * The workers that carry out commands beside the screens. Each runs on its own: one that fails takes nobody along.
 */
import type { Middleware } from 'redux';
import createSagaMiddleware, { type SagaIterator } from 'redux-saga';
import { spawn, takeEvery } from 'redux-saga/effects';
import type { AppAction } from '@app/actions';
import { recordErrorOnce } from '@app/utils/logs';
import type { SliceAction } from './reducers';
import { reviewDoNotPromptWorker } from './reviewWorker';
import { safeWorker, type Worker } from './safeWorker';
import { syncRootSaga } from './sync/syncWorker';
import { activityRootSaga } from './workers/activity';
import * as bulkLists from './workers/bulkLists';
import { currencyRootSaga } from './workers/currency';
import * as lists from './workers/lists';
import { editRowsWorker } from './workers/rows';
import * as sales from './workers/sales';
import { socialRootSaga } from './workers/social';
import { v3ImportRootSaga } from './workers/v3Import';
import * as watchlists from './workers/watchlists';
import { widgetRootSaga } from './workers/widgets';

/** Sagas that run as long as the app does. */
const ROOTS: readonly (() => SagaIterator)[] = [
  currencyRootSaga,
  syncRootSaga,
  socialRootSaga,
  v3ImportRootSaga,
  activityRootSaga,
  widgetRootSaga,
];

/** All actions but those that change a slice or that the root sagas take themselves. */
type RoutedAction = Exclude<
  AppAction['type'],
  | SliceAction
  | 'USER_DATA_SYNCED'
  | 'USER_DATA_WRITE_CONFIRMED'
  | 'SYNC_USER_DATA_SAGA'
  | 'CHOOSE_CURRENCY_SAGA'
  | 'ACCOUNT_CURRENCY_SYNC_SAGA'
  | 'RETRY_CURRENCY_UPLOAD_SAGA'
  | 'V3_IMPORT_RETRY_SAGA'
  | 'V3_IMPORT_CONTINUE_SAGA'
>;

/**
 * Every action of a type starts its worker, however many still run. Those that answer through a callback tell of their
 * failures there; all others need `safeWorker`.
 */
const ROUTES: { readonly [Type in RoutedAction]: Worker } & Readonly<
  Partial<Record<AppAction['type'], Worker>>
> = {
  SET_HAS_RATED: safeWorker(reviewDoNotPromptWorker),
  SET_REVIEW_OPT_OUT: safeWorker(reviewDoNotPromptWorker),

  EDIT_ROWS_SAGA: safeWorker(editRowsWorker),
  ADD_LIST_SAGA: safeWorker(lists.addListWorker),
  EDIT_LIST_SAGA: safeWorker(lists.editListWorker),
  REMOVE_CARDS_FROM_LIST_SAGA: safeWorker(lists.removeCardsFromListWorker),
  REMOVE_LIST_SAGA: safeWorker(lists.removeListWorker),
  BULK_ADD_TO_LIST_SAGA: bulkLists.bulkAddWorker,
  BULK_ADD_TO_NEW_LIST_SAGA: bulkLists.bulkAddToNewListWorker,
  BULK_REMOVE_FROM_LIST_SAGA: bulkLists.bulkRemoveWorker,
  BULK_MOVE_TO_LIST_SAGA: bulkLists.bulkMoveWorker,
  ADD_TO_LIST_BULK_2025_SAGA: bulkLists.addToListBulk2025,

  SELL_ROW_SAGA: safeWorker(sales.sellRowWorker),
  EDIT_SALE_SAGA: safeWorker(sales.editSaleWorker),
  RETURN_SALE_SAGA: safeWorker(sales.returnSaleWorker),
  DELETE_SALE_SAGA: safeWorker(sales.deleteSaleWorker),

  ADD_TO_WATCHLIST_SAGA: safeWorker(watchlists.addToWatchlistWorker),
  ADD_WATCHLIST_ENTRIES_SAGA: safeWorker(watchlists.addWatchlistEntriesWorker),
  SET_WATCHLIST_ENTRY_VERSION_SAGA: safeWorker(watchlists.setWatchlistEntryVersionWorker),
  REMOVE_WATCHLIST_ENTRY_SAGA: safeWorker(watchlists.removeWatchlistEntryWorker),
  REMOVE_FROM_WATCHLIST_SAGA: safeWorker(watchlists.removeFromWatchlistWorker),
  WATCHLIST_BULK_ADD_SAGA: watchlists.watchlistBulkAddWorker,
  WATCHLIST_BULK_REMOVE_SAGA: watchlists.watchlistBulkRemoveWorker,
  CLEAR_WATCHLIST_SAGA: safeWorker(watchlists.clearWatchlistWorker),
  CREATE_WATCHLIST_SAGA: safeWorker(watchlists.createWatchlistWorker),
  RENAME_WATCHLIST_SAGA: safeWorker(watchlists.renameWatchlistWorker),
  SET_WATCHLIST_PRIVATE_SAGA: safeWorker(watchlists.setWatchlistPrivateWorker),
  SET_DEFAULT_WATCHLIST_SAGA: safeWorker(watchlists.setDefaultWatchlistWorker),
  DELETE_WATCHLIST_SAGA: safeWorker(watchlists.deleteWatchlistWorker),
};

function* route(type: string, worker: Worker): SagaIterator {
  yield takeEvery(type, worker);
}

/** Starts all workers. `take` puts their middleware into the store, where it hears of every action. */
export function runWorkers(take: (middleware: Middleware) => void): void {
  const middleware = createSagaMiddleware({ onError: recordErrorOnce });
  take(middleware);
  middleware.run(watch);
}

function* watch(): SagaIterator {
  for (const root of ROOTS) yield spawn(root);
  for (const [type, worker] of Object.entries(ROUTES)) yield spawn(route, type, worker);
}
