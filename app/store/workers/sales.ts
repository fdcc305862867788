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
import {
  deleteSaleTx,
  putSaleTx,
  recordSalesTx,
  sameSale,
  type SaleRecord,
} from '@app/lib/userData/salesTable';
import { writeRows, type RowWrite } from '@app/lib/userData/writes';
import {
  deleteCollectionSales,
  returnCollectionSale,
  sellCollectionItem,
  updateCollectionSale,
  type ServerItemRow,
  type ServerSaleRow,
  type SoldAnswer,
} from '@app/services/userData';
import { listTimeKey, rowKey, saleKey } from '../sync/keys';
import { beginWrite, patchConfirmedRowId, resolveContainerId } from '../sync/pending';
import {
  applyOptimistic,
  performWrite,
  userDataReadyOrRefuse,
  writeContext,
  type WriteContext,
} from '../sync/pipeline';
import { applyRowWrite, newClientId, recordRows, resolveList } from '../sync/collectionRows';
import { enqueueWrite } from '../sync/writeQueue';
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

const readyContext = (): WriteContext | null => {
  const ctx = writeContext();
  return ctx && userDataReadyOrRefuse() ? ctx : null;
};

export function* sellRowWorker({ data }: SellRowCommand): SagaIterator<void> {
  const ctx = data?.rowClientId ? readyContext() : null;
  if (!ctx) return;
  const row = getRow(data.rowClientId);
  const list = row && resolveList(row.listId);
  if (!row || !list) {
    notify({ messageKey: 'toasts:collection.rowGone' });
    return;
  }
  const quantity = Math.min(row.quantity, wholeCopies(data.quantity));
  const clientId = (data.saleClientId ?? newClientId()).toLowerCase();
  const sale = saleFromRow(row, getRowAcquiredAt(row.clientId), data, clientId, quantity);
  const left = rowWriteAfterSale(row, row.quantity - quantity);
  const now = Date.now();
  const handle = beginWrite([
    { key: rowKey(list.id, row.clientId), before: row, after: applyRowWrite(row, list.id, left) },
    { key: listTimeKey(list.id), before: list.updatedAt, after: now },
    { key: saleKey(clientId), before: null, after: sale },
  ]);
  const errorMessage = 'toasts:sale.sellFailed';
  if (!applyOptimistic(handle, errorMessage, () => sellLocal(list.id, left, sale, now))) return;

  const promise = enqueueWrite(ctx.gen, () => sellCollectionItem(row.clientId, saleInputOf(sale)));
  yield call(performWrite<SoldAnswer>, { ctx, handle, promise, errorMessage, onSuccess: recordSold });
}

export function* editSaleWorker({ clientId, changes }: EditSaleCommand): SagaIterator<void> {
  const ctx = clientId ? readyContext() : null;
  if (!ctx) return;
  const sale = getSale(clientId);
  const edited = sale && applySaleChanges(sale, changes ?? {});
  if (!sale || !edited || sameSale(sale, edited)) {
    const messageKey = !sale
      ? GONE
      : !edited
        ? 'toasts:sale.invalidEdit'
        : 'toasts:collection.nothingChanged';
    notify({ messageKey });
    return;
  }
  const handle = beginWrite([{ key: saleKey(clientId), before: sale, after: edited }]);
  const errorMessage = 'toasts:sale.editFailed';
  if (!applyOptimistic(handle, errorMessage, () => write((...tx) => putSaleTx(...tx, edited)))) return;

  const patch = salePatchOf(sale, edited);
  const promise = enqueueWrite(ctx.gen, () => updateCollectionSale(clientId, patch));
  const onSuccess = (answered: ServerSaleRow) => recordSold({ sale: answered, row: null });
  const texts = { errorMessage, goneMessage: GONE };
  yield call(performWrite<ServerSaleRow>, { ctx, handle, promise, ...texts, onSuccess });
}

/** The copies become a row of their own, also beside others of the same version. */
export function* returnSaleWorker({ clientId, listId, rowClientId }: ReturnSaleCommand): SagaIterator<void> {
  const ctx = clientId && listId ? readyContext() : null;
  if (!ctx) return;
  const sale = getSale(clientId);
  const list = resolveList(listId);
  if (!sale || !list) {
    notify({ messageKey: sale ? 'toasts:collection.listNotFound' : GONE });
    return;
  }
  const row = rowWriteFromSale(sale, (rowClientId ?? newClientId()).toLowerCase());
  const now = Date.now();
  const handle = beginWrite([
    { key: saleKey(clientId), before: sale, after: null },
    { key: rowKey(list.id, row.clientId), before: null, after: applyRowWrite(null, list.id, row) },
    { key: listTimeKey(list.id), before: list.updatedAt, after: now },
  ]);
  const errorMessage = 'toasts:sale.returnFailed';
  if (!applyOptimistic(handle, errorMessage, () => returnSaleLocal(clientId, list.id, row, now))) return;

  const promise = enqueueWrite(ctx.gen, async () =>
    returnCollectionSale(clientId, await resolveContainerId(list.id), row.clientId),
  );
  const texts = { errorMessage, goneMessage: GONE };
  yield call(performWrite<SoldAnswer>, { ctx, handle, promise, ...texts, onSuccess: recordSold });
}

export function* deleteSaleWorker({ clientId }: DeleteSaleCommand): SagaIterator<void> {
  const ctx = clientId ? readyContext() : null;
  if (!ctx) return;
  const sale = getSale(clientId);
  if (!sale) {
    notify({ messageKey: GONE });
    return;
  }
  const handle = beginWrite([{ key: saleKey(clientId), before: sale, after: null }]);
  const errorMessage = 'toasts:sale.deleteFailed';
  if (!applyOptimistic(handle, errorMessage, () => write((...tx) => deleteSaleTx(...tx, clientId)))) return;

  const promise = enqueueWrite(ctx.gen, () => deleteCollectionSales([clientId]));
  yield call(performWrite<ServerSaleRow[]>, { ctx, handle, promise, errorMessage });
}

/** Copies are in their list or sold, and never both or neither. */
const sellLocal = (listId: string, row: RowWrite, sale: SaleRecord, updatedAt: number): void =>
  write((...tx) => {
    const isThere = getRow(row.clientId)?.listId === listId;
    if (!isThere || !writeRows(listId, [row], { updatedAt }))
      throw new Error('sell: the row is not in that list on this device');
    putSaleTx(...tx, sale);
  });

const returnSaleLocal = (saleClientId: string, listId: string, row: RowWrite, updatedAt: number): void =>
  write((...tx) => {
    if (!deleteSaleTx(...tx, saleClientId) || !writeRows(listId, [row], { updatedAt }))
      throw new Error('return: the sale or the list is gone on this device');
  });

/** The backend has written a sale, and perhaps the row that its copies came from or went to. */
function recordSold({ sale, row }: { sale: ServerSaleRow; row: ServerItemRow | null }): void {
  const { id, created_at: createdAt, updated_at: updatedAt } = sale;
  if (sale.deleted_at === null) patchConfirmedRowId(saleKey(sale.client_id), { id, createdAt, updatedAt });
  write((...tx) => recordSalesTx(...tx, [sale]));
  if (row) recordRows([row]);
}
