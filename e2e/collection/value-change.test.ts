// By how much the collection's value has changed: only what both the device and the history know is set side by side.
import type { Route } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { addCopies, becomeCollector } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * Only a type: it tells catalog what the module offers and loads nothing into the test.
 */
type Status = typeof import('@app/lib/catalog/status');

const address = inject('address');
const CARDS = `
  INSERT INTO items (id, category_id, name, product_type, variants) VALUES (1, 3, 'Piplup', 1, '["n"]');
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 94);`;

const phones = phonesForThisFile();

const DAY = 86_400_000;
/**
 * The first ten characters of the ISO form are the date in UTC, so dayBefore(0) is today and
 * dayBefore(1) yesterday by that clock, not by local time.
 */
const dayBefore = (days: number) => new Date(Date.now() - days * DAY).toISOString().slice(0, 10);

/** Another phone has added most of it today. */
async function tellHistory(route: Route) {
  // The real request is still made, because the answer has to carry the user's own id. Only the
  // points are invented.
  const { userId } = await (await route.fetch()).json();
  // The place in the array gives the day: 100 at place 0 is yesterday's value, 5000 at place 1 is
  // today's.
  const points = [100, 5000].map((cardsUsd, place) => ({
    ...{ day: dayBefore(1 - place), categoryId: 3, cardsUsd, sealedUsd: 0 },
    ...{ cards: 1, sealed: 0, unpriced: 0 },
  }));
  await route.fulfill({ json: { userId, points, truncated: false } });
}

// The device holds one copy at $94. Against yesterday's $100 that is -$6.00, or -6.0%; against
// today's $5000, which counts copies that the device doesn't have, it would be a loss of $4906.
test('a change is told once the device has the prices that it starts from, and never against newer copies', async () => {
  const page = await phones.open();
  await page.route('**/get-portfolio-history', tellHistory);
  let bringPrices = () => {};
  const priced = new Promise<void>((resolve) => (bringPrices = resolve));
  // Holds back the news about prices until bringPrices is called. The answer then lists no
  // categories, so the price of $94 stays as it is.
  await page.route('**/data-manifest/**', async (route) => {
    await priced;
    await route.fulfill({ json: { format: 1, categories: [] } });
  });
  await becomeCollector(page, address, CARDS);
  // Dates the device's prices three days back, before yesterday's point in the history, so at
  // first the two can't be compared.
  await page.evaluate(
    async (time) => (await catalog<Status>('status')).setPricedAt(time),
    Date.now() - 3 * DAY,
  );
  await page.goto(`${address}/e2e/app/`);
  await page.waitForSelector('#splash', { state: 'detached' });
  await page.waitForFunction(() => app.store.getState().listReducer.selectedListId);
  await addCopies(page, [{ itemId: '1' }]);
  await page.getByRole('tab', { name: 'Collection' }).tap();
  await page.getByRole('img', { name: 'Total Value: $94', exact: true }).waitFor();

  const change = page.getByRole('img', { name: /^[+-]\$/ });
  // count doesn't wait, so the chart's heading has to be there first. Otherwise 0 would only mean
  // that nothing had been drawn yet.
  await page.getByRole('heading', { name: 'Portfolio Value History' }).waitFor();
  expect(await change.count()).toBe(0);
  bringPrices();
  // Above the lists and over the chart.
  await expect.poll(() => change.allTextContents()).toEqual(['-$6.00 (-6.0%)', '-$6.00 (-6.0%)']);
});
