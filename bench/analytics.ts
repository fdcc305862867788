// The analytics of 20,000 copies, over 200 sets of two regions.
import type { Page } from 'playwright-core';
import { signUp } from '../e2e/support/account';
import { prepareCards } from '../e2e/support/phoneWithCards';
import { fillAccount } from './first-sync';
import { plainFrames } from './plain';
import { median, phonePage, type Bench, type Row } from './row';

/**
 * Sets with an odd id belong to category 3, those with an even id to 85, and the expression for
 * items repeats this so that a card and its set agree: item 399 goes to set 399 % 200 + 1 = 200,
 * thus to 85. Each set gets 100 items. Every fiftieth item has product type 2, and prices rise
 * from 0.01 to 200, which spreads them over the price bands.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200)
  INSERT INTO sets (id, category_id, name, release_date, active)
    SELECT i, iif(i % 2, 3, 85), 'Set ' || i, (1999 + i % 25) || '-01-01', 1 FROM n;
  WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 20000)
  INSERT INTO items (id, category_id, set_id, name, number, variants, rarity, types, artist, product_type, active)
    SELECT i, iif((i % 200 + 1) % 2, 3, 85), i % 200 + 1, 'Card ' || i, i, '["n"]', 'Common', '["Water"]',
      'Artist ' || i % 300, iif(i % 50, 1, 2), 1 FROM n;
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) SELECT id, 'n', id * 0.01 FROM items;`;

/** Opens a phone at a phone's speed, whose user owns 20,000 copies. */
async function collectorsPage(bench: Bench): Promise<Page> {
  const { page } = await phonePage(bench);
  await prepareCards(page, bench.address, CARDS);
  await signUp(page);
  await fillAccount(page);
  await page.evaluate(async () => {
    const username = `ann${Math.floor(Math.random() * 1e9)}`;
    await (await backend()).invokeFunction('set-username', { username });
  });
  await page.goto(`${bench.address}/e2e/app/`);
  await page.getByRole('tab', { name: 'Collection' }).tap();
  // Of 20,000 items, the 400 with product type 2 are not counted as cards, which leaves 19,600. A
  // change to `CARDS` has to be followed here. Waiting for the full number makes sure that nothing
  // is measured while copies are still arriving.
  await page.getByRole('img', { name: 'Unique Cards: 19,600' }).waitFor();
  return page;
}

/**
 * The Breakdown tab stands for the whole screen: its presence means that the analytics are open,
 * its absence that they are closed.
 */
const figures = (page: Page) => page.getByRole('tablist').getByRole('tab', { name: 'Breakdown' });

export const opening: Row = {
  name: 'Analytics of 20,000 copies, opened',
  against: 'the join that they read',
  unit: 'ms',
  good: 1.65,
  // Times the screen from the call to navigate until its tabs exist, then the bare query on
  // another page of the same context, which still has the copies. Both figures are medians of five
  // rounds, so one slow round changes little.
  async measure(bench) {
    const page = await collectorsPage(bench);
    const opened: number[] = [];
    // The first round is ignored, since it also downloads the scripts.
    for (let round = 0; round < 6; round++) {
      // The clock runs inside the page, so the time for messages between Playwright and the
      // browser is not counted. The check runs once a frame, which makes the result accurate to
      // about one frame.
      const time = await page.evaluate(async () => {
        const start = performance.now();
        app.navigate('PortfolioAnalytics');
        const isThere = () => document.querySelector('[role=tab][aria-label=Breakdown]');
        while (!isThere()) await new Promise(requestAnimationFrame);
        return performance.now() - start;
      });
      if (round > 0) opened.push(time);
      await page.evaluate(() => void device.send('back', undefined));
      // The old tab must be gone before the next round, or `isThere` would find it at once and
      // report almost no time.
      await figures(page).waitFor({ state: 'detached' });
      await page.waitForTimeout(1000);
    }

    await page.goto(`${bench.address}/e2e/page/`);
    const joined = await page.evaluate(async () => {
      const { joins } = await collection();
      const times: number[] = [];
      for (let round = 0; round < 6; round++) {
        const start = performance.now();
        const rows = await joins.fetchAnalyticsRows(null);
        // Also catches a missing result, whose length is undefined. A query over fewer rows would
        // be quicker and make the comparison meaningless.
        if (rows?.length !== 20_000) throw new Error(`${rows?.length} rows instead of 20,000`);
        if (round > 0) times.push(performance.now() - start);
      }
      return times;
    });
    await page.context().close();
    return { measured: median(opened), against: median(joined) };
  },
};

export const choosing: Row = {
  name: 'Another region or tab of those analytics',
  against: 'six plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const page = await collectorsPage(bench);
    await page.evaluate(() => void app.navigate('PortfolioAnalytics'));
    await figures(page).waitFor();
    // Lets the scripts of the other tabs load first.
    await page.waitForTimeout(3000);
    const times = await page.evaluate(async () => {
      // Gives undefined while no price bands are on the screen, which is how the first choice
      // tells that they have appeared.
      const bands = () => document.querySelector('[data-testid=price-bands]')?.textContent;
      const hasSection = (title: string) =>
        [...document.querySelectorAll('h2')].some(({ textContent }) => textContent === title);
      /** Each button with a check that the screen shows its effect. Content below the screen may follow later. */
      const choices: [button: string, isDrawn: (before: unknown) => boolean][] = [
        ['Breakdown', () => bands() !== undefined],
        ['Region, English', (before) => bands() !== before],
        ['Region, All regions', (before) => bands() !== before],
        ['Selling', () => hasSection('Duplicates')],
        ['Overview', () => hasSection('Estimated Change')],
      ];
      // Pauses half a second so that work left from the previous choice isn't counted, and reads
      // the old text just before the click.
      const untilDrawn = async ([button, isDrawn]: (typeof choices)[number]) => {
        await new Promise((resolve) => setTimeout(resolve, 500));
        const before = bands();
        const start = performance.now();
        document.querySelector<HTMLElement>(`[aria-label="${button}"]`)!.click();
        // Waits for at least one frame before the first check, so even an instant effect is timed
        // up to a frame.
        do await new Promise(requestAnimationFrame);
        while (!isDrawn(before));
        return performance.now() - start;
      };
      // Holds one list of times for each choice, in the order of `choices`, so that a median can
      // be taken for each button by itself.
      const times = choices.map((): number[] => []);
      for (let round = 0; round < 5; round++)
        for (const [place, choice] of choices.entries()) times[place]!.push(await untilDrawn(choice));
      return times;
    });
    const plain = await plainFrames(page);
    await page.context().close();
    // The slowest one counts, since each should be quick.
    return { measured: Math.max(...times.map(median)), against: 6 * plain.time };
  },
};
