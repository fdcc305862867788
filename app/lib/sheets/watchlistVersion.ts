/** Any screen can open the one sheet that chooses which version of an item a watchlist watches. */
import { createSheetRequestStore, type SheetRequest } from '@app/lib/sheets/sheetRequest';

export type WatchlistVersionPayload = { owner?: unknown; watchlistId: string; itemId: string } & (
  { mode: 'add' } | { mode: 'edit'; /** The entry. */ clientId: string }
);

export type WatchlistVersionRequest = SheetRequest<WatchlistVersionPayload>;

const requests = createSheetRequestStore<WatchlistVersionPayload>();

export const openWatchlistVersion = requests.open;
export const closeWatchlistVersion = (): void => requests.close();
export const getWatchlistVersionRequest = requests.get;
export const useWatchlistVersionRequest = requests.useRequest;
