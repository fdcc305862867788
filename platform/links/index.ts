/** Addresses that reach the app from outside: from other apps, widgets and notifications. */
import { device } from '@platform/device';
import { launch } from '@platform/launch';

export const links = {
  /** The one that started the app, if one did. */
  first: launch.link,

  /** Hears of every later one; returns the way out. */
  on: (listener: (address: string) => void): (() => void) =>
    device.on('link', (address) => {
      listener(address);
      return true;
    }),
};
