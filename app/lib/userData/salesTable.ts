/**
 * Recorded sales: how one is stored, what of the backend's answers counts as one, and the changes that others combine
 * within their own writes.
 */
import type { ResidentDatabase, Value } from '@platform/sqlite';
import type { ServerSaleRow } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import type { ChangeBuilder } from './changes';
import { sameCopies } from './copies';
import { COPY, SALE_TERMS, type SaleTerms } from './details';
import { applyPurchaseKeys, isCurrencyCode, NO_PURCHASE } from './fields';
import type { CollectionRow } from './records';
import type { StoredSale } from './storedRows';

/** The copies as they were when they were sold, and what became of them. */
export interface SaleRecord extends Omit<CollectionRow, 'listId'>, SaleTerms {
  listId: string | null;
}

const WRITTEN_COLUMNS = [
  ...['client_id', 'id', 'collection_id', 'item_id'],
  ...COPY.columns,
  ...SALE_TERMS.columns,
  ...['created_at', 'updated_at'],
];

export const SALE_COLUMN_NAMES: readonly string[] = ['local_id', ...WRITTEN_COLUMNS];
export const SALE_COLS = SALE_COLUMN_NAMES.join(', ');

const PUT_SALE = `
  INSERT INTO sales (${WRITTEN_COLUMNS.join(', ')}) VALUES (${WRITTEN_COLUMNS.map(() => '?').join(', ')})
  ON CONFLICT (client_id) DO UPDATE SET ${WRITTEN_COLUMNS.slice(1)
    .map((column) => `${column} = excluded.${column}`)
    .join(', ')}`;

export const toSaleValue = (sale: StoredSale | ServerSaleRow): SaleRecord => ({
  clientId: sale.client_id,
  listId: sale.collection_id === null ? null : String(sale.collection_id),
  itemId: String(sale.item_id),
  ...COPY.read(sale),
  ...SALE_TERMS.read(sale),
  id: sale.id,
  createdAt: sale.created_at,
  updatedAt: sale.updated_at,
});

/** Null when the backend's row is no valid sale. */
export function saleOfServerRow(row: ServerSaleRow): SaleRecord | null {
  const sale = toSaleValue(row);
  const { quantity, soldPrice, soldPriceCurrency, soldDate } = sale;
  const isValid =
    soldPrice >= 0 &&
    isCurrencyCode(soldPriceCurrency) &&
    soldDate !== '' &&
    Number.isInteger(quantity) &&
    quantity > 0;
  return isValid ? sale : null;
}

/** Whether two sales say the same, whatever their ids. */
export const sameSale = (a: SaleRecord, b: SaleRecord): boolean => sameCopies(a, b) && SALE_TERMS.same(a, b);

export const normaliseSale = (sale: SaleRecord): SaleRecord => ({
  ...sale,
  condition: sale.grade ? null : sale.condition,
  ...applyPurchaseKeys(NO_PURCHASE, sale),
});

export const saleLocalTx = (database: ResidentDatabase, clientId: string): StoredSale | null =>
  database.first<StoredSale>(`SELECT ${SALE_COLS} FROM sales WHERE client_id = ?`, [clientId]) ?? null;

export function putSaleTx(database: ResidentDatabase, changes: ChangeBuilder, record: SaleRecord): void {
  const sale = normaliseSale(record);
  const stored = saleLocalTx(database, sale.clientId);
  if (stored && stored.id === sale.id && sameSale(toSaleValue(stored), sale)) return;
  if (sale.id !== null && sale.id !== stored?.id)
    evictSaleIdTx(database, changes, sale.id, stored?.local_id ?? null);
  database.run(PUT_SALE, saleBinds(sale));
  changes.touchSales();
}

/** False when there was no such sale. */
export function deleteSaleTx(database: ResidentDatabase, changes: ChangeBuilder, clientId: string): boolean {
  const deleted = database.run('DELETE FROM sales WHERE client_id = ?', [clientId]) > 0;
  if (deleted) changes.touchSales();
  return deleted;
}

export function restoreSalesTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  deletes: readonly string[],
  upserts: readonly SaleRecord[],
): void {
  for (const clientId of deletes) deleteSaleTx(database, changes, clientId);
  for (const sale of upserts) putSaleTx(database, changes, sale);
}

/** Takes over what a sync brought. */
export function mergeSalesTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerSaleRow[],
): void {
  for (const row of rows) {
    if (row.deleted_at) {
      deleteSaleTx(database, changes, row.client_id);
      continue;
    }
    const sale = saleOfServerRow(row);
    if (!sale) {
      recordErrorOnce(new Error(`The backend's sale ${row.id} makes no sense`));
      continue;
    }
    putSaleTx(database, changes, sale);
    stampTx(database, row);
  }
}

/** Gives the sales of a confirmed write their ids. */
export function recordSalesTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerSaleRow[],
): void {
  for (const row of rows) {
    const stored = row.deleted_at ? null : saleLocalTx(database, row.client_id);
    if (!stored) continue;
    if (stored.id !== row.id) {
      evictSaleIdTx(database, changes, row.id, stored.local_id);
      database.run('UPDATE sales SET id = ? WHERE local_id = ?', [row.id, stored.local_id]);
      changes.touchSales();
    }
    stampTx(database, row);
  }
}

/** A stale copy under another client id must not keep a sale from its own backend id. */
function evictSaleIdTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  id: number,
  keptLocalId: number | null,
): void {
  if (database.run('DELETE FROM sales WHERE id = ? AND local_id IS NOT ?', [id, keptLocalId]))
    changes.touchSales();
}

// Notes no change, since these two times are shown nowhere.
function stampTx(database: ResidentDatabase, row: ServerSaleRow): void {
  database.run('UPDATE sales SET created_at = coalesce(?, created_at), updated_at = ? WHERE client_id = ?', [
    row.created_at ?? null,
    row.updated_at,
    row.client_id,
  ]);
}

const saleBinds = (sale: SaleRecord): Value[] => [
  sale.clientId,
  sale.id,
  sale.listId === null ? null : Number(sale.listId),
  Number(sale.itemId),
  ...COPY.values(sale),
  ...SALE_TERMS.values(sale),
  sale.createdAt,
  sale.updatedAt,
];
