/**
 * The phone's own light or dark look, and the one that the page wears: it follows the phone until its user chose
 * another. Styles know it by the root element's `data-scheme`.
 */
import { device, observeDevice } from '@platform/device';

type ColorScheme = 'light' | 'dark';

const darkness = matchMedia('(prefers-color-scheme: dark)');

const scheme = observeDevice<ColorScheme>(
  () => device.facts.colorScheme ?? (darkness.matches ? 'dark' : 'light'),
  (changed) => darkness.addEventListener('change', changed),
);

/** The key in local storage from which the script in index.html reads the choice before anything is drawn. */
const CHOICE = 'varnelle.colorScheme';

let chosen = localStorage.getItem(CHOICE) as ColorScheme | null;

/** The colour of the browser's own bars, for each scheme. */
const bars = [...document.querySelectorAll<HTMLMetaElement>('meta[name="theme-color"]')].map((meta) => ({
  meta,
  media: meta.media,
}));

function dress() {
  document.documentElement.dataset.scheme = chosen ?? scheme.value;
  for (const { meta, media } of bars) {
    meta.media = !chosen ? media : media.includes(chosen) ? 'all' : 'not all';
  }
}
dress();
scheme.watch(dress);

export const colorScheme = {
  /** The phone's own mode. */
  get current() {
    return scheme.value;
  },

  /** Calls the watcher when the phone's look has changed; returns an unsubscribe function. */
  watch: scheme.watch,

  /** The page wears it at once, and from the first moment of every later start. Null follows the phone. */
  choose(choice: ColorScheme | null): void {
    if (choice === chosen) return;
    chosen = choice;
    dress();
    try {
      if (choice) localStorage.setItem(CHOICE, choice);
      else localStorage.removeItem(CHOICE);
    } catch {
      // The storage is full, so the next start shows the phone's look for a moment.
    }
  },
};
