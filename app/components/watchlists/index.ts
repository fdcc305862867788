/** The sheets that say what is watched. They stand beside the tabs, for every screen. */
import { useMemo } from 'react';
import { hideWatchlistPicker } from '@app/actions/tempActions';
import { lazySheet } from '@app/components/ui/lazySheet';
import type { SheetRequest } from '@app/lib/sheets/sheetRequest';
import {
  closeWatchlistVersion,
  getWatchlistVersionRequest,
  useWatchlistVersionRequest,
  type WatchlistVersionPayload,
} from '@app/lib/sheets/watchlistVersion';
import { store } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';

export interface WatchlistPickerPayload {
  owner?: undefined;
  itemId: string;
}

/** The item's id is the request's number, since opening the picker twice for one item shows the same. */
const asRequest = (picker: { itemId: string } | null): SheetRequest<WatchlistPickerPayload> | null =>
  picker && { itemId: picker.itemId, seq: Number(picker.itemId) };

export const WatchlistPickerHost = lazySheet<WatchlistPickerPayload>(
  {
    useRequest: () => {
      const picker = useAppState(({ tempReducer }) => tempReducer.watchlistPicker);
      return useMemo(() => asRequest(picker), [picker]);
    },
    get: () => asRequest(store.getState().tempReducer.watchlistPicker),
    close: () => void store.dispatch(hideWatchlistPicker()),
  },
  () => import('./WatchlistPickerSheet'),
);

export const WatchlistVersionHost = lazySheet<WatchlistVersionPayload>(
  {
    useRequest: useWatchlistVersionRequest,
    get: getWatchlistVersionRequest,
    close: closeWatchlistVersion,
  },
  () => import('./WatchlistVersionSheet'),
);
