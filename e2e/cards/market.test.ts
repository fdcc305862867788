// What cards are worth: over time, among each other, and where to go from there.
import type { Page, Route } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

const DAY_MS = 86_400_000;
/**
 * The date in UTC as year, month and day, where 0 stands for today.
 */
const dayBefore = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString().slice(0, 10);

/**
 * The changes are in percent, so over seven days Piplup is up 60 and Pikachu 25, while Snom has
 * lost 20. Hence Piplup stands before Pikachu among the gainers, an order the first test relies
 * on.
 */
const CATALOGUE = `
  INSERT INTO sets (id, category_id, name, set_type, release_date, active, item_count_cards) VALUES
    (1, 3, 'Tidepool', 'expansion', '2023-03-10', 1, 3);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active) VALUES
    (1, 3, 1, 'Pikachu', '1/3', 1, '["n"]', 1), (2, 3, 1, 'Piplup', '2/3', 1, '["n"]', 1),
    (3, 3, 1, 'Snom', '3/3', 1, '["n"]', 1);
  INSERT INTO values_summary (item_id, tcgp_market, tcgp_7d, tcgp_30d, tcgp_3m) VALUES
    (1, 20, 25, 25, 2), (2, 40, 60, 60, 4), (3, 30, -20, -10, -5);
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 20), (2, 'n', 40), (3, 'n', 30);`;

/**
 * Gives each value a day, with the last value falling on today: three values belong to the day
 * before yesterday, yesterday and today.
 */
const series = (values: number[]) =>
  values.map((value, place) => [dayBefore(values.length - 1 - place), value] as const);

/** Whether the card-data service can be reached. */
let isServed = true;
/**
 * The keys are the names by which `answerMarket` finds a file in the address. The set's series has
 * 41 days, of which today's is cut off, so it rises from 51 to 90 and ends yesterday. Its last
 * seven values run from 84 to 90, and 90 / 84 - 1 is the 7.1 percent that the test of the set
 * looks for.
 */
const FILES = {
  'market-index': {
    series: { singles: series(Array.from({ length: 40 }, (_, day) => 100 + day / 4)), sealed: [] },
    illiquidItemIds: [],
  },
  'set-index': {
    currency: 'USD',
    sets: [
      {
        setId: 1,
        value: 90,
        pricedCount: 3,
        cardCount: 3,
        change: { '7d': 90 / 84 - 1 },
        series: series(Array.from({ length: 41 }, (_, day) => 51 + day)).slice(0, -1),
      },
    ],
  },
};

/**
 * Answers all three kinds of requests, told apart by their address. Being out of reach is checked
 * first, so that it holds for each of them.
 */
async function answerMarket(route: Route) {
  const url = route.request().url();
  if (!isServed) return route.abort();
  if (url.includes('get-price-history')) {
    // Sixty days that end yesterday, with the price rising from 10 to 15.9.
    const points = Array.from({ length: 60 }, (_, day) => ({
      time: `${dayBefore(60 - day)} 00:00:00+00`,
      tcgp_market: 10 + day / 10,
    }));
    const { timeframe } = route.request().postDataJSON();
    // "max" gets all sixty points, "7d" the last seven, and any other timeframe the last thirty.
    const dataPoints = timeframe === 'max' ? points : points.slice(timeframe === '7d' ? -7 : -30);
    return route.fulfill({
      json: { success: true, market: 'tcgp', dataPoints, oldestTime: points[0]!.time },
    });
  }
  // An address without a match leaves `type` undefined, and the request then gets the manifest
  // below. From "market-index-85" come the type "market-index" and the category 85.
  const [, type, category] = /(market-index|set-index)-(\d+)$/.exec(url) ?? [];
  if (type) {
    // Files that are a day old: their windows end with them.
    const head = {
      categoryId: Number(category),
      schemaVersion: 1,
      generatedAt: `${dayBefore(1)}T12:00:00Z`,
    };
    return route.fulfill({ json: { ...head, ...FILES[type as keyof typeof FILES] } });
  }
  // The manifest lists both files for each of the two categories. Their addresses fit the routes
  // set up before each test, so that fetching a listed file ends up in this function again.
  const categories = [3, 85].map((categoryId) => ({
    categoryId,
    files: Object.keys(FILES).map((fileType) => ({
      fileType,
      schemaVersion: 1,
      versionLabel: 'one',
      publicUrl: `${inject('address')}/data-files/${fileType}-${categoryId}`,
      builtAt: `${dayBefore(0)}T00:00:00Z`,
    })),
  }));
  return route.fulfill({ json: { format: 1, categories } });
}

const phones = phonesForThisFile();
let page: Page;
beforeEach(async () => {
  // The tests switch this off, and it outlives them, so each has to start with it on.
  isServed = true;
  page = await phones.open();
  await prepareCards(page, inject('address'), CATALOGUE);
  // The routes have to stand before the app is loaded, or its first requests would get past them.
  for (const part of ['**/data-manifest/**', '**/data-files/*-index-*', '**/get-price-history'])
    await page.context().route(part, answerMarket);
  await page.goto(inject('address'));
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const heading = (name: string) => page.getByRole('heading', { name, exact: true });

test('the week’s top gainers stand above the sets at once after a reload, without the server too, and lead on', async () => {
  // The gainers must have arrived once before the service goes away, since after the reload there
  // is nothing but what the device has kept.
  await button(/^Piplup, \$40, up 60.0 percent/).waitFor();
  isServed = false;
  await page.reload();
  await button(/^English market, Singles index: /).waitFor();
  await button('See all').tap();
  await heading('Market').waitFor();
  // Scrolls down, since the rows are below the charts and only exist while they are on the screen.
  await page.mouse.move(200, 400);
  const pikachu = button(/^Pikachu, \$20, up 25.0 percent/);
  // Each try scrolls a bit further and then counts, until the row exists.
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 300);
      return pikachu.count();
    })
    .toBe(1);
  await pikachu.tap();
  await page.getByRole('heading', { level: 1, name: 'Pikachu' }).waitFor();
  // The card pages follow the order of the gainers, in which Piplup with 60 percent comes right
  // before Pikachu with 25.
  await button('Previous card').tap();
  await page.getByRole('heading', { level: 1, name: 'Piplup' }).waitFor();
});

test('the gainers fold away with a tap on the market’s name, and stay so after a restart', async () => {
  await button(/^Piplup, /).waitFor();
  // A forced tap doesn't wait for the heading to be uncovered, so the splash screen has to be gone
  // first.
  await page.waitForSelector('#splash', { state: 'detached' });
  // The tap is forced, since the button at the row's end reaches over the name and answers.
  await heading('English Market').tap({ force: true });
  await button(/^Piplup, /).waitFor({ state: 'hidden' });
  await page.reload();
  await button('Show top gainers').tap();
  await button(/^Piplup, /).waitFor();
});

test('a finger that rests on the chart reads its days, one that moves up scrolls the page over it', async () => {
  await button(/^Pikachu, /).tap();
  // The exact percentage is left open, but prices that rise day by day must give a chart that goes
  // up.
  const chart = page.getByRole('img', { name: /^TCGplayer price up [\d.]+ percent over Last 30 days/ });
  await chart.scrollIntoViewIfNeeded();
  const { x, y, width } = (await chart.boundingBox())!;
  const glass = await page.context().newCDPSession(page);
  // The touches have times of their own, so that the test needn't wait while the finger rests.
  let timestamp = Date.now() / 1000;
  // Each touch is stamped a hundredth of a second after the one before. The end of a touch is sent
  // without points.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    glass.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: (timestamp += 0.01) });
  const change = page.getByRole('img', { name: /^(up|down) [\d.]+ percent$|^unchanged$/ });
  const whole = await change.getAttribute('aria-label');

  const at = { x: x + width / 2, y: y + 80 };
  await touch('touchStart', at);
  // A fifth of a second between touching and moving makes this a resting finger. The swipe further
  // down leaves it out.
  timestamp += 0.2;
  await touch('touchMove', { ...at, x: at.x - 10 });
  // Past the chart's left edge the first day is read, and up to that day nothing has changed yet.
  await touch('touchMove', { ...at, x: x - 20 });
  await expect.poll(() => change.getAttribute('aria-label')).toBe('unchanged');
  // While the finger reads the chart, the page must not scroll along.
  expect((await chart.boundingBox())!.y).toBe(y);
  await touch('touchEnd');
  await expect.poll(() => change.getAttribute('aria-label')).toBe(whole);

  await touch('touchStart', at);
  // Six moves of 20 pixels without a rest before them. The page must follow the finger, and the
  // chart must keep the figure for its whole time.
  for (let way = 20; way <= 120; way += 20) await touch('touchMove', { ...at, y: at.y - way });
  await touch('touchEnd');
  await expect.poll(async () => (await chart.boundingBox())!.y).toBeLessThan(y - 50);
  expect(await change.getAttribute('aria-label')).toBe(whole);
});

test('a set shows what it is worth, and its chart the same figures', async () => {
  await button(/^Other, 1 set/).tap();
  await button(/^Tidepool, /).tap();
  await button(/^Set value \$90, \+7.1%, Last 7 days/).tap();
  await page.getByRole('img', { name: /^High, \$90, / }).waitFor();
  await page.getByRole('img', { name: /^Value of Tidepool, up 7.1 percent/ }).waitFor();
});

test('an index that can’t be had says so, and comes with another try', async () => {
  await button(/^English market, Singles index: /).tap();
  await heading('Market Index').waitFor();
  // The service goes away after the English index has opened, so that it is the Japanese one that
  // fails to load.
  isServed = false;
  await button('Show the Japanese market').tap();
  await page.getByText("Couldn't load the market index.").waitFor();
  isServed = true;
  await button('Retry loading the market index').tap();
  await page.getByRole('img', { name: /^Japanese Singles index, up / }).waitFor();
});
