// The one filter sheet of all card lists.
import type { Page } from 'playwright-core';
import { beforeAll, expect, inject, test } from 'vitest';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/**
 * Names the module's type without loading it here, since the module itself is asked for inside the
 * page.
 */
type KeyValue = typeof import('@platform/keyValue');

// Every third of twenty-four cards is rare, and each costs a dollar more than the one before.
const CARDS = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  WITH RECURSIVE place (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM place WHERE n < 24)
    INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, rarity)
    SELECT n, 3, 1, 'Pikachu', n, 1, '["n"]', iif(n % 3, 'Common', 'Rare') FROM place;
  INSERT INTO values_summary (item_id, tcgp_market) SELECT id, id FROM items;`;
const YEN = { code: 'JPY', symbol: '¥', symbol_native: '￥', name: 'Japanese Yen', rate: 150 };

const phones = phonesForThisFile();
let page: Page;
// All tests of this file share one page, so they run in order and each begins with what the one
// before has left. The last one relies on the filter that the second has applied.
beforeAll(async () => {
  page = await phones.open();
  await prepareCards(page, inject('address'), CARDS, 5);
  // Keeps the exchange rate as it is: the slider's stops depend on it.
  await page.route('**/exchange_rates*', (route) => route.abort());
  // The settings are written before the search loads the app anew, since it is on starting that it
  // can pick them up.
  await page.evaluate(
    async (settings) => (await platform<KeyValue>('keyValue')).keyValueStore().set('persist:root', settings),
    JSON.stringify({ loginReducer: { currency: YEN } }),
  );
  await search();
});

const sheet = () => page.getByTestId('filter-sheet');
const found = () => page.getByText(/^Items: /).textContent();
/**
 * The spoken name ends in "result" or "results", while the text on the button is just "Show 8".
 * That is why the tests find it by the one and compare the other.
 */
const show = () => sheet().getByRole('button', { name: /^Show \d+ results?$/ });
const rare = () => sheet().getByRole('checkbox', { name: /^Rare/ });
const range = () =>
  sheet()
    .getByText(/^¥.* – ¥/)
    .textContent();
const openSheet = () => page.getByRole('button', { name: /^Filters/ }).tap();
/**
 * Waits until the sheet has left the document, not just the sight, so that the next one opened is
 * not mistaken for it.
 */
const closed = () => sheet().waitFor({ state: 'detached' });

async function openSearch() {
  await page.goto(inject('address'));
  await page.getByRole('tab', { name: 'Search' }).tap();
}

const type = () => page.getByRole('searchbox').fill('pikachu');

async function search() {
  await openSearch();
  await type();
  await page.getByText(/^Items: /).waitFor();
}

test('exactly the cards remain that the sheet has counted, at prices of the own currency', async () => {
  await openSheet();
  await rare().tap();
  // The cards 3, 6, 9 and so on up to 24 are rare, which makes eight.
  await expect.poll(() => show().textContent()).toBe('Show 8');
  const collected = (name: string) =>
    sheet().getByRole('radio', { name: `Collection, ${name}`, exact: true });
  // The choices add up: what is counted now is both rare and owned. Going back to "All" gives the
  // slider the eight rare cards to work on.
  await collected('Owned').tap();
  await expect.poll(() => show().textContent()).toBe('Show 1');
  await collected('All').tap();

  const thumb = sheet().getByRole('slider', { name: 'Minimum value' });
  // `hover` waits until the thumb rests and nothing covers it.
  await thumb.hover();
  const place = (await thumb.boundingBox())!;
  const [x, y] = [place.x + place.width / 2, place.y + place.height / 2];
  await page.mouse.down();
  // Several small steps make a drag of it, with moves in between, instead of one jump.
  await page.mouse.move(x + 200, y, { steps: 10 });
  await page.mouse.up();
  // The thumb glides to its stop.
  await waitForRest(page);
  const chosen = await range();
  const count = Number((await show().textContent())!.replace('Show ', ''));
  // The slider must have taken some of the eight rare cards away, but not all. The exact number
  // depends on where the thumb stops, so it is read from the button and compared with the list.
  expect(count).toBeGreaterThan(0);
  expect(count).toBeLessThan(8);

  await show().tap();
  await closed();
  await expect.poll(found).toBe(`Items: ${count}`);
  await openSheet();
  expect(await range()).toBe(chosen);

  // Values picked before the reset are gone.
  await sheet().getByRole('button', { name: 'Reset' }).tap();
  await expect.poll(() => show().textContent()).toBe('Show 24');
  // A tap above the sheet closes it without applying the reset, so the list must still hold the
  // earlier count.
  await page.touchscreen.tap(195, 20);
  await closed();
  expect(await found()).toBe(`Items: ${count}`);
});

test('a sheet that is opened before its list knows its cards fills once it does', async () => {
  await openSearch();
  // The catalogue finds the cards, but says nothing of them yet.
  const release = await page.evaluateHandle(() => {
    // The patch goes in after the page has loaded, since loading would undo it, and before the
    // typing that sets off the questions. Questions with `json_each(?)` in them wait in `held`,
    // and the others go through at once.
    const { postMessage } = Worker.prototype;
    const held: (() => void)[] = [];
    Worker.prototype.postMessage = function (this: Worker, question: unknown, options?: object) {
      const ask = () => postMessage.call(this, question, options);
      if (JSON.stringify(question).includes('json_each(?)')) held.push(ask);
      else ask();
    };
    return () => {
      // The original is put back first, then the held questions are asked in the order they came.
      Worker.prototype.postMessage = postMessage;
      for (const ask of held) ask();
    };
  });
  await type();
  await openSheet();
  await expect.poll(() => show().textContent()).toBe('Show 24');
  // The cards are counted, but no rarity is offered as long as the details are held back.
  expect(await rare().count()).toBe(0);
  await release.evaluate((release) => release());
  await rare().tap();
  await expect.poll(() => show().textContent()).toBe('Show 8');
  await show().tap();
  await closed();
  await expect.poll(found).toBe('Items: 8');
});

test('a remembered filter goes along to other lists, also after a restart', async () => {
  const before = await found();
  await openSheet();
  await sheet().getByRole('switch').tap();
  // The sheet is closed without its "Show" button, and the switch must count all the same.
  await sheet().getByRole('button', { name: 'Close' }).tap();
  await closed();
  // This loads the page anew, so whatever was kept in memory alone is gone. The same count as
  // before means that the filter came back: eight cards instead of twenty-four.
  await search();
  await expect.poll(found).toBe(before);
});
