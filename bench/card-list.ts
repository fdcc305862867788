/*
 * Measures a catalog of some 30,000 cards: the time to filter and sort them, and how smoothly a
 * long list scrolls in each view. One run on a single page installs the catalog, times the
 * sorting, flings through the three views and takes the plain frames for comparison. The rows
 * exported at the end only pick their figures from that shared run, so whichever is measured first
 * waits for all of it.
 */
import type { Page } from 'playwright-core';
import { plainFrames } from './plain';
import { measuredOnce, median, slowDown, stopRecordingDownloads, withPageOnDisk, type Row } from './row';

/**
 * These name only types, so nothing of the modules is loaded here. The code inside the page gets
 * the modules themselves through `platform` and `catalog`.
 */
type Bootstrap = typeof import('@app/lib/catalog/bootstrap');
type Db = typeof import('@app/lib/catalog/db');
type KeyValue = typeof import('@platform/keyValue');
type Queries = typeof import('@app/lib/catalog/queries');
type Sorting = typeof import('@app/lib/catalog/sortCards');

/**
 * These are also the exact labels in the app's View menu, by which `fling` finds them.
 */
const VIEWS = ['Grid', 'Grid with Details', 'List'];
const ORDERS = ['nameasc', 'cardasc', 'dexasc', 'rarityasc', 'datedesc', 'pricedesc'];
const ROUNDS = 5;
/** Where in the list flicks begin, as fractions of its length. The one at the end goes up. */
const PLACES = [0, 0.25, 0.5, 0.75, 1];
/**
 * With five places, this makes ten flicks for each view.
 */
const FLICKS_A_PLACE = 2;

/** Measured together, since installing some 30,000 cards takes long. */
const measurements = measuredOnce((bench) =>
  withPageOnDisk(bench, (page) => measureAll(page, bench.address), { serviceWorkers: 'block' }),
);

async function measureAll(page: Page, address: string) {
  // The stored values are loaded first, then the catalog is installed. Both the sorting and the
  // app opened later read what this step leaves behind.
  await page.evaluate(async () => {
    await (await platform<KeyValue>('keyValue')).loadKeyValues();
    await (await catalog<Bootstrap>('bootstrap')).bootstrapCategory(3);
  });
  // Comes after the installation, so that only what is measured is slowed, and before the plain
  // frames, so that they are slowed as well.
  await slowDown(page);
  const arranged = await arrange(page);

  await page.goto(`${address}/e2e/app/`);
  await page.waitForSelector('#splash', { state: 'detached' });
  // This search gives between 5,000 and 5,999 items, as the next line checks: a list long enough
  // that the flicks don't meet.
  await page.evaluate(() => void app.navigate('SearchAttributes', { searchQuery: 'Rarity: Holo Rare' }));
  await page.getByText(/^Items: 5,\d{3}$/).waitFor();
  await stopRecordingDownloads(page);
  const flings = new Map<string, Awaited<ReturnType<typeof fling>>>();
  for (const view of VIEWS) flings.set(view, await fling(page, view));
  return { arranged, flings, plain: await plainFrames(page) };
}

/** The time to filter and sort all cards, by the slowest order. */
async function arrange(page: Page): Promise<number> {
  const times = await page.evaluate(
    async ({ orders, rounds }) => {
      const { filterApply } = await cells();
      const { sortCards } = await catalog<Sorting>('sortCards');
      const { fetchListKeys } = await catalog<Queries>('queries');
      const reader = await (await catalog<Db>('db')).getReaderDb();
      const rows = await reader.all<{ id: number }>('SELECT id FROM items WHERE category_id = 3');
      // The ids become strings, as the filter and the sorting look cards up in this map by the
      // same strings that `ids` holds.
      const keys = new Map(
        (await fetchListKeys(rows.map(({ id }) => id))).map((key) => [String(key.id), key]),
      );
      const ids = [...keys.keys()];
      return orders.map((order) =>
        Array.from({ length: rounds }, () => {
          // Only filtering and sorting are timed. The keys were read from the database before, and
          // each round starts from the same unsorted ids.
          const start = performance.now();
          sortCards(filterApply(ids, { productType: { card: true } }, keys), order, keys);
          return performance.now() - start;
        }),
      );
    },
    { orders: ORDERS, rounds: ROUNDS },
  );
  // Takes the median of the five rounds for each order, then the largest: medians of 40, 55 and 48
  // ms would give 55.
  return Math.max(...times.map(median));
}

/** Scrolls as fast as hard flicks do, always through cards that haven't been shown yet, and checks every frame. */
async function fling(page: Page, view: string) {
  await page.getByRole('button', { name: /^View/ }).tap();
  await page.getByRole('menuitemradio', { name: view, exact: true }).tap();
  // The menu has to be gone before the flicks start, or its closing would count among their
  // frames.
  await page.getByRole('menu').waitFor({ state: 'hidden' });
  return page.evaluate(
    async ({ places, flicks }) => {
      const scroller = document.querySelector('[data-testid=cards-flat-list]')!.firstElementChild!;
      const rows = scroller.querySelector('[data-testid=rows]')!;
      const frame = () => new Promise<number>(requestAnimationFrame);
      const screen = scroller.getBoundingClientRect();
      const edges = (element: Element | null) => element!.getBoundingClientRect();
      /**
       * Whether rows are missing in view, or a cell shows nothing but its card's name. Pictures don't count, since they
       * depend on the network.
       */
      const isBlank = () => {
        // `all` is the box of the whole list, `rows` having only some of its rows inside. A gap
        // above the first row counts only if the list goes on there: with the screen's top at 100
        // and the list's at -3000, a first row at 120 is a gap, but not if the list itself starts
        // at 120. The bottom works the same way, and one pixel allows for rounding.
        const all = edges(rows);
        return (
          edges(rows.firstElementChild).top > Math.max(screen.top, all.top) + 1 ||
          edges(rows.lastElementChild).bottom < Math.min(screen.bottom, all.bottom) - 1 ||
          [...rows.querySelectorAll('[data-pending]')]
            .map(edges)
            .some(({ top, bottom }) => bottom > screen.top && top < screen.bottom)
        );
      };
      let frames = 0;
      let late = 0;
      let longestBlank = 0;
      for (const place of places) {
        // Jumps to the place and gives it two seconds to fill, so that the jump itself is not
        // measured.
        scroller.scrollTop = place * scroller.scrollHeight;
        await new Promise((resolve) => setTimeout(resolve, 2000));
        for (let flick = 0; flick < flicks; flick++) {
          let last = await frame();
          // Each flick starts as if the screen were filled, so blank time doesn't carry over from
          // the one before.
          let seen = last;
          // The speed in pixels per millisecond, which decreases as after a flick in a browser.
          for (let speed = 5; speed > 0.05;) {
            const now = await frame();
            const passed = now - last;
            last = now;
            frames++;
            // At 60 frames a second a frame takes 16.7 ms, so more than 32 means that at least one
            // was missed.
            if (passed > 32) late++;
            // Moves by the time that passed, so a late frame makes a larger jump, as in a real
            // flick. At speed 5, a frame of 16 ms scrolls 80 pixels and leaves a speed of about
            // 4.84. A whole flick covers some 2,500 pixels in 2.3 seconds.
            scroller.scrollTop += (place < 1 ? speed : -speed) * passed;
            speed *= 0.998 ** passed;
            // Runs after scrolling, so it sees what the frame shows.
            if (!isBlank()) seen = now;
            // `seen` stands still while cells are blank: last filled at 100 ms and still blank at
            // 132, this gives 32. The maximum is kept over all flicks of the view.
            longestBlank = Math.max(longestBlank, now - seen);
          }
        }
      }
      // The share of late frames is a percentage, so 3 of 150 give 2.
      return { late: (100 * late) / frames, longestBlank };
    },
    { places: PLACES, flicks: FLICKS_A_PLACE },
  );
}

export const arranging: Row = {
  name: 'Filter and sort 30,000 cards',
  against: 'six plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { arranged, plain } = await measurements(bench);
    return { measured: arranged, against: 6 * plain.time };
  },
};

/**
 * Makes one row for each view, so that a slow view can't hide behind the others.
 */
export const flinging: Row[] = VIEWS.map((view) => ({
  name: `Late frames of a flick, ${view.toLowerCase()}`,
  against: 'those of a plain page',
  unit: '%',
  good: 1,
  async measure(bench) {
    const { flings, plain } = await measurements(bench);
    return { measured: flings.get(view)!.late, against: plain.late };
  },
}));

export const blanks: Row = {
  name: 'Longest time a flick shows blank cells',
  against: 'six plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { flings, plain } = await measurements(bench);
    // Unlike the late frames, blanks are judged over all views together, by the worst one.
    const blanks = [...flings.values()].map(({ longestBlank }) => longestBlank);
    return { measured: Math.max(...blanks), against: 6 * plain.time };
  },
};
