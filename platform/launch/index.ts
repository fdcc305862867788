/** How this run of the app began. It stays as it was at the start, whatever happens later. */
import { device, type Launch } from '@platform/device';
import { hasComeBack } from '@platform/restart';

declare global {
  interface Document {
    /** True when the browser had dropped this page to save memory. Not every browser tells. */
    readonly wasDiscarded?: boolean;
  }
}

/** Reads the notification from the URL's hash, where the service worker puts it when a tap opens the page. */
function takeNotification(): Launch['notification'] {
  const [, text] = /^#notification=(.+)$/.exec(location.hash) ?? [];
  if (!text) return undefined;
  history.replaceState(history.state, '', import.meta.env.BASE_URL);
  try {
    return JSON.parse(decodeURIComponent(text));
  } catch {
    return undefined;
  }
}
const notification = device.launch.notification ?? takeNotification();

const restored = device.launch.restored ?? (document.wasDiscarded || hasComeBack);

/** The page's own address, unless it is only the one where the app always starts. */
function pageAddress() {
  const startPage = new URL(import.meta.env.BASE_URL, location.origin);
  return location.href === startPage.href ? undefined : location.href;
}

export const launch = {
  /** The system had ended the app, or the app itself had to start again, and the user now comes back to it. */
  restored,
  /** The address that the launch carried. A restored page still bears its old one, which was opened long ago. */
  link: device.launch.link ?? (restored ? undefined : pageAddress()),
  notification,
} as const;
