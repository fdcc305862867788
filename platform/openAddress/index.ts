/** Opens an address outside the app: a web page in a tab of its own, a mail in the device's mail app. */
import { device } from '@platform/device';

const SCHEMES = ['http:', 'https:', 'mailto:'];

/** The address wasn't opened: it is incomplete, its scheme may not leave the app, or the device refused. */
export class AddressRefusedError extends Error {
  override name = 'AddressRefusedError';
}

/** Call it straight from a tap: browsers refuse a page that opens others by itself. */
export function openAddress(address: string): void {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (!url || !SCHEMES.includes(url.protocol) || device.facts.refusesAddresses)
    throw new AddressRefusedError();
  if (url.protocol === 'mailto:') {
    // A mail address would leave an empty tab behind if it were opened in a new one.
    location.assign(url);
    return;
  }
  // Asked for "noopener", the browser would no longer tell whether it opened anything.
  const tab = window.open(url, '_blank');
  if (!tab) throw new AddressRefusedError();
  tab.opener = null;
}
