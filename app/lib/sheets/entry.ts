/** Opens the sheet for one copy of a card, from wherever the card is seen. The sheet itself stands beside the tabs. */
import { createSheetRequestStore, type SheetRequest } from './sheetRequest';

interface Addition {
  mode: 'add';
  /** The list that the new copy goes to. */
  listId: string;
  /** Preselected values. Without them the sheet chooses what is usual for the card. */
  variant?: string;
  condition?: string;
  language?: string;
}

interface Edit {
  mode: 'edit';
  /** Names the copy. */
  clientId: string;
}

export type EntrySheetOpening = { itemId: string } & (Addition | Edit);
export type EntrySheetRequest = SheetRequest<EntrySheetOpening>;

const requests = createSheetRequestStore<EntrySheetOpening & { owner?: undefined }>();

export const openEntrySheet = (request: EntrySheetOpening): void => requests.open(request);
export const closeEntrySheet = (): void => requests.close();
export const getEntrySheetRequest = (): EntrySheetRequest | null => requests.get();
export const subscribeEntrySheet = requests.subscribe;
export const useEntrySheetRequest = (): EntrySheetRequest | null => requests.useRequest();
