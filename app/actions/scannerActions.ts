import type { ScannerSettings } from '@app/config/scannerSettings';

export const updateSetting = <Key extends keyof ScannerSettings>(
  setting: Key,
  value: ScannerSettings[Key],
) => ({ type: 'SCANNER_UPDATE_SETTING' as const, setting, value });

/** Without keys everything goes back to how it was at first. */
export const resetDefaultSettings = (keys?: readonly (keyof ScannerSettings)[]) => ({
  type: 'SCANNER_RESET_DEFAULT_SETTINGS' as const,
  keys,
});

/** Without a value it turns the other way. */
export const toggleTooltipModal = (value?: boolean) => ({ type: 'TOGGLE_TOOLTIP_MODAL' as const, value });

/** Without a value it turns the other way. */
export const toggleCenteringTooltipModal = (value?: boolean) => ({
  type: 'TOGGLE_CENTERING_TOOLTIP_MODAL' as const,
  value,
});
