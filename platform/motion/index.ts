/** Whether the user asked the device for less movement. */
import { observeDevice } from '@platform/device';

const query = matchMedia('(prefers-reduced-motion: reduce)');

const reduced = observeDevice(
  () => query.matches,
  (changed) => query.addEventListener('change', changed),
);

export const motion = {
  get reduced() {
    return reduced.value;
  },

  /** Calls the watcher when the user has changed their mind; returns an unsubscribe function. */
  watch: reduced.watch,
};
