/*
 * Sends sales of copies to the backend and stores its answers on the device. Selling, editing and
 * returning share one last step, which brings the rollback values up to date, then the sales
 * table, then the row of copies if the answer has one. Deleting takes nothing over from its
 * answer.
 */
import { write } from '@app/lib/userData/db';
import { recordSalesTx } from '@app/lib/userData/salesTable';
import {
  deleteCollectionSales,
  returnCollectionSale,
  sellCollectionItem,
  updateCollectionSale,
  type SaleInput,
  type SalePatch,
  type ServerItemRow,
  type ServerSaleRow,
  type SoldAnswer,
} from '@app/services/userData';
import { recordRows } from '../collectionRows';
import { saleKey } from '../keys';
import { patchConfirmedRowId, resolveContainerId } from '../pending';
import { changeKind } from './kind';

const goneMessage = 'toasts:sale.gone';

export const sell = changeKind<{ rowClientId: string; sale: SaleInput }, SoldAnswer>({
  errorMessage: 'toasts:sale.sellFailed',
  send: ({ rowClientId, sale }) => sellCollectionItem(rowClientId, sale),
  confirmed: recordSold,
});

export const editSale = changeKind<{ clientId: string; patch: SalePatch }, ServerSaleRow>({
  errorMessage: 'toasts:sale.editFailed',
  goneMessage,
  send: ({ clientId, patch }) => updateCollectionSale(clientId, patch),
  confirmed: (sale) => recordSold({ sale, row: null }),
});

export const returnSale = changeKind<{ clientId: string; listId: string; rowClientId: string }, SoldAnswer>({
  errorMessage: 'toasts:sale.returnFailed',
  goneMessage,
  // The list may still go by a temporary id, so the backend's id is awaited first. The sale and
  // the row go by client ids and need no such step.
  send: async ({ clientId, listId, rowClientId }) =>
    returnCollectionSale(clientId, await resolveContainerId(listId), rowClientId),
  confirmed: recordSold,
});

export const deleteSale = changeKind<{ clientId: string }>({
  errorMessage: 'toasts:sale.deleteFailed',
  send: ({ clientId }) => deleteCollectionSales([clientId]),
});

/** Stores a sale as the backend has written it, with the row that its copies came from or went to. */
function recordSold({ sale, row }: { sale: ServerSaleRow; row: ServerItemRow | null }): void {
  const { id, created_at: createdAt, updated_at: updatedAt } = sale;
  // A sale that comes back deleted leaves the rollback values alone, but is still handed to the
  // sales table.
  if (sale.deleted_at === null) patchConfirmedRowId(saleKey(sale.client_id), { id, createdAt, updatedAt });
  write((...tx) => recordSalesTx(...tx, [sale]));
  if (row) recordRows([row]);
}
