/** Addresses that reach the app from outside: from other apps, widgets and notifications. */
import { device } from '@platform/device';
import { launch } from '@platform/launch';

declare global {
  /** Only some browsers have it, and only for installed apps. */
  var launchQueue: { setConsumer(consumer: (launch: { targetURL?: string }) => void): void } | undefined;
}

// The installed app has one window: a link that is opened while it runs comes here instead of opening a second one. The
// first launch is the page's own address.
globalThis.launchQueue?.setConsumer(({ targetURL }) => {
  if (targetURL && targetURL !== launch.link && targetURL !== location.href) device.send('link', targetURL);
});

const opened = new Set<string>();

function clearAddress() {
  if (opened.has(location.href)) history.replaceState(history.state, '', import.meta.env.BASE_URL);
}
// History entries that were added for the back button while a link waited all have its address.
addEventListener('popstate', clearAddress);

export const links = {
  /** The link that started the app, if one did. */
  first: launch.link,

  /** Takes an opened link out of the page's address, so that a reload doesn't open it again. */
  forget(address: string): void {
    opened.add(address);
    clearAddress();
  },

  /** Calls the listener for every later link; returns an unsubscribe function. */
  on: (listener: (address: string) => void): (() => void) =>
    device.on('link', (address) => {
      listener(address);
      return true;
    }),
};
