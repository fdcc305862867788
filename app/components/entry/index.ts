/** The sheets that put copies of a card into lists. They stand beside the tabs, for every screen. */
import { closeQuickAddSheet, getQuickAddRequest, useQuickAddRequest } from '@app/lib/sheets/quickAdd';
import { lazySheet } from '@app/components/ui/lazySheet';
import {
  closeEntrySheet,
  getEntrySheetRequest,
  useEntrySheetRequest,
  type EntrySheetOpening,
} from '@app/lib/sheets/entry';

export const QuickAddHost = lazySheet(
  { useRequest: useQuickAddRequest, get: getQuickAddRequest, close: closeQuickAddSheet },
  () => import('./QuickAddSheet'),
);

export const CollectionEntryHost = lazySheet<EntrySheetOpening & { owner?: undefined }>(
  { useRequest: useEntrySheetRequest, get: getEntrySheetRequest, close: closeEntrySheet },
  () => import('./CollectionEntrySheet'),
);
