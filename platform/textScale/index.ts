/**
 * How large the user wants texts. Styles follow by themselves when they give sizes in rem; this is for what has to be
 * calculated. A text that may only grow so far says so in its own style: `font-size: min(0.75rem, 15.6px)` ends at 1.3.
 */
import { observeDevice } from '@platform/device';

/** Pixels of a rem where the user has chosen nothing. */
const USUAL_REM = 16;

const page = document.documentElement;

const scale = observeDevice(
  () => parseFloat(getComputedStyle(page).fontSize) / USUAL_REM,
  (changed) => {
    // There is no event for a new text size, so the size of an element in rem is observed.
    const rem = page.appendChild(document.createElement('div'));
    rem.style.cssText = 'position: absolute; visibility: hidden; inline-size: 1rem';
    new ResizeObserver(changed).observe(rem);
  },
);

export const textScale = {
  /** 1 is the usual size, 2 is twice as large. */
  get current() {
    return scale.value;
  },

  /** Calls the watcher after every change; returns a function that stops it. */
  watch: scale.watch,
};
