export { watchlistBulkAddWorker, watchlistBulkRemoveWorker } from './bulk';
export {
  addToWatchlistWorker,
  addWatchlistEntriesWorker,
  clearWatchlistWorker,
  removeFromWatchlistWorker,
  removeWatchlistEntryWorker,
  setWatchlistEntryVersionWorker,
} from './entries';
export {
  createWatchlistWorker,
  deleteWatchlistWorker,
  renameWatchlistWorker,
  setDefaultWatchlistWorker,
  setWatchlistPrivateWorker,
} from './lists';
