/*
 * Rolls back failed writes by running a list of steps within a single `write`. `applyRestoreBatch`
 * opens it, and `restore` hands the shared `tx` to the function that fits the step's `kind`. Steps
 * run in the order given, and later ones see what earlier ones stored. So a `restoreList` must
 * come before the `restoreRows` of that list, and a `restoreWatchlist` before its `setEntries`, or
 * the rows and entries are skipped.
 */
import { write } from '../db';
import type { CollectionRow, ListRecord, WatchlistRecord } from '../records';
import { restoreSalesTx, type SaleRecord } from '../salesTable';
import { editListTx, removeListTx, setListTimeTx, upsertListTx, type ListChanges } from './lists';
import { listExistsTx, restoreRowsTx } from './rows';
import {
  editWatchlistTx,
  removeWatchlistTx,
  setDefaultWatchlistTx,
  setEntriesTx,
  upsertWatchlistTx,
  type EntryWrites,
  type WatchlistChanges,
} from './watchlists';

/** One step of the rollback of a failed write. */
export type RestoreOp =
  | { kind: 'removeList'; listId: string }
  | { kind: 'editList'; listId: string; changes: ListChanges }
  | { kind: 'restoreList'; list: ListRecord }
  | { kind: 'restoreRows'; deletes: readonly string[]; upserts: readonly CollectionRow[] }
  | { kind: 'restoreSales'; deletes: readonly string[]; upserts: readonly SaleRecord[] }
  | { kind: 'listTime'; listId: string; updatedAt: number }
  | { kind: 'removeWatchlist'; watchlistId: string }
  | { kind: 'editWatchlist'; watchlistId: string; changes: WatchlistChanges }
  | { kind: 'restoreWatchlist'; watchlist: WatchlistRecord }
  | { kind: 'setDefaultWatchlist'; watchlistId: string | null }
  | { kind: 'setEntries'; watchlistId: string; entries: EntryWrites };

/**
 * Taken from the callback of `write`, so that the tuple follows its parameters and can be spread
 * into the `Tx` functions.
 */
type Tx = Parameters<Parameters<typeof write>[0]>;

/** Applies all steps or none. Those for a list or watchlist that has been deleted are skipped. */
export function applyRestoreBatch(steps: readonly RestoreOp[]): void {
  // An empty batch opens no write at all.
  if (steps.length) write((...tx) => steps.forEach((step) => restore(tx, step)));
}

function restore(tx: Tx, step: RestoreOp): void {
  // `void` drops the booleans on purpose: false only tells that the list or watchlist is gone, and
  // the batch goes on.
  switch (step.kind) {
    case 'removeList':
      return void removeListTx(...tx, step.listId);
    case 'editList':
      return void editListTx(...tx, step.listId, step.changes);
    case 'restoreList':
      return upsertListTx(...tx, step.list);
    case 'restoreRows':
      return restoreRowsTx(...tx, step.deletes, step.upserts);
    case 'restoreSales':
      return restoreSalesTx(...tx, step.deletes, step.upserts);
    case 'listTime':
      // `setListTimeTx` would touch the list even if it were missing, hence the check.
      if (listExistsTx(tx[0], Number(step.listId))) setListTimeTx(...tx, Number(step.listId), step.updatedAt);
      return;
    case 'removeWatchlist':
      return void removeWatchlistTx(...tx, step.watchlistId);
    case 'editWatchlist':
      return void editWatchlistTx(...tx, step.watchlistId, step.changes);
    case 'restoreWatchlist':
      return upsertWatchlistTx(...tx, step.watchlist);
    case 'setDefaultWatchlist':
      return setDefaultWatchlistTx(...tx, step.watchlistId);
    case 'setEntries':
      return void setEntriesTx(...tx, step.watchlistId, step.entries);
  }
}
