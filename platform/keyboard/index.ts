/** The keyboard on the screen, which lies over the lower part of the page without making the page smaller. */
import { device, observeDevice } from '@platform/device';

export { isFillingIn } from './typing';

// Smaller differences in height come from the browser's own bars while they slide in or out.
const LOWEST_KEYBOARD = 100;

function coveredHeight() {
  if (!globalThis.visualViewport) return 0;
  const { height, scale } = visualViewport!;
  const covered = Math.round(innerHeight - height * scale);
  return covered < LOWEST_KEYBOARD ? 0 : covered;
}

const height = observeDevice(
  () => device.facts.keyboardHeight ?? coveredHeight(),
  (changed) => globalThis.visualViewport?.addEventListener('resize', changed),
);

export const keyboard = {
  /** In CSS pixels; 0 while no keyboard shows. */
  get height() {
    return height.value;
  },

  /** Calls the watcher when the keyboard shows, hides or changes its height; returns an unsubscribe function. */
  watch: height.watch,

  /**
   * Hides the keyboard on the screen, for which the field has to lose the focus. With a hardware keyboard nothing is
   * covered, and the focus stays.
   */
  hide() {
    if (height.value > 0) keyboard.dismiss();
  },

  /** Ends typing: the field loses the focus, and the keyboard goes. */
  dismiss() {
    const focused = document.activeElement;
    if (focused instanceof HTMLElement && focused.matches('input, textarea, [contenteditable]'))
      focused.blur();
    if (device.facts.keyboardHeight) device.change({ keyboardHeight: 0 });
  },
};
