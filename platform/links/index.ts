/** Addresses that reach the app from outside: from other apps, widgets and notifications. */
import { device } from '@platform/device';
import { launch } from '@platform/launch';

export const links = {
  /** The one that started the app, if one did. */
  first: launch.link,

  /** It has been opened: the page no longer bears its address, so that starting again doesn't open it again. */
  forget(address: string): void {
    if (address === location.href) history.replaceState(history.state, '', import.meta.env.BASE_URL);
  },

  /** Hears of every later one; returns the way out. */
  on: (listener: (address: string) => void): (() => void) =>
    device.on('link', (address) => {
      listener(address);
      return true;
    }),
};
