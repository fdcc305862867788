// A screen that others hide is found again as it was left, and nothing on it happens a second time.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { prepareCards } from '../support/phoneWithCards';
import { phonesForThisFile } from '../support/phones';

const CATALOGUE = `
  INSERT INTO sets (id, category_id, name, item_count_cards) VALUES (1, 3, 'Tidepool', 300);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants)
    WITH RECURSIVE n(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM n WHERE n < 300)
    SELECT n, 3, 1, 'Snom ' || n, n, 1, '["n"]' FROM n;`;

const phones = phonesForThisFile();
let page: Page;
beforeEach(async () => void (page = await phones.open()));

const button = (name: string | RegExp) => page.getByRole('button', { name });
const tab = (name: string) => page.getByRole('tab', { name });
const goBack = () => page.evaluate(() => device.send('back', undefined));
/** Scrolls what fills the screen, and tells how far it is. */
const scroll = (to?: number) =>
  page.evaluate((to) => {
    let element = document.elementFromPoint(200, 500);
    while (getComputedStyle(element!).overflowY !== 'auto') element = element!.parentElement;
    if (to !== undefined) element!.scrollTop = to;
    return Math.round(element!.scrollTop);
  }, to);
const tapCardInSight = async () => {
  // A list that has jumped draws its rows with the next frame.
  await page.waitForFunction(() => document.elementFromPoint(120, 500)?.closest('[data-testid=rows] > *'));
  await page.touchscreen.tap(120, 500);
  await page.getByRole('heading', { level: 1, name: /^Snom/ }).waitFor();
};
const expectOthersHidden = () =>
  expect.poll(() => page.locator('[data-scene][inert]').filter({ visible: true }).count()).toBe(0);
const openCardInSight = async () => {
  await tapCardInSight();
  await expectOthersHidden();
};

test('a card list and the browse view stand where they were left', async () => {
  await prepareCards(page, inject('address'), CATALOGUE);
  const events: { name: string }[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/reports')) events.push(...(request.postDataJSON() as typeof events));
  });
  const count = (event: string) => events.filter(({ name }) => name === event).length;
  await page.goto(inject('address'));
  await button(/^Other/).tap();
  await button(/^Tidepool/).tap();
  await page.getByText('Cards: 300').waitFor();
  await expectAccessible(page);
  await button(/^View/).tap();
  await expectAccessible(page);
  await goBack();

  // Applying a filter scrolls to the first cards once, and not again on the way back from each card.
  await button('Filters').tap();
  await button(/^Show/).tap();
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  await scroll(3000);
  await openCardInSight();
  await goBack();
  await button('Open search').waitFor();
  expect(await scroll()).toBe(3000);

  // An open search doesn't bring up the keyboard again on the way back.
  await button('Open search').tap();
  await page.keyboard.type('snom');
  await page.keyboard.press('Enter');
  await openCardInSight();
  await goBack();
  await button('Close search').waitFor();
  expect(await page.evaluate(() => document.activeElement?.tagName)).not.toBe('INPUT');
  // Back closes the card, and not the search, even while the card is still sliding in.
  await tapCardInSight();
  await goBack();
  await button('Close search').waitFor();

  await tab('Search').tap();
  await page.getByRole('heading', { name: 'Rarity', exact: true }).waitFor();
  // The section of types goes once it is known that no card has one, and what is below it moves up.
  await page.getByRole('heading', { name: 'Type', exact: true }).waitFor({ state: 'hidden' });
  await scroll(150);
  await button('Promo').tap();
  await button('Promo').waitFor({ state: 'hidden' });
  await expectOthersHidden();
  await goBack();
  await button('Promo').waitFor();
  expect(await scroll()).toBe(150);

  await expect.poll(() => count('card_viewed')).toBe(3);
  expect(count('set_viewed')).toBe(1);
}, 240_000);
