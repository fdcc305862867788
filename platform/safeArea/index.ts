/**
 * How far the status bar, cut-outs and the system's own gestures reach into the screen. Styles take the insets from
 * the custom properties --safe-area-top, -bottom, -left and -right, which this module keeps on the page.
 */
import { device, observeDevice, type Insets } from '@platform/device';

const SIDES = ['top', 'bottom', 'left', 'right'] as const;

const page = document.documentElement;

function measure(known?: Insets): Insets {
  for (const side of SIDES) {
    const driven = device.facts.insets && `${device.facts.insets[side]}px`;
    page.style.setProperty(`--safe-area-${side}`, driven ?? `env(safe-area-inset-${side}, 0px)`);
  }
  const styles = getComputedStyle(page);
  const [top, bottom, left, right] = SIDES.map((side) =>
    parseFloat(styles.getPropertyValue(`--safe-area-${side}`)),
  ) as [number, number, number, number];
  const insets = { top, bottom, left, right };
  return known && SIDES.every((side) => known[side] === insets[side]) ? known : insets;
}

const insets = observeDevice(measure, (changed) => addEventListener('resize', changed));

export const safeArea = {
  /** In CSS pixels; the same record until one of them changes. */
  get insets() {
    return insets.value;
  },

  /** Calls the watcher when the insets change; returns an unsubscribe function. */
  watch: insets.watch,
};
