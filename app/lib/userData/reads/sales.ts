/*
 * Reads recorded sales, one by its client id or those of one list or of all lists.
 */
import { SALE_COLS, toSaleValue, type SaleRecord } from '../salesTable';
import type { StoredSale } from '../storedRows';
import { all, first } from './query';

export function getSale(clientId: string): SaleRecord | undefined {
  const sale = first<StoredSale>(`SELECT ${SALE_COLS} FROM sales WHERE client_id = ?`, [clientId]);
  return sale && toSaleValue(sale);
}

/** Newest first; null asks for all lists. */
export function getSales(listId: string | null): SaleRecord[] {
  const [condition, parameters] = ofList(listId);
  // Sales of the same date come with the highest `local_id` first, which keeps their order stable.
  return all<StoredSale>(
    `SELECT ${SALE_COLS} FROM sales ${condition} ORDER BY sold_date DESC, local_id DESC`,
    parameters,
  ).map(toSaleValue);
}

export function hasSales(listId: string | null): boolean {
  const [condition, parameters] = ofList(listId);
  return first(`SELECT 1 AS x FROM sales ${condition} LIMIT 1`, parameters) !== undefined;
}

/**
 * Gives the condition together with its parameters, so that the placeholders and the values bound
 * to them always agree in number.
 */
const ofList = (listId: string | null): [condition: string, parameters: number[]] =>
  listId === null ? ['', []] : ['WHERE collection_id = ?', [Number(listId)]];
