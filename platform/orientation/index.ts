/** Which way the screen stands, and keeping it upright. */
import { device, observeDevice } from '@platform/device';

type Orientation = 'portrait' | 'landscape';

const standing = observeDevice<Orientation>(
  () =>
    device.facts.orientation ?? (screen.orientation.type.startsWith('portrait') ? 'portrait' : 'landscape'),
  (changed) => screen.orientation.addEventListener('change', changed),
);

export const orientation = {
  get current() {
    return standing.value;
  },

  /** Calls the watcher when the screen has turned; returns an unsubscribe function. */
  watch: standing.watch,

  /** Keeps the screen upright, not upside down. Rejects where the browser doesn't let a page decide. */
  async lockUpright(): Promise<void> {
    device.change({ orientationLock: 'portrait' });
    if (!device.facts.orientation) await screen.orientation.lock('portrait-primary');
  },

  /** Lets the screen turn with the phone again. */
  unlock() {
    device.change({ orientationLock: undefined });
    if (!device.facts.orientation) screen.orientation.unlock();
  },
};
