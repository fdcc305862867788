/*
 * Keeps the scanner's settings and two flags for help. `defaultSettings` decides which settings
 * may be written, and a reset takes its values from there. An update with an unknown name returns
 * the same state object, so it doesn't count as a change.
 */
import type {
  resetDefaultSettings,
  toggleCenteringTooltipModal,
  toggleTooltipModal,
} from '@app/actions/scannerActions';
import { defaultSettings, SETTING_KEYS, type ScannerSettings } from '@app/config/scannerSettings';
import { createReducer } from '../createReducer';

interface CardScannerState {
  /** Settings that came with a later version may be missing: merge this over `defaultSettings`. */
  readonly settings: ScannerSettings;
  /** Help that is still to be shown. */
  readonly showTooltipModal: boolean;
  readonly showCenteringTooltipModal: boolean;
}

export const initialState: CardScannerState = {
  settings: { ...defaultSettings },
  showTooltipModal: true,
  showCenteringTooltipModal: true,
};

/**
 * Inherited names such as `toString` don't pass, as they would with `in`.
 */
const isSetting = (key: string): key is keyof ScannerSettings => Object.hasOwn(defaultSettings, key);

export const cardScannerReducer = createReducer(initialState, {
  SCANNER_UPDATE_SETTING: (state, { setting, value }: { setting: string; value: unknown }) =>
    isSetting(setting) ? { ...state, settings: { ...state.settings, [setting]: value } } : state,
  SCANNER_RESET_DEFAULT_SETTINGS: (state, { keys }: ReturnType<typeof resetDefaultSettings>) => {
    // Without an array everything goes back; an empty array resets nothing.
    if (!Array.isArray(keys)) return { ...state, settings: { ...defaultSettings } };
    // Keys outside `SETTING_KEYS` are dropped, and a key given twice counts once.
    const reset = SETTING_KEYS.filter((key) => keys.includes(key)).map((key) => [key, defaultSettings[key]]);
    return { ...state, settings: { ...state.settings, ...Object.fromEntries(reset) } };
  },
  // Without a value the flag flips. A given `false` is kept, since `??` replaces only null and
  // undefined.
  TOGGLE_TOOLTIP_MODAL: (state, { value }: ReturnType<typeof toggleTooltipModal>) => ({
    ...state,
    showTooltipModal: value ?? !state.showTooltipModal,
  }),
  TOGGLE_CENTERING_TOOLTIP_MODAL: (state, { value }: ReturnType<typeof toggleCenteringTooltipModal>) => ({
    ...state,
    showCenteringTooltipModal: value ?? !state.showCenteringTooltipModal,
  }),
});
