// One card on the screen: its neighbours, its picture, and what stays folded.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { expectFits } from '../support/fit';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="550"><path fill="teal" d="M0 0h400v550H0z"/></svg>`;

const phones = phonesForThisFile();
let page: Page;

beforeEach(async () => {
  page = await phones.open();
  await page
    .context()
    .route('**/assets/cards/*', (route) => route.fulfill({ contentType: 'image/svg+xml', body: PICTURE }));
  // Cards 1 and 3 exist, but no card 2: the tests page across that gap. Snom has neither picture,
  // number nor species, to show what a card without them looks like.
  await prepareCards(
    page,
    inject('address'),
    `INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
     INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, image, artist, dex_number) VALUES
       (1, 3, 1, 'Pikachu', '1/20', 1, '["n"]', 'cards/1.webp', 'Ada', '["25"]'),
       (3, 3, 1, 'Snom', NULL, 1, '[]', NULL, 'Ada', '[]');`,
  );
  // `?real-card` keeps the app's own card screen, which is what these tests are about.
  await page.goto(`${inject('address')}/e2e/app/?real-card`);
  await page.waitForSelector('#splash', { state: 'detached' });
});

/**
 * Repeated until `navigate` reports success. The ids include the missing card 2.
 */
const openCards = () =>
  expect
    .poll(() => page.evaluate(() => app.navigate('Card', { itemId: '1', ids: ['1', '2', '3'], index: 0 })))
    .toBe(true);
const heading = (name: string) => page.getByRole('heading', { level: 1, name });
const button = (name: string | RegExp) => page.getByRole('button', { name });

test('the neighbours of a card take its place, over a missing one too, and back leads to the list', async () => {
  await openCards();
  await heading('Pikachu').waitFor();
  await expectAccessible(page);
  await expectFits(page);
  // The first card has nothing before it, and Snom, the last, nothing after it. Both counts are
  // taken once the heading shows that the card is there.
  expect(await button('Previous card').count()).toBe(0);
  await button('About').tap();

  await button('Next card').tap();
  await heading('Card not found!').waitFor();
  await button('Next card').tap();
  await heading('Snom').waitFor();
  expect(await button('Next card').count()).toBe(0);
  await page.getByText('No image yet').waitFor();
  // A section that was folded on one card is folded on all of them.
  expect(await button('About').getAttribute('aria-expanded')).toBe('false');
  // The latest comes first, and the missing card isn't recorded.
  await expect
    .poll(() => page.evaluate(() => app.store.getState().listReducer.recentViewedCards))
    .toEqual(['3', '1']);

  // One step back is enough after two cards, since neighbours replace each other instead of piling
  // up.
  await button('Back').tap();
  await heading('Sets').waitFor();
});

test('the picture takes the screen, grows under two fingers, and goes back to its place', async () => {
  await openCards();
  const inPlace = button('Image of Pikachu');
  await inPlace.locator('img[data-loaded]').waitFor();
  await waitForRest(page);
  // Measured at rest, to compare with the place to which the picture returns.
  const place = await inPlace.boundingBox();
  await inPlace.tap();
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('Close');

  // The small picture stays in the document, so this takes the last one in a scene that isn't
  // inert.
  const large = page.locator('[data-scene]:not([inert]) img').last();
  const width = () => large.evaluate((picture) => picture.getBoundingClientRect().width);
  await expect.poll(width).toBe(370);
  const glass = await page.context().newCDPSession(page);
  // Playwright's own touchscreen only taps, so fingers are sent through the browser's protocol.
  // The position in the list is the finger's id, which keeps the first finger the same when the
  // second joins.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    glass.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map((y, id) => ({ x: 195, y, id })),
    });
  await touch('touchStart', 400);
  await touch('touchStart', 400, 440);
  // The fingers go from 40 to 80 pixels apart around the same middle, 420. That doubles the
  // picture from 370 to 740.
  await touch('touchMove', 380, 460);
  await touch('touchEnd');
  await expect.poll(width).toBe(740);

  // Two steps back in the same moment put the picture away, but mustn't leave the card as well.
  // The last check of the test sees to that.
  await page.evaluate(() => {
    device.send('back', undefined);
    device.send('back', undefined);
  });
  // Counts a fully transparent picture as hidden, so this waits until the one in place can be seen
  // again.
  await expect
    .poll(() => inPlace.locator('img').evaluate((it) => it.checkVisibility({ opacityProperty: true })))
    .toBe(true);
  expect(await inPlace.boundingBox()).toEqual(place);
  expect(await page.evaluate(() => app.navigationRef.getCurrentRoute()?.name)).toBe('Card');
});

test('a picture that a weak signal kept back comes by itself', async () => {
  // Read at each request, so changing it later takes effect without another route.
  let isWeak = true;
  // The route added last is asked first. `fallback` hands the request on to the one from
  // `beforeEach`, which answers with the picture.
  await page
    .context()
    .route('**/assets/cards/*', (route) => (isWeak ? route.abort('timedout') : route.fallback()));
  await openCards();
  const picture = button('Image of Pikachu').locator('img');
  // An empty string means that the attribute is there. Without it, the result would be null.
  await expect.poll(() => picture.getAttribute('data-failed')).toBe('');
  isWeak = false;
  // Nothing is tapped or reloaded in between, so the picture has to try again on its own.
  await expect.poll(() => picture.getAttribute('data-loaded')).toBe('');
});

test('the species of a card leads to all its cards', async () => {
  await openCards();
  await button('Pokédex number 25').tap();
  await button('English Cards').tap();
  // Only Pikachu carries the number 25. Snom's list of numbers is empty.
  await page.getByText('Items: 1').waitFor();
});

test('a species leads to the Pokédex with one filter, in place of the one that it was opened with', async () => {
  await openCards();
  await button('Pokédex number 25').tap();
  await button('Show Electric Pokémon in the Pokédex').tap();
  await button('#25 Pikachu').tap();
  // The space at the end of the pattern keeps it from matching Gen. II or III.
  await button(/^Show Pokémon of Gen\. I /).tap();
  await button('Remove filter: Gen. I').waitFor();
  // Looked for only after the new filter is shown, when the old one must be gone.
  expect(await button('Remove filter: Electric').count()).toBe(0);
});
