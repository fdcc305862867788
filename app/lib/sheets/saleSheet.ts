/**
 * Requests for the sheets that sell copies and edit sales. The two share one store, so that opening one closes the
 * other.
 */
import { createSheetRequestStore, type SheetRequest } from './sheetRequest';

type SaleSheetOpening =
  | { readonly kind: 'sell'; readonly rowClientId: string; readonly listId: string }
  | { readonly kind: 'edit'; readonly saleClientId: string };

export type SaleSheetRequest = SheetRequest<SaleSheetOpening>;

/** Each request is owned by its kind, so that a closing sheet can't close the one that has taken its place. */
const requests = createSheetRequestStore<SaleSheetOpening & { owner: SaleSheetOpening['kind'] }>();

export const openSellSheet = (rowClientId: string, listId: string): void =>
  requests.open({ owner: 'sell', kind: 'sell', rowClientId, listId });

export const openSaleEditSheet = (saleClientId: string): void =>
  requests.open({ owner: 'edit', kind: 'edit', saleClientId });

export const closeSaleSheet = (kind?: SaleSheetOpening['kind']): void => requests.close(kind);
export const getSaleSheetRequest = (): SaleSheetRequest | null => requests.get();
export const subscribeSaleSheet = requests.subscribe;
export const useSaleSheetRequest = (): SaleSheetRequest | null => requests.useRequest();
