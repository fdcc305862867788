/**
 * Every change of the user's data on the device. Functions ending in `Tx` belong inside a `write` that somebody else has
 * opened; all others are a write of their own.
 */
export type { RowWrite } from '../records';
export { evictWatchlistIdTx, putEntryTx, recordWatchlistRowsTx } from './entries';
export {
  editListTx,
  removeItemsTx,
  removeListTx,
  replaceListIdTx,
  setListTimeTx,
  upsertListTx,
  type ListChanges,
} from './lists';
export * from './operations';
export {
  addToOutbox,
  clearOutbox,
  getOutbox,
  markChangesApplied,
  noteCreation,
  removeFromOutbox,
} from './outbox';
export { applyRestoreBatch, type RestoreOp } from './restore';
export {
  deleteItemsTx,
  evictCollectionIdTx,
  listExistsTx,
  LOCAL_ROW_COLS,
  localRowTx,
  moveRowsTx,
  recordCollectionRowsTx,
  restoreRowsTx,
  writeRowsTx,
  type LocalRow,
} from './rows';
export { commitSync, fullSyncRequests, requireFullSync, setSyncUser, wipe } from './syncState';
export {
  editWatchlistTx,
  removeWatchlistTx,
  replaceWatchlistIdTx,
  restoreWatchlistTx,
  setDefaultWatchlistTx,
  setEntriesTx,
  upsertWatchlistTx,
  watchlistExistsTx,
  type EntryWrites,
  type WatchlistChanges,
} from './watchlists';
