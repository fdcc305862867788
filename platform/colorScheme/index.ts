/** The phone's own light or dark look, which the app follows unless its user chose one. */
import { device, reading } from '@platform/device';

const darkness = matchMedia('(prefers-color-scheme: dark)');

const scheme = reading<'light' | 'dark'>(
  () => device.facts.colorScheme ?? (darkness.matches ? 'dark' : 'light'),
  (changed) => darkness.addEventListener('change', changed),
);

export const colorScheme = {
  get current() {
    return scheme.value;
  },

  /** Calls the watcher when the look has changed; returns the way out. */
  watch: scheme.watch,
};
