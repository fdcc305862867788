/**
 * The scanner's current settings. Those that are missing, since they came with a later version, have their defaults.
 */
import { defaultSettings, type ScannerSettings } from '@app/config/scannerSettings';
import { store } from '@app/store/handle';
import { useAppState } from '@app/store/useAppState';

type Stored = Partial<ScannerSettings> | undefined;

let known: Stored;
let complete = defaultSettings;

/** The same object as long as nothing has changed. */
function completed(stored: Stored): ScannerSettings {
  if (stored !== known) {
    known = stored;
    complete = { ...defaultSettings, ...stored };
  }
  return complete;
}

export const getScannerSettings = (): ScannerSettings =>
  completed(store.getState().cardScannerReducer.settings);

export const useScannerSettings = (): ScannerSettings =>
  useAppState(({ cardScannerReducer }) => completed(cardScannerReducer.settings));
