import { device } from '@platform/device';

/** Shows the app's own page in the system's settings. False where the app can't lead there, as in every browser. */
export function openSystemSettings(): boolean {
  if (!device.system?.openSettings) return false;
  device.system.openSettings();
  return true;
}
