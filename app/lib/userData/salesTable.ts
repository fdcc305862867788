/**
 * Recorded sales: how one is stored, what of the backend's answers counts as one, and the changes that others combine
 * within their own writes.
 */
import type { ResidentDatabase, Value } from '@platform/sqlite';
import type { ServerSaleRow } from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import type { ChangeBuilder } from './changes';
import { applyPurchaseKeys, isCurrencyCode, NO_PURCHASE } from './fields';
import type { CollectionRow } from './records';
import { sameCopies } from './sameCopies';
import {
  COPIES_COLS,
  copiesBinds,
  copiesOf,
  numberOf,
  storedCopies,
  textOf,
  type StoredSale,
} from './storedRows';

/** The copies as they were when they were sold, and what became of them. */
export interface SaleRecord extends Omit<CollectionRow, 'listId'> {
  listId: string | null;
  /** The backend's time of the row that the copies came from. */
  acquiredAt: string | null;
  /** For the whole sale. */
  soldPrice: number;
  /** Of the price, the fees and the shipping. */
  soldPriceCurrency: string;
  fees: number | null;
  shipping: number | null;
  venue: string | null;
  /** The day, as in 2026-12-24. */
  soldDate: string;
  soldNote: string | null;
}

const WRITTEN_COLUMNS =
  `client_id, id, collection_id, item_id, ${COPIES_COLS}, acquired_at, sold_price, sold_price_currency, fees, shipping, venue, sold_date, sold_note, created_at, updated_at`.split(
    ', ',
  );

export const SALE_COLUMN_NAMES: readonly string[] = ['local_id', ...WRITTEN_COLUMNS];
export const SALE_COLS = SALE_COLUMN_NAMES.join(', ');

const PUT_SALE = `
  INSERT INTO sales (${WRITTEN_COLUMNS.join(', ')}) VALUES (${WRITTEN_COLUMNS.map(() => '?').join(', ')})
  ON CONFLICT (client_id) DO UPDATE SET ${WRITTEN_COLUMNS.slice(1)
    .map((column) => `${column} = excluded.${column}`)
    .join(', ')}`;

export function toSaleValue(sale: StoredSale): SaleRecord {
  const copies = copiesOf(sale);
  return {
    clientId: sale.client_id,
    listId: sale.collection_id === null ? null : String(sale.collection_id),
    itemId: String(sale.item_id),
    ...copies,
    condition: copies.grade ? null : copies.condition,
    acquiredAt: sale.acquired_at,
    soldPrice: sale.sold_price,
    soldPriceCurrency: sale.sold_price_currency,
    fees: sale.fees,
    shipping: sale.shipping,
    venue: sale.venue,
    soldDate: sale.sold_date,
    soldNote: sale.sold_note,
    id: sale.id,
    createdAt: sale.created_at,
    updatedAt: sale.updated_at,
  };
}

/** Null when the backend's row is no valid sale. */
export function saleOfServerRow(row: ServerSaleRow): SaleRecord | null {
  const soldPrice = numberOf(row.sold_price);
  const soldDate = textOf(row.sold_date)?.slice(0, 10) ?? '';
  const valid =
    soldPrice !== null &&
    soldPrice >= 0 &&
    isCurrencyCode(row.sold_price_currency) &&
    /^\d{4}-\d{2}-\d{2}$/.test(soldDate) &&
    Number.isInteger(row.quantity) &&
    row.quantity > 0 &&
    Number.isInteger(row.item_id);
  if (!valid) return null;
  return toSaleValue({
    ...row,
    ...storedCopies(row),
    local_id: 0,
    collection_id: row.collection_id ?? null,
    acquired_at: textOf(row.acquired_at),
    sold_price: soldPrice,
    fees: numberOf(row.fees),
    shipping: numberOf(row.shipping),
    venue: textOf(row.venue) || null,
    sold_date: soldDate,
    sold_note: textOf(row.sold_note) || null,
  });
}

/** Whether two sales say the same, whatever their ids. */
export const sameSale = (a: SaleRecord, b: SaleRecord): boolean =>
  sameCopies(a, b) && OWN_FIELDS.every((field) => a[field] === b[field]);

const OWN_FIELDS = [
  'acquiredAt',
  'soldPrice',
  'soldPriceCurrency',
  'fees',
  'shipping',
  'venue',
  'soldDate',
  'soldNote',
] as const satisfies (keyof SaleRecord)[];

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

// Nobody is told: the two times show nowhere.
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
  ...copiesBinds(sale),
  sale.acquiredAt,
  sale.soldPrice,
  sale.soldPriceCurrency,
  sale.fees,
  sale.shipping,
  sale.venue,
  sale.soldDate,
  sale.soldNote,
  sale.createdAt,
  sale.updatedAt,
];
