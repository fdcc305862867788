/** How much room the app has on the screen. */
import { observeDevice } from '@platform/device';

interface Size {
  width: number;
  height: number;
}

const measure = (known?: Size): Size =>
  known?.width === innerWidth && known.height === innerHeight
    ? known
    : { width: innerWidth, height: innerHeight };

const size = observeDevice(measure, (changed) => addEventListener('resize', changed));

export const windowSize = {
  /** In CSS pixels; the same record until one of them changes. */
  get current() {
    return size.value;
  },

  /** How many pixels of the screen make one CSS pixel. */
  get pixelRatio() {
    return devicePixelRatio;
  },

  /** Calls the watcher when the phone was turned or unfolded, or the window made larger; returns an unsubscribe function. */
  watch: size.watch,
};
