/** Whether the phone has a network. That it has one doesn't mean that a server can be reached through it. */
import { device, observeDevice } from '@platform/device';

const online = observeDevice(
  () => device.facts.online ?? navigator.onLine,
  (changed) => {
    addEventListener('online', changed);
    addEventListener('offline', changed);
  },
);

export const network = {
  get online() {
    return online.value;
  },

  /** Calls the watcher after every change; returns an unsubscribe function. */
  watch: online.watch,
};

let connection = new AbortController();

function drive() {
  const cut = device.facts.online === false;
  if (cut === connection.signal.aborted) return;
  // The error that browsers report for requests without a network.
  if (cut) connection.abort(new TypeError('Failed to fetch'));
  else connection = new AbortController();
}
drive();
device.watch(drive);

/**
 * Aborts running requests when the device is set offline by the drawn phone or a test, and makes new ones fail until it
 * is online again. When the network is really gone, the browser does this by itself.
 */
export const connectionSignal = (): AbortSignal => connection.signal;
