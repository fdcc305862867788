/** Any cell can open the one sheet that adds copies of its card. */
import { createSheetRequestStore, type SheetRequest } from '@app/lib/sheets/sheetRequest';

export interface QuickAddPayload {
  owner?: unknown;
  itemId: string;
  /** The list that the cell belongs to. */
  listId?: string;
}

export type QuickAddRequest = SheetRequest<QuickAddPayload>;

const requests = createSheetRequestStore<QuickAddPayload>();

export const openQuickAddSheet = requests.open;
export const closeQuickAddSheet = (): void => requests.close();
export const getQuickAddRequest = requests.get;
export const subscribeQuickAdd = requests.subscribe;
export const useQuickAddRequest = requests.useRequest;
