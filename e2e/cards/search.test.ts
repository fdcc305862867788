// Finding cards by typing, and going back to what was searched before.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/**
 * Of the two hundred places the odd ones go to category 3 and the even ones to 85, and the first
 * hundred are Mewtwo, the others Mew. Each category thus has fifty of both, so "mew" finds a
 * hundred cards in one of them and "mewtwo" fifty. Pikachu is in both categories, but a search
 * shows one category at a time.
 */
const CARDS = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool'), (2, 85, '潮だまり');
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, types, rarity) VALUES
    (1, 3, 1, 'Pikachu', '1', 1, '["n"]', '["Lightning"]', 'Common'),
    (2, 3, 1, 'Piplup', '2', 1, '["n"]', '["Water"]', 'Common'),
    (3, 3, 1, 'Snom', '3', 1, '["n"]', '["Water"]', 'Common'),
    (4, 85, 2, 'Pikachu', '1', 1, '["n"]', '["Lightning"]', 'Common');
  WITH RECURSIVE places (place) AS (SELECT 1 UNION ALL SELECT place + 1 FROM places WHERE place < 200)
    INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, types)
    SELECT 100 + place, iif(place % 2, 3, 85), iif(place % 2, 1, 2), iif(place > 100, 'Mew', 'Mewtwo'), place, 1, '["n"]',
      '["Psychic"]' FROM places;`;

const phones = phonesForThisFile();
let page: Page;
beforeEach(async () => {
  page = await phones.open();
  await prepareCards(page, inject('address'), CARDS);
  await page.goto(inject('address'));
  await page.getByRole('tab', { name: 'Search' }).tap();
});

const field = () => page.getByRole('searchbox');
const button = (name: string | RegExp) => page.getByRole('button', { name });
const found = () => page.getByText(/^Items: /).textContent();
const terms = () => page.getByRole('button', { name: /^Search / }).allTextContents();
/**
 * The browser brings up no keyboard of its own here, so the page is told its height. Zero means
 * that it is put away.
 */
const showKeyboard = (keyboardHeight: number) =>
  page.evaluate((keyboardHeight) => device.change({ keyboardHeight }), keyboardHeight);

test('a search is remembered once its results were used, and a tap under the keyboard brings it back', async () => {
  await field().tap();
  await showKeyboard(300);
  await page.keyboard.type('  pi');
  // Spaces in front are dropped while typing.
  expect(await field().inputValue()).toBe('pi');
  await expect.poll(found).toBe('Items: 2');
  await page.keyboard.type('k');
  await expect.poll(found).toBe('Items: 1');

  // Opening a result is what makes the search worth remembering. "pi" was merely passed on the way
  // to "pik" and must not appear among the terms later.
  await button(/^Pikachu/).tap();
  await page.evaluate(() => device.send('back', undefined));
  // This search finds nothing, so it isn't remembered.
  await field().fill('snorlax');
  await page.keyboard.press('Enter');
  await page.getByText('No cards match "snorlax"').waitFor();

  await button('Clear search').tap();
  await field().tap();
  await showKeyboard(300);
  // Neither "pi" nor "snorlax" is in the list, though the latter was even sent with the search
  // key.
  expect(await terms()).toEqual(['pik']);
  await button('Search pik').tap();
  await expect.poll(found).toBe('Items: 1');
  // Taking up a remembered search ends the typing: the field loses the focus, and the remembered
  // terms go away with it.
  expect(await field().evaluate((input) => input === document.activeElement)).toBe(false);
  expect(await terms()).toEqual([]);
});

test('other cards are shown from the first one on', async () => {
  const scroller = page.getByTestId('cards-flat-list').locator(':scope > :first-child');
  const place = () => scroller.evaluate((list) => list.scrollTop);
  const scrollDown = async () => {
    await scroller.evaluate((list) => list.scrollTo(0, 3000));
    // Reaching 3000 also proves that the list is long enough for the jump back to mean something.
    await expect.poll(place).toBe(3000);
  };
  await field().fill('mew');
  await expect.poll(found).toBe('Items: 100');
  await scrollDown();
  await field().fill('mewtwo');
  await expect.poll(found).toBe('Items: 50');
  // Any place near the top will do, so the test doesn't depend on the exact height of what stands
  // above the cards.
  await expect.poll(place).toBeLessThan(300);

  await field().fill('');
  await button('Psychic').tap();
  await expect.poll(found).toBe('Items: 100');
  await scrollDown();
  await page.getByTestId('region-flag').tap();
  await page.getByRole('menuitemradio', { name: 'Japanese' }).tap();
  // Both categories have a hundred Psychic cards, so the count would look the same before and
  // after the change. Only the place tells that other cards are shown.
  await expect.poll(place).toBeLessThan(300);
});

test('the search key remembers a search whose results are still on their way', async () => {
  await field().fill('snom');
  // The key is pressed right after the text is filled in, without waiting for the count. No card
  // is opened either, so it must be the key that has the search remembered.
  await page.keyboard.press('Enter');
  await expect.poll(found).toBe('Items: 1');
  await button('Clear search').tap();
  await field().tap();
  await expect.poll(terms).toEqual(['snom']);
});

test('the tab in front leads to the field, and a keyboard that was put away leaves it', async () => {
  const isTyping = () => field().evaluate((input) => input === document.activeElement);
  await field().waitFor();
  // The search tab is already in front, and it is this second tap that moves the focus to the
  // field.
  await page.getByRole('tab', { name: 'Search' }).tap();
  await expect.poll(isTyping).toBe(true);
  // The keyboard has to be up first, since it is the change from 300 to 0 that counts as putting
  // it away.
  await showKeyboard(300);
  await showKeyboard(0);
  expect(await isTyping()).toBe(false);
});

test('types that the cards have lead to all cards of that type', async () => {
  const chips = page.locator('section', { has: page.getByRole('heading', { name: 'Type', exact: true }) });
  // Each type comes once and in alphabetical order, however many cards have it.
  await expect
    .poll(() => chips.getByRole('button').allTextContents())
    .toEqual(['Lightning', 'Psychic', 'Water']);
  await button('Water').tap();
  // Piplup and Snom are the two Water cards.
  await expect.poll(found).toBe('Items: 2');
});

test('a long press takes a card off the recent ones, and the leaving finger opens no other', async () => {
  // Piplup is opened last and so comes first among the recent cards, with Snom beside it.
  for (const name of ['Snom', 'Piplup']) {
    await field().fill(name);
    await button(new RegExp(`^${name}`)).click();
    await page.getByRole('heading', { level: 1, name }).waitFor();
    // Cards are remembered in an idle moment.
    await page.evaluate(() => new Promise((done) => requestIdleCallback(() => requestIdleCallback(done))));
    await button('Back').click();
  }
  await button('Clear search').click();
  const recent = page.getByRole('listitem').getByRole('button');
  // The text of a cell is the name and the set without a space between them.
  await expect.poll(() => recent.allTextContents()).toEqual(['PiplupTidepool', 'SnomTidepool']);

  const { x, y } = (await recent.first().boundingBox())!;
  const glass = await page.context().newCDPSession(page);
  await glass.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + 30, y: y + 30 }],
  });
  // Snom moves up to where Piplup was while the finger is still down, so that lifting it happens
  // right over Snom.
  await expect.poll(() => button(/^Snom/).boundingBox()).toMatchObject({ x });
  await glass.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  // Going on to the next question gives a card opened by mistake the time to appear. Hidden
  // headings are counted too, since the question may cover the page behind it.
  await button('Recently Viewed').click();
  await page.getByText('Clear history?').waitFor();
  expect(await page.getByRole('heading', { level: 1, name: 'Snom', includeHidden: true }).count()).toBe(0);
});
