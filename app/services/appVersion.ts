/** Which version runs here, and whether the store has a newer one. */
import { appStore } from '@platform/appStore';
import { AddressRefusedError, openAddress } from '@platform/openAddress';
import { version } from '../../package.json';
import { androidPackage } from '@app/config/appInfo';
import { STORE_HOST } from '@app/config/product';

export const getCurrentVersion = (): string => version;

const STORE_URL = `https://${STORE_HOST}/store/apps/details?id=${androidPackage}`;

/** The pieces as numbers, so that 1.10 comes after 1.9. */
const isNewer = (offered: string, installed: string): boolean =>
  offered.localeCompare(installed, 'en', { numeric: true }) > 0;

/** Asks the store for a newer version. Undefined when it can't be reached. */
export async function needUpdate(): Promise<{ isNeeded: boolean; storeUrl: string } | undefined> {
  const newest = await appStore.newestVersion(version);
  return newest === undefined ? undefined : { isNeeded: isNewer(newest, version), storeUrl: STORE_URL };
}

/** The app's page in the store, in the store's own app where the device has it. */
export function openStorePage(): void {
  for (const address of [`market://details?id=${androidPackage}`, STORE_URL]) {
    try {
      return openAddress(address);
    } catch (error) {
      if (!(error instanceof AddressRefusedError)) throw error;
    }
  }
}
