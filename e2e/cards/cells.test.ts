// The cells of card lists under a finger, by keys, and while the collection changes.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { openCatalogue } from '../support/phoneWithCards';
import { phonesForThisFile } from '../support/phones';

const CARDS = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, image) VALUES
    (1, 3, 1, 'Pikachu', '1/20', 1, '["n"]', 'cards/1.webp'), (2, 3, 1, 'Piplup', '2/20', 1, '["n"]', NULL),
    (3, 3, NULL, 'Snom', NULL, 1, '[]', NULL);`;

const phones = phonesForThisFile();
let page: Page;

// Each test finds three cards, the last of them without picture, price, number and set.
beforeEach(async () => {
  page = await phones.open();
  await openCatalogue(page, inject('address'), CARDS);
  await page.evaluate(async () => (await cells()).fill('misty', 1));
});

/**
 * The log in the page grows for as long as the page lives, so each expectation spells out what was
 * pressed since the start of the test and not just the latest press. An unwanted extra press shows
 * up as one more entry.
 */
const pressed = () => page.evaluate(async () => (await cells()).pressed);

test.each(['grid', 'gridDetails', 'list'] as const)(
  'in the %s a new copy draws its card anew and no other',
  async (mode) => {
    await page.evaluate(async (mode) => (await cells()).drawCells(['1', '2', '3'], { mode }), mode);
    const piplup = page.getByRole('button', { name: /^Piplup/ });
    await piplup.waitFor();
    await page.evaluate(async () => {
      const { drawn, writes } = await cells();
      await settled();
      // What the first drawing noted has to be forgotten, and not before the page has settled, or
      // late first draws would be taken for answers to the new copy.
      drawn.clear();
      const copy = { clientId: 'a', itemId: '2', variant: 'n', condition: null, quantity: 1 };
      writes.writeRows('1', [copy], { updatedAt: 1 });
    });
    // The label speaks of the copy once the card is drawn anew. Without this wait the next line
    // could read the set before anything was drawn.
    await expect.poll(() => piplup.getAttribute('aria-label')).toMatch(/collection|copies/);
    expect(await page.evaluate(async () => [...(await cells()).drawn])).toEqual(['2']);
  },
);

test('a card is opened by a tap and held by a long one, or by the menu key', async () => {
  await page.evaluate(async () => (await cells()).drawCells(['1', '3'], { mode: 'list' }));
  const snom = page.getByRole('button', { name: /^Snom/ });
  await snom.tap();
  expect(await pressed()).toEqual(['tapped 3']);

  const { x, y } = (await snom.boundingBox())!;
  const glass = await page.context().newCDPSession(page);
  // Raw touches leave the finger down for as long as the test likes, which a plain tap can't do.
  // The end of a touch takes an empty list of points.
  const touch = (type: 'touchStart' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    glass.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [{ x: x + 20, y: y + 20 }]);
  // The hold has to be told while the finger is still down. Lifting it afterwards must not add a
  // tap, which the last expectation of this test would show as an extra entry.
  await expect.poll(pressed).toEqual(['tapped 3', 'held 3']);
  await touch('touchEnd', []);

  await snom.focus();
  await page.keyboard.press('Enter');
  await page.keyboard.press('ContextMenu');
  expect(await pressed()).toEqual(['tapped 3', 'held 3', 'tapped 3', 'held 3']);
});

test('a tapped rarity shows its cards alone, tapped again all', async () => {
  // The handle keeps the array in the page, so that it can be read after the taps. The first tap
  // adds a filter with a rarity and the second an empty one.
  const filters = await page.evaluateHandle(async () => (await cells()).drawStatistics(['1', '2', '3']));
  const unknown = page.getByRole('button', { name: 'Unknown: 1 of 3 collected' });
  await unknown.tap();
  await unknown.tap();
  const groups = await filters.evaluate((all) => all.map((filter) => Object.keys(filter)));
  expect(groups).toEqual([['rarity'], []]);
});
