/** Whether the phone has a network. That it has one doesn't mean that a server can be reached through it. */
import { device, reading } from '@platform/device';

const online = reading(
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
  // What the browser's own requests say when there is no network.
  if (cut) connection.abort(new TypeError('Failed to fetch'));
  else connection = new AbortController();
}
drive();
device.watch(drive);

/**
 * For the abilities that send requests: ends those that run when the device is driven offline, and refuses new ones
 * until it is online again. Without a network of its own the browser does so by itself.
 */
export const connectionSignal = (): AbortSignal => connection.signal;
