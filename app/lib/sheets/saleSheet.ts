/** Requests for the sheets for sales. They are mounted beside the tabs, so that any screen can open them. */
import { useSyncExternalStore } from 'react';
import { createSignal } from '@platform/signal';

export type SaleSheetRequest = {
  /** Another number each time, so that a sheet starts afresh even for the same copy or sale. */
  readonly seq: number;
} & (
  | { readonly kind: 'sell'; readonly rowClientId: string; readonly listId: string }
  | { readonly kind: 'edit'; readonly saleClientId: string }
);

let current: SaleSheetRequest | null = null;
let openings = 0;
const changed = createSignal();

function show(request: SaleSheetRequest | null): void {
  current = request;
  changed.emit();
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

export const subscribeSaleSheet = changed.subscribe;

export const useSaleSheetRequest = (): SaleSheetRequest | null =>
  useSyncExternalStore(subscribeSaleSheet, getSaleSheetRequest);
