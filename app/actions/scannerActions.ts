import type { ScannerSettings } from '@app/config/scannerSettings';

export const updateSetting = <Key extends keyof ScannerSettings>(
  setting: Key,
  value: ScannerSettings[Key],
) => ({ type: 'SCANNER_UPDATE_SETTING' as const, setting, value });

/** Resets these settings, or all of them without keys. */
export const resetDefaultSettings = (keys?: readonly (keyof ScannerSettings)[]) => ({
  type: 'SCANNER_RESET_DEFAULT_SETTINGS' as const,
  keys,
});

/** Without a value it toggles. */
export const toggleTooltipModal = (value?: boolean) => ({ type: 'TOGGLE_TOOLTIP_MODAL' as const, value });

/** Without a value it toggles. */
export const toggleCenteringTooltipModal = (value?: boolean) => ({
  type: 'TOGGLE_CENTERING_TOOLTIP_MODAL' as const,
  value,
});
