// The speed of market data: movers, other versions of a card, and scrubbing a chart.
import type { Page } from 'playwright-core';
import { plainFrames } from './plain';
import { atPhoneSpeed, measuredOnce, median, phonePage, withPageOnDisk, type Bench, type Row } from './row';
import { prepareCards } from '../e2e/support/phoneWithCards';

type Bootstrap = typeof import('@app/lib/catalog/bootstrap');
type Db = typeof import('@app/lib/catalog/db');
type Hashes = typeof import('@app/lib/catalog/otherVersions/printingHashes');
type Movers = typeof import('@app/lib/catalog/market/movers');
type Scanner = typeof import('@app/lib/catalog/scanner');
type Versions = typeof import('@app/lib/catalog/otherVersions');

/** Measured together, since installing some 30,000 cards takes long. */
const measurements = measuredOnce((bench) => withPageOnDisk(bench, measureAll));

/**
 * Needs the catalog before the hashes, and both before anything is timed. The three measurements
 * then run one after the other, so that none slows down another.
 */
async function measureAll(page: Page) {
  await page.evaluate(async () => {
    await cells();
    await (await catalog<Bootstrap>('bootstrap')).bootstrapCategory(3);
    await (await catalog<Scanner>('scanner')).refreshHashIfNeeded(3);
    await (await catalog<Hashes>('otherVersions/printingHashes')).reconcilePrintingHashes();
  });
  return { movers: await movers(page), versions: await versions(page), plain: await plainFrames(page) };
}

/** The time until the ranked ids are on the screen, and that of the database query alone. */
async function movers(page: Page) {
  const times = await page.evaluate(async () => {
    const { useMovers } = await cells();
    const { listMoversByCategory, MOVER_TIMEFRAMES } = await catalog<Movers>('market/movers');
    type Question = Parameters<typeof useMovers>[1];
    // Neighbouring questions always differ, because the direction alternates with each place,
    // while the timeframes take turns.
    const question = (place: number): Question => ({
      timeframe: MOVER_TIMEFRAMES[place % MOVER_TIMEFRAMES.length]!,
      direction: place % 2 ? 'gainers' : 'losers',
      product: 'both',
      limit: 100,
    });
    const ranking = followHook((asked: Question) => useMovers(3, asked), question(0));
    // The first question is answered before the clock runs, so opening the database doesn't count.
    await ranking.until(({ loading }) => !loading);
    const times: { whole: number[]; alone: number[] } = { whole: [], alone: [] };
    for (let place = 1; place <= 40; place++) {
      const asked = question(place);
      const ways = {
        whole() {
          ranking.show(asked);
          return ranking.until(({ loading }) => !loading);
        },
        // Asks for the same timeframe and direction as the hook, but leaves out the hook, its
        // state and the drawing.
        alone: () => listMoversByCategory(3, asked.timeframe, asked.direction),
      };
      // Both ways go first by turns, since the second one profits from caches.
      for (const way of place % 4 < 2 ? (['whole', 'alone'] as const) : (['alone', 'whole'] as const)) {
        const start = performance.now();
        await ways[way]();
        times[way].push(performance.now() - start);
      }
    }
    return times;
  });
  return { measured: atPhoneSpeed(median(times.whole)), against: atPhoneSpeed(median(times.alone)) };
}

/** The time to find other versions of the cards with the most common names. */
async function versions(page: Page): Promise<number> {
  const times = await page.evaluate(async () => {
    const { findOtherVersions } = await catalog<Versions>('otherVersions');
    const reader = await (await catalog<Db>('db')).getReaderDb();
    // Takes one card for each of the 50 names that the most cards share. These should have the
    // most candidates to compare, which makes them the demanding cases.
    const cards = await reader.all<{ id: number }>(
      'SELECT min(id) AS id FROM items WHERE product_type = 1 GROUP BY name ORDER BY count(*) DESC LIMIT 50',
    );
    const times: number[] = [];
    for (const { id } of cards) {
      const start = performance.now();
      await findOtherVersions(id);
      times.push(performance.now() - start);
    }
    return times;
  });
  return atPhoneSpeed(median(times));
}

export const ranking: Row = {
  name: 'Movers of 30,000 cards, from question to ids',
  against: 'their statement alone',
  unit: 'ms',
  good: 1.25,
  measure: async (bench) => (await measurements(bench)).movers,
};

export const otherVersions: Row = {
  name: 'Other versions of a card',
  against: 'six plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { versions, plain } = await measurements(bench);
    return { measured: versions, against: 6 * plain.time };
  },
};

/**
 * How long the page watches its frames. The finger keeps moving until this time is over.
 */
const SCRUB_MS = 8000;

const CATALOGUE = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants) VALUES
    (1, 3, 1, 'Snom', '1/3', 1, '["n"]');
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 22)`;

/** Moves a finger to and fro over a year of prices for some seconds. */
async function scrub(bench: Bench) {
  const { page, session } = await phonePage(bench);
  await prepareCards(page, bench.address, CATALOGUE);
  // Answers the price request in place of the backend, so the chart has the same shape in each
  // run: 365 daily prices between 15 and 25, the latest a day old. The route must be set before
  // the app opens, or an early request would miss it.
  await page.context().route('**/get-price-history', (route) => {
    const dataPoints = Array.from({ length: 365 }, (_, day) => ({
      time: new Date(Date.now() - (365 - day) * 86_400_000).toISOString(),
      tcgp_market: 20 + 5 * Math.sin(day / 20),
    }));
    const oldestTime = dataPoints[0]!.time;
    return route.fulfill({ json: { success: true, market: 'tcgp', dataPoints, oldestTime } });
  });
  await page.goto(`${bench.address}/e2e/app/?real-card`);
  await page.waitForSelector('#splash', { state: 'detached' });
  await page.evaluate(() => void app.navigate('Card', { itemId: 1 }));
  const chart = page.getByRole('img', { name: /^TCGplayer price (up|down) / });
  await chart.scrollIntoViewIfNeeded();
  // Waits for the app's remaining work after its start, which isn't measured here.
  await page.waitForTimeout(5000);

  // Measured after scrolling, since touches are given in coordinates of the visible area.
  const { x, y, width } = (await chart.boundingBox())!;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  // Turns a share of the chart's width into a point 80 pixels below its top: 0.5 is the middle.
  const at = (part: number) => ({ x: x + part * width, y: y + 80 });
  await touch('touchStart', at(0.5));
  await page.waitForTimeout(300);
  // Not awaited here, because the page has to watch while the touches below are being sent.
  const watching = page.evaluate(async (time) => {
    const drawn = new Set<Node>();
    const observer = new MutationObserver((changes) => {
      for (const { target } of changes) {
        // A changed text is a text node, which has no closest(), so its parent element stands in
        // for it.
        const element = target instanceof Element ? target : target.parentElement;
        // All changes inside one image count as one part, however many of its lines and labels
        // move. Anything outside an image counts by its own node, once, even if it changes in
        // every frame.
        drawn.add(element?.closest('[role=img]') ?? target);
      }
    });
    const options = { subtree: true, childList: true, attributes: true, characterData: true };
    observer.observe(document.body, options);
    const frame = () => new Promise<number>(requestAnimationFrame);
    let [frames, late, last] = [0, 0, await frame()];
    for (const start = last; last - start < time; frames++) {
      const now = await frame();
      // At 60 frames a second the callbacks come about 16.7 ms apart. One skipped frame makes a
      // gap of some 33.3 ms and counts as late.
      if (now - last > 32) late++;
      last = now;
    }
    observer.disconnect();
    // A share in percent, so that it can be compared with the plain page: 12 late frames out of
    // 480 give 2.5.
    return { late: (100 * late) / frames, drawn: drawn.size };
  }, SCRUB_MS);
  let isOver = false;
  void watching.finally(() => (isOver = true));
  // The sine keeps the finger between 0.05 and 0.95 of the width, so it never leaves the chart.
  // One sweep to and fro takes about 251 steps, and each waits until the browser has taken the one
  // before.
  for (let step = 0; !isOver; step++) await touch('touchMove', at(0.5 + 0.45 * Math.sin(step / 40)));
  await touch('touchEnd');
  const found = await watching;
  // Measured on the same page after the finger is lifted, so both figures come from the same
  // browser and app.
  const plain = await plainFrames(page);
  await page.context().close();
  return { ...found, plain };
}

/**
 * Both rows below take their figures from a single run, which lasts well over ten seconds with its
 * waits.
 */
const scrubs = measuredOnce(scrub);

export const scrubbing: Row[] = [
  {
    name: 'Late frames while a finger reads a chart',
    against: 'those of a plain page',
    unit: '%',
    good: 1,
    async measure(bench) {
      const { late, plain } = await scrubs(bench);
      return { measured: late, against: plain.late };
    },
  },
  {
    name: 'Parts that a finger on a chart draws anew',
    against: 'the chart and the change above it',
    unit: 'parts',
    good: 1,
    // The limit is the baseline itself: two parts give a ratio of 1, and a third one raises it to
    // 1.5, above what is good.
    measure: async (bench) => ({ measured: (await scrubs(bench)).drawn, against: 2 }),
  },
];
