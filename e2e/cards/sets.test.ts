// The start tab: the sets of a region, found, opened and remembered.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/**
 * The numbers are chosen for the counts in the labels. Set 12 names a parent, 77, that has no row,
 * so it ends up under "Other". Set 14 has active 0, so its 9 cards must not appear in New Wave's
 * total. First Light counts 20 cards from item_count_cards, although Old Harbour has a single row
 * in items.
 */
const CATALOGUE = `
  INSERT INTO sets (id, category_id, parent_set_id, name, code, set_type, release_date, active, item_count_cards) VALUES
    (1, 3, NULL, 'First Light', NULL, 'series', '1999-01-08', 1, 0),
    (2, 3, NULL, 'New Wave', NULL, 'series', '2023-03-10', 1, 0),
    (3, 85, NULL, 'はじまり', NULL, 'series', '1998-10-23', 1, 0),
    (10, 3, 1, 'Old Harbour', 'FL1', 'expansion', '1999-01-08', 1, 20),
    (11, 3, 2, 'Tidepool', 'NW1', 'expansion', '2023-03-10', 1, 3),
    (12, 3, 77, 'سوق الليل', NULL, NULL, NULL, 1, 1),
    (14, 3, 2, 'Withdrawn', NULL, 'expansion', '2023-06-09', 0, 9),
    (13, 85, 3, '潮だまり', NULL, 'expansion', '1998-10-23', 1, 5);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active) VALUES
    (1, 3, 11, 'Pikachu', '1', 1, '["n"]', 1), (2, 3, 11, 'Piplup', '2', 1, '["n"]', 1),
    (3, 3, 11, 'Snom', '3', 1, '[]', 1), (4, 3, 10, 'Mew', '1', 1, '["n"]', 1);`;

const phones = phonesForThisFile();
let page: Page;

// A phone that has finished its first run, with a few sets and the first two cards of Tidepool.
beforeEach(async () => {
  page = await phones.open();
  // The tables have to be filled before the app is opened on the next line, because the tests
  // expect these sets from the first screen on.
  await prepareCards(page, inject('address'), CATALOGUE, 2);
  await page.goto(inject('address'));
  await series('New Wave').waitFor();
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
/**
 * Matches the start of the label, up to the number of sets, so a test needn't know how many cards
 * are collected. The name goes into the expression as it is and must therefore hold no characters
 * with a special meaning there.
 */
const series = (name: string) => button(new RegExp(`^${name}, \\d+ sets?`));
const field = () => page.getByRole('searchbox', { name: 'Search sets' });
/**
 * Reads the labels in the order of the document and doesn't wait, so callers poll it. Series and
 * single sets both have "collected" in their labels, so an exact comparison also shows which kind
 * of row is on the screen.
 */
const names = () =>
  page.locator('button[aria-label*=collected]').evaluateAll((rows) => rows.map((row) => row.ariaLabel));

/** Waits for an idle moment, in which the app stores the state of its screens. */
const rest = () =>
  page.evaluate(
    () => new Promise<void>((done) => requestIdleCallback(() => requestIdleCallback(() => done()))),
  );

test('the next start shows the sets and what the user has of them from the first moment', async () => {
  // New Wave has 2 of 3 from Tidepool alone. If the withdrawn set were counted too, this would say
  // 2 sets and 2 of 12 cards.
  const known = ['New Wave, 1 set, 2 of 3 cards collected', 'First Light, 1 set, 0 of 20 cards collected'];
  await expect.poll(names).toEqual([...known, 'Other, 1 set, 0 of 1 cards collected']);
  // A reload before this idle moment could come ahead of the storing that the next start depends
  // on.
  await rest();
  // An init script runs before the page's own scripts, and only from the next navigation on, so it
  // watches the reload from its very beginning. Looking after the reload would be too late to tell
  // what was drawn first.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      // As long as the splash is there the user sees no rows, so the observer waits for a later
      // change of the document.
      if (!document.body || document.getElementById('splash')) return;
      const rows = [...document.querySelectorAll('button[aria-label*=collected]')];
      if (!document.getElementById('root')?.childElementCount) return;
      // Kept on the global object, where the test can fetch it later. The observer then stops, so
      // that later draws can't replace this first one.
      Object.assign(globalThis, { atFirst: rows.map((row) => row.ariaLabel) });
      observer.disconnect();
    }).observe(document, { childList: true, subtree: true });
  });
  await page.reload();
  await series('New Wave').waitFor();
  const atFirst = await page.evaluate(() => (globalThis as unknown as { atFirst: string[] }).atFirst);
  // Compares the two series with a row of their own in the catalogue and leaves open whether
  // "Other" is there at the first moment.
  expect(atFirst.slice(0, 2)).toEqual(known);
});

test('whoever types in the field finds sets, and has the series back after clearing it', async () => {
  // Opened here so that the last line of the test can tell that clearing the field brings the
  // series back closed.
  await series('New Wave').tap();
  await button('Tidepool, 2 of 3 collected').waitFor();
  await field().tap();
  // The letters "nw" stand together in neither Tidepool nor New Wave, only in the code NW1, and
  // there in capitals. A row found this way also shows the month, which the row inside the series
  // lacks.
  await page.keyboard.type('nw', { delay: 50 });
  await expect.poll(names).toEqual(['Tidepool, Mar 2023, 2 of 3 collected']);
  await page.keyboard.type('?');
  await page.getByText('No results found').waitFor();

  // The wheel acts on what lies under the pointer, so the pointer first moves off the field and
  // over the page. Scrolling there has to take the focus from the field.
  await page.mouse.move(200, 500);
  await page.mouse.wheel(0, 50);
  await expect.poll(() => field().evaluate((input) => input === document.activeElement)).toBe(false);
  await button('Clear').tap();
  // Asked once, without polling: the focus must be back in the field as soon as the tap is done.
  expect(await field().evaluate((input) => input === document.activeElement)).toBe(true);
  expect(await series('New Wave').getAttribute('aria-expanded')).toBe('false');
});

test('another region and another order are there at once, and at the next start', async () => {
  await button('Card region: English').tap();
  await page.getByRole('menuitemradio', { name: 'Japanese' }).tap();
  await series('はじまり').waitFor();
  await button('Sort Sets').tap();
  await page.getByRole('radio', { name: 'Release Date: Old' }).tap();
  // The label of a series would match as well, so a single entry shows that sorting by date lists
  // the sets without their series.
  await expect.poll(names).toEqual(['潮だまり, Oct 1998, 0 of 5 collected']);
  await rest();
  await page.reload();
  await button('潮だまり, Oct 1998, 0 of 5 collected').waitFor();
});

test('a set opens on its cards, and a link to one that is gone says so', async () => {
  await series('New Wave').tap();
  await button('Tidepool, 2 of 3 collected').tap();
  await page.getByText('Mar 2023 · 2 of 3 collected').waitFor();
  await button(/^Pikachu/).waitFor();
  // No set in the catalogue has the id 999. The void keeps the evaluation from waiting for what
  // the call returns.
  await page.evaluate(() => void device.send('link', `${location.origin}/set/999`));
  await page.getByText('Set not found').waitFor();
  // count() doesn't wait, so it has to come after the text that shows the screen is drawn.
  expect(await button('Share set').count()).toBe(0);
});

test('a set that an update has withdrawn is gone too', async () => {
  // Unlike 999, set 14 does have a row, but with active 0, and must be answered in the same way.
  await page.evaluate(() => void device.send('link', `${location.origin}/set/14`));
  await page.getByText('Set not found').waitFor();
});

test('what was typed is looked for in the next region as well', async () => {
  // No English set has this character, so the first search is empty. The same text, not typed
  // again, must then find the Japanese set.
  await field().fill('潮');
  await page.getByText('No results found').waitFor();
  await button('Card region: English').tap();
  await page.getByRole('menuitemradio', { name: 'Japanese' }).tap();
  await expect.poll(names).toEqual(['潮だまり, Oct 1998, 0 of 5 collected']);
});

test('a link that opens a second tab takes the app over, with what was chosen just before', async () => {
  await button('Card region: English').tap();
  await page.getByRole('menuitemradio', { name: 'Japanese' }).tap();
  await series('はじまり').waitFor();
  // A page of the same context shares its storage with the first one, which is still running.
  // There is no rest() before it, so the choice of region has to reach the second tab without that
  // pause.
  const second = await page.context().newPage();
  await second.goto(`${inject('address')}/set/11`);
  await second.getByRole('button', { name: 'Use it here' }).tap();
  await second.getByText('Mar 2023 · 2 of 3 collected').waitFor();
  // Set 11 is an English one. Going back from it must still lead to the Japanese region, so
  // opening the link may not change the choice.
  await second.getByRole('button', { name: 'Back' }).tap();
  await second.getByRole('button', { name: 'Card region: Japanese' }).waitFor();

  // The first tab has lost the app to the second and now offers the same button, with which it
  // takes the app back.
  await button('Use it here').tap();
  await series('はじまり').waitFor();
});

test('whoever looks for a set in vain can look for it in another region', async () => {
  await page.goto(`${inject('address')}/e2e/app/`);
  await page.waitForSelector('#splash', { state: 'detached' });
  // Repeats the call until it returns something true, so the test goes on only once the navigation
  // has been accepted.
  await page.waitForFunction(() => app.navigate('ScannerSetSelection'));
  // Hides the helper of the same name, which looks for the label "Search sets". Here the role
  // alone picks the field.
  const field = page.getByRole('searchbox');
  await field.fill('tide');
  await button('Tidepool').waitFor();
  await field.fill('潮');
  await page.getByText('No set is called "潮"').waitFor();
  await page.getByTestId('region-flag').tap();
  await page.getByRole('menuitemradio', { name: 'Japanese' }).tap();
  await button('潮だまり').waitFor();
  expect(await field.inputValue()).toBe('潮');
});
