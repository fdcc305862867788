/*
 * Sells copies, takes sales back, corrects and deletes them through the backend's procedures, and
 * checks the rows that these answer. Selling and returning share `sold`, which reads the sale
 * together with the row of copies. All but the deletion hand `failSale` to `ask`, so that the
 * backend's P0002 arrives as `ROW_GONE`.
 */
import { fieldsOf } from '@app/utils/validation';
import { failSale } from './errors';
import { ask, type Client } from './request';
import { listOf, pickCollectionItemRow, pickCollectionSaleRow } from './rows';
import type { SaleInput, SalePatch, ServerSaleRow, SoldAnswer } from './types';

export const sellCollectionItem = (
  client: Client,
  rowClientId: string,
  sale: SaleInput,
): Promise<SoldAnswer> =>
  sold(client.rpc('sell_collection_item', { p_row_client_id: rowClientId, p_sale: sale }));

/** The copies go back into a list, as the row of that client id. */
export const returnCollectionSale = (
  client: Client,
  saleClientId: string,
  listId: string,
  rowClientId: string,
): Promise<SoldAnswer> =>
  sold(
    client.rpc('return_collection_sale', {
      p_client_id: saleClientId,
      p_collection_id: Number(listId),
      p_row_client_id: rowClientId,
    }),
  );

async function sold(request: Parameters<typeof ask>[0]): Promise<SoldAnswer> {
  const { data, status } = await ask(request, failSale);
  const { sale, row } = fieldsOf(data);
  // No row is a valid answer, as after the sale of the last copy, and must not reach the check,
  // which would refuse it as malformed.
  return {
    sale: pickCollectionSaleRow(sale, status),
    row: row == null ? null : pickCollectionItemRow(row, status),
  };
}

export async function updateCollectionSale(
  client: Client,
  saleClientId: string,
  patch: SalePatch,
): Promise<ServerSaleRow> {
  const { data, status } = await ask(
    client.rpc('update_collection_sale', { p_client_id: saleClientId, p_patch: patch }),
    failSale,
  );
  return pickCollectionSaleRow(data, status);
}

export async function deleteCollectionSales(
  client: Client,
  saleClientIds: readonly string[],
): Promise<ServerSaleRow[]> {
  // The answer may have fewer rows than ids were given: a sale that is removed already isn't
  // answered again.
  const { data, status } = await ask(client.rpc('delete_collection_sales', { p_client_ids: saleClientIds }));
  return listOf(data, status).map((row) => pickCollectionSaleRow(row, status));
}
