import { createContext, use, useSyncExternalStore, type ReactNode } from 'react';
import { loadLargeTexts } from '@platform/keyValue';
import { ensureV3DeviceRemap } from '@app/lib/v3Import/deviceRemap';
import { createScanList, type ScanList, type ScanListData } from './scanList';

export type { ScanList, ScanListData } from './scanList';
export { waitsForChoice } from './choices';
export { getCombineSummary, type CombineSummary } from './combine';
export * from './defaults';
export { MOST_BY_TAPS } from './edits';
export { idCache } from './idCache';
export type { MatchGroup, MatchSelection, ScanSource } from './matches';
export { SCAN_LIST_SORTS, sortScanListIds, type ScanListSort } from './order';
export { getScanRowValue, getScanRowValueConvertedWithSymbol } from './rowValue';

let opened: Promise<ScanList> | undefined;

/** The app's one list. It stays for as long as the app runs, whatever is on the screen. */
export function openScanList(): Promise<ScanList> {
  opened ??= loadLargeTexts()
    .then(ensureV3DeviceRemap)
    .then(createScanList, (error) => {
      opened = undefined;
      throw error;
    });
  return opened;
}

const ScanListContext = createContext<ScanList | undefined>(undefined);

/** Opens the list for everything inside, which appears once it has been read. */
export const ScanListProvider = ({ children }: { children: ReactNode }) => (
  <ScanListContext value={use(openScanList())}>{children}</ScanListContext>
);

function useScanList(hook: string): ScanList {
  const list = use(ScanListContext);
  if (!list) throw new Error(`${hook} must be used within a ScanListProvider`);
  return list;
}

/** Renders only when the part that `select` returns has changed. */
export function useScanListData<Part>(select: (data: ScanListData) => Part): Part {
  const list = useScanList('useScanListData');
  return useSyncExternalStore(list.subscribe, () => select(list.data));
}

/** Always the same object. Its `data` is always the latest, also in the middle of an event. */
export const useScanListActions = (): ScanList => useScanList('useScanListActions');
