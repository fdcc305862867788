/** What the sheets for sales are asked to show. They stand beside the tabs, so any screen can ask. */
import { useSyncExternalStore } from 'react';

export type SaleSheetRequest = {
  /** Another number each time, so that a sheet starts afresh even for the same copy or sale. */
  readonly seq: number;
} & (
  | { readonly kind: 'sell'; readonly rowClientId: string; readonly listId: string }
  | { readonly kind: 'edit'; readonly saleClientId: string }
);

let current: SaleSheetRequest | null = null;
let openings = 0;
const listeners = new Set<() => void>();

function show(request: SaleSheetRequest | null): void {
  current = request;
  for (const listener of [...listeners]) listener();
}

export const openSellSheet = (rowClientId: string, listId: string): void =>
  show({ kind: 'sell', rowClientId, listId, seq: ++openings });

export const openSaleEditSheet = (saleClientId: string): void =>
  show({ kind: 'edit', saleClientId, seq: ++openings });

/** A sheet names its kind, so that it can't close the one that has taken its place. */
export function closeSaleSheet(kind?: SaleSheetRequest['kind']): void {
  if (current && (kind === undefined || kind === current.kind)) show(null);
}

export const getSaleSheetRequest = (): SaleSheetRequest | null => current;

export function subscribeSaleSheet(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const useSaleSheetRequest = (): SaleSheetRequest | null =>
  useSyncExternalStore(subscribeSaleSheet, getSaleSheetRequest);
