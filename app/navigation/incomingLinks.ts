/**
 * Deep links from outside the app. Until the app is up the latest one waits; after that each opens its page at once, or
 * as soon as the app is unlocked.
 */
import { links } from '@platform/links';
import { runWhenUnlocked, subscribeHeldUrls } from '@app/lib/biometricLock';
import { leaveSheets } from '@app/lib/sheets/leave';
import { isWidgetUrl } from '@app/lib/widgets/links';
import { recordErrorOnce } from '@app/utils/logs';
import { pathOfLink, targetOfLink } from './linkingConfig';
import NavigationService from './NavigationService';
import { handleWidgetUrl } from './widgetLinks';

let isWaiting = true;
let pending: string | undefined;

function open(address: string) {
  const target = targetOfLink(address);
  if (target) {
    leaveSheets(() => void NavigationService.navigate('Tabs', target));
    links.forget(address);
    return;
  }
  // Never the whole address: it may carry the key of a private list.
  const path = pathOfLink(address);
  if (path) recordErrorOnce(new Error(`Deep link replay could not resolve path: ${path}`));
}

function receive(address: string) {
  if (isWidgetUrl(address)) handleWidgetUrl(address);
  else if (isWaiting) pending = address;
  else open(address);
}

export function startReceivingLinks(): void {
  if (links.first !== undefined) receive(links.first);
  subscribeHeldUrls(receive);
}

/** To be called once the app is up: opens the link that has waited. */
export function openPendingLink(): void {
  isWaiting = false;
  const address = pending;
  pending = undefined;
  if (address !== undefined) runWhenUnlocked(() => open(address));
}
