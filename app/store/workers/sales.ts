/*
 * Moves copies between lists and sales, and edits or deletes sales. Each worker looks up the
 * present row, list or sale, shows a notice and stops if it is gone, and works out the state
 * before and after. commitChanges then receives the change to send, the entries for every key
 * touched and a local write that brings about the same state. Selling and returning touch a row,
 * its list's time and a sale together, so their entries and their local writes must cover all of
 * these.
 */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import type {
  DeleteSaleCommand,
  EditSaleCommand,
  ReturnSaleCommand,
  SellRowCommand,
} from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { write } from '@app/lib/userData/db';
import { getRow, getRowAcquiredAt, getSale } from '@app/lib/userData/reads';
import { deleteSaleTx, putSaleTx, sameSale, type SaleRecord } from '@app/lib/userData/salesTable';
import { writeRows, type RowWrite } from '@app/lib/userData/writes';
import { listTimeKey, rowKey, saleKey } from '../sync/keys';
import { commitChanges, userDataReadyOrRefuse, writeContext, type WriteContext } from '../sync/pipeline';
import { applyRowWrite, newClientId, resolveList } from '../sync/collectionRows';
import {
  applySaleChanges,
  rowWriteAfterSale,
  rowWriteFromSale,
  saleFromRow,
  saleInputOf,
  salePatchOf,
  wholeCopies,
} from './saleRecords';

const GONE = 'toasts:sale.gone';

/**
 * Every command here needs the user's data to be ready as well as a write context. Null covers
 * both failures, and the workers then stop without a notice of their own.
 */
const readyContext = (): WriteContext | null => {
  const ctx = writeContext();
  return ctx && userDataReadyOrRefuse() ? ctx : null;
};

/**
 * Moves some or all copies of a row into a new sale. Both the row and its list must still exist on
 * the device.
 */
export function* sellRowWorker({ data }: SellRowCommand): SagaIterator<void> {
  const ctx = data?.rowClientId ? readyContext() : null;
  if (!ctx) return;
  const row = getRow(data.rowClientId);
  const list = row && resolveList(row.listId);
  if (!row || !list) {
    notify({ messageKey: 'toasts:collection.rowGone' });
    return;
  }
  // Never sells more than the row holds: asking for 5 of 3 sells 3. A missing or invalid quantity
  // sells 1.
  const quantity = Math.min(row.quantity, wholeCopies(data.quantity));
  // The caller may choose the id of the sale. Lower case gives one spelling for the key, the local
  // record and the backend.
  const clientId = (data.saleClientId ?? newClientId()).toLowerCase();
  const sale = saleFromRow(row, getRowAcquiredAt(row.clientId), data, clientId, quantity);
  // Selling 2 of 3 leaves 1, and selling all 3 leaves a write with quantity 0.
  const left = rowWriteAfterSale(row, row.quantity - quantity);
  const now = Date.now();
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'sell', sent: { rowClientId: row.clientId, sale: saleInputOf(sale) } },
        entries: [
          { key: rowKey(list.id, row.clientId), before: row, after: applyRowWrite(row, list.id, left) },
          { key: listTimeKey(list.id), before: list.updatedAt, after: now },
          { key: saleKey(clientId), before: null, after: sale },
        ],
      },
    ],
    // Gets the same remaining row, sale and time as the entries above.
    local: () => sellLocal(list.id, left, sale, now),
  });
}

/**
 * Applies the edit in memory first and commits only a valid result that differs from the stored
 * sale.
 */
export function* editSaleWorker({ clientId, changes }: EditSaleCommand): SagaIterator<void> {
  const ctx = clientId ? readyContext() : null;
  if (!ctx) return;
  const sale = getSale(clientId);
  // Missing changes count as none, which leads to the notice that nothing has changed.
  const edited = sale && applySaleChanges(sale, changes ?? {});
  if (!sale || !edited || sameSale(sale, edited)) {
    // The order matters: without a sale there is no edited version either, so the missing sale has
    // to be tested first to get the right message.
    const messageKey = !sale
      ? GONE
      : !edited
        ? 'toasts:sale.invalidEdit'
        : 'toasts:collection.nothingChanged';
    notify({ messageKey });
    return;
  }
  // The patch carries only changed columns, while the entry holds the whole sale before and after.
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'editSale', sent: { clientId, patch: salePatchOf(sale, edited) } },
        entries: [{ key: saleKey(clientId), before: sale, after: edited }],
      },
    ],
    local: () => write((...tx) => putSaleTx(...tx, edited)),
  });
}

/** Puts sold copies back into a list, in a row of their own even if the list has one of the same version. */
export function* returnSaleWorker({ clientId, listId, rowClientId }: ReturnSaleCommand): SagaIterator<void> {
  const ctx = clientId && listId ? readyContext() : null;
  if (!ctx) return;
  const sale = getSale(clientId);
  const list = resolveList(listId);
  if (!sale || !list) {
    // When both are gone, the notice speaks of the sale.
    notify({ messageKey: sale ? 'toasts:collection.listNotFound' : GONE });
    return;
  }
  // The copies get a new row id unless the caller names one, because the row they were sold from
  // may still exist.
  const row = rowWriteFromSale(sale, (rowClientId ?? newClientId()).toLowerCase());
  const now = Date.now();
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'returnSale', sent: { clientId, listId: list.id, rowClientId: row.clientId } },
        entries: [
          { key: saleKey(clientId), before: sale, after: null },
          { key: rowKey(list.id, row.clientId), before: null, after: applyRowWrite(null, list.id, row) },
          { key: listTimeKey(list.id), before: list.updatedAt, after: now },
        ],
      },
    ],
    // The counterpart of sellLocal, with the same row and time as in the entries.
    local: () => returnSaleLocal(clientId, list.id, row, now),
  });
}

/**
 * Removes the sale without putting its copies back into a list; returnSaleWorker is the way to do
 * that.
 */
export function* deleteSaleWorker({ clientId }: DeleteSaleCommand): SagaIterator<void> {
  const ctx = clientId ? readyContext() : null;
  if (!ctx) return;
  const sale = getSale(clientId);
  if (!sale) {
    notify({ messageKey: GONE });
    return;
  }
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'deleteSale', sent: { clientId } },
        entries: [{ key: saleKey(clientId), before: sale, after: null }],
      },
    ],
    local: () => write((...tx) => deleteSaleTx(...tx, clientId)),
  });
}

/** Runs in one transaction, so that copies are never both in their list and sold, nor neither. */
const sellLocal = (listId: string, row: RowWrite, sale: SaleRecord, updatedAt: number): void =>
  write((...tx) => {
    // Checked again inside the transaction, as the row may have been moved or removed since the
    // worker read it.
    const isThere = getRow(row.clientId)?.listId === listId;
    // Throwing here leaves before the sale is stored, so a sale cannot appear for copies that were
    // not taken from the list.
    if (!isThere || !writeRows(listId, [row], { updatedAt }))
      throw new Error('sell: the row is not in that list on this device');
    putSaleTx(...tx, sale);
  });

/**
 * Deletes the sale and writes the row in one transaction. If either reports failure the error ends
 * it, so copies are not returned twice or lost.
 */
const returnSaleLocal = (saleClientId: string, listId: string, row: RowWrite, updatedAt: number): void =>
  write((...tx) => {
    // The sale is deleted first, and || skips the row write if there was no sale to delete.
    if (!deleteSaleTx(...tx, saleClientId) || !writeRows(listId, [row], { updatedAt }))
      throw new Error('return: the sale or the list is gone on this device');
  });
