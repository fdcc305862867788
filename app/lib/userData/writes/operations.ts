/**
 * Changes that are a transaction of their own. When they return, the change is stored and every screen has heard of it.
 */
import type { ServerItemRow, ServerWatchRow } from '@app/services/userData';
import { write } from '../db';
import type { ListRecord, RowPatch, WatchlistRecord } from '../records';
import { recordWatchlistRowsTx } from './entries';
import {
  editListTx,
  removeItemsTx,
  removeListTx,
  replaceListIdTx,
  setListTimeTx,
  upsertListTx,
  type ListChanges,
} from './lists';
import { deleteItemsTx, listExistsTx, moveRowsTx, recordCollectionRowsTx, writeRowsTx } from './rows';
import {
  editWatchlistTx,
  removeWatchlistTx,
  replaceWatchlistIdTx,
  restoreWatchlistTx,
  setDefaultWatchlistTx,
  setEntriesTx,
  upsertWatchlistTx,
  type EntryWrites,
  type WatchlistChanges,
} from './watchlists';

/** Like all that follow, returns false when there is no such list. */
export const writeRows = (
  listId: string,
  writes: readonly RowPatch[],
  { updatedAt }: { updatedAt?: number } = {},
): boolean =>
  write((...tx) => {
    // `tx` is the pair of database and change builder that `write` hands over; spread, it fills
    // the first two parameters of each `Tx` function. When the list is missing, its time isn't
    // touched either.
    if (!writeRowsTx(...tx, listId, writes)) return false;
    if (updatedAt !== undefined) setListTimeTx(...tx, Number(listId), updatedAt);
    return true;
  });

/**
 * Creates the list, or overwrites the fields of one that has this id already; rows that it holds
 * and `writes` doesn't name stay.
 */
export const createList = (list: ListRecord, writes: readonly RowPatch[] = []): void =>
  write((...tx) => {
    upsertListTx(...tx, list);
    // The list has to be stored by now: `writeRowsTx` writes nothing for a list that it can't
    // find. Its result is ignored because the upsert has just made sure of that.
    writeRowsTx(...tx, list.id, writes);
  });

export const editList = (listId: string, changes: ListChanges): boolean =>
  write((...tx) => editListTx(...tx, listId, changes));

/** The list stays, its copies go. */
export const clearList = (listId: string, updatedAt: number): boolean =>
  write((...tx) => {
    const id = Number(listId);
    // Checked here because neither of the next two calls reports a missing list. The time is set
    // even when the list was empty already.
    if (!listExistsTx(tx[0], id)) return false;
    deleteItemsTx(...tx, id, null);
    setListTimeTx(...tx, id, updatedAt);
    return true;
  });

export const removeList = (listId: string): { removed: boolean } =>
  write((...tx) => ({ removed: removeListTx(...tx, listId) }));

export const removeItems = (listId: string, itemIds: readonly string[]): boolean =>
  write((...tx) => removeItemsTx(...tx, listId, itemIds));

/**
 * Also false when both ids are the same. True doesn't prove that a row moved: client ids that
 * aren't in the source list are passed over.
 */
export const moveRows = (sourceId: string, targetId: string, clientIds: readonly string[]): boolean =>
  write((...tx) => moveRowsTx(...tx, sourceId, targetId, clientIds));

/**
 * `replaced: false` says that the temporary list is gone; its sales have been given the new id all
 * the same.
 */
export const replaceListId = (
  tempId: string,
  serverId: string,
  createdAt: number | null,
  updatedAt: number | null,
): { replaced: boolean } =>
  write((...tx) => ({ replaced: replaceListIdTx(...tx, tempId, serverId, createdAt, updatedAt) }));

/**
 * The returned rows are those not deleted on the backend whose quantity differs here, or which the
 * device lacks. Their quantity isn't corrected: with 2 stored and 3 in the answer, the row is
 * returned and 2 stays.
 */
export const recordCollectionRows = (rows: readonly ServerItemRow[]): ServerItemRow[] =>
  write((...tx) => recordCollectionRowsTx(...tx, rows));

export const createWatchlist = (watchlist: WatchlistRecord, makeDefault: boolean): void =>
  write((...tx) => {
    upsertWatchlistTx(...tx, watchlist);
    // Comes after the upsert, because `setDefaultWatchlistTx` goes through the stored watchlists
    // and would miss one that isn't there yet.
    if (makeDefault) setDefaultWatchlistTx(...tx, watchlist.id);
  });

export const editWatchlist = (watchlistId: string, changes: WatchlistChanges): boolean =>
  write((...tx) => editWatchlistTx(...tx, watchlistId, changes));

export const removeWatchlist = (watchlistId: string): { removed: boolean } =>
  write((...tx) => ({ removed: removeWatchlistTx(...tx, watchlistId) }));

export const setDefaultWatchlist = (watchlistId: string | null): void =>
  write((...tx) => setDefaultWatchlistTx(...tx, watchlistId));

/**
 * Entries that aren't named stay as they are.
 */
export const setEntries = (watchlistId: string, entries: EntryWrites): boolean =>
  write((...tx) => setEntriesTx(...tx, watchlistId, entries));

/**
 * Has no result to return, as the watchlist is created when it is missing.
 */
export const restoreWatchlist = (watchlist: WatchlistRecord, entries: EntryWrites): void =>
  write((...tx) => restoreWatchlistTx(...tx, watchlist, entries));

export const replaceWatchlistId = (
  tempId: string,
  serverId: string,
  createdAt: number | null,
  updatedAt: number | null,
): { replaced: boolean } =>
  write((...tx) => ({ replaced: replaceWatchlistIdTx(...tx, tempId, serverId, createdAt, updatedAt) }));

export const recordWatchlistRows = (rows: readonly ServerWatchRow[]): void =>
  write((...tx) => recordWatchlistRowsTx(...tx, rows));
