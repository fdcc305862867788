// What becomes of scanned cards: named, corrected, kept, and taken into the collection. What the camera sees is told.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { signUp } from '../support/account';
import { expectFocus, pressAt } from '../support/byKeyboard';
import { drag } from '../support/finger';
import { expectFits } from '../support/fit';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/**
 * A card's id is its letter's place from 1, so A is 1, D is 4 and L is 12. The ids given to
 * `app.scan` and the letters expected in the list are tied together by this.
 */
const letters = [...'ABCDEFGHIJKL'];
/**
 * Each letter becomes one row of values, and `join()` without an argument puts the commas between
 * the rows.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1), ('rh', 'Reverse Holofoil', 2);
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants) VALUES
    ${letters.map((letter, at) => `(${at + 1}, 3, 1, 'Snom ${letter}', '${at + 1}', 1, '["n", "rh"]')`).join()};`;

/** The first one is common among people who need large text. */
const PHONES = [
  { width: 360, height: 640, textScale: 1.3 },
  { width: 320, height: 568 },
  { width: 844, height: 390 },
];

/**
 * No film is given to the browser here: the tests hand over what the camera sees through
 * `app.scan`.
 */
const phones = phonesForThisFile();
let page: Page;

const button = (name: string | RegExp) => page.getByRole('button', { name });
const list = () => page.getByTestId('scan-list');
/**
 * Takes the sixth character of each label, so "Snom C" gives "C", and joins them in the order of
 * the page. One short text thus tells which cards there are, how many and in which order. It reads
 * the list as it is at that moment, so the tests poll it.
 */
const rows = () =>
  list()
    .getByRole('button', { name: /^Snom/ })
    .evaluateAll((cards) => cards.map((card) => card.ariaLabel!.slice(5, 6)).join(''));

/**
 * Goes to the address anew each time, so the app starts again and keeps only what it has stored.
 * `more` is put behind a query that has already begun and must therefore start with `&`.
 */
async function openScanner(more = '') {
  await page.goto(`${inject('address')}/e2e/app/?real-scanner${more}`);
  // The tab is found under its English or its Russian name, since the last test runs in both
  // languages.
  await page.getByRole('tab', { name: /^(Scan|Сканер)$/ }).tap();
}

async function openList() {
  await button(/^Open scan list/).tap();
  await list()
    .getByRole('heading', { name: /Scanned Cards/ })
    .waitFor();
}

beforeEach(async () => {
  page = await phones.open();
});

test('cards found by name stand in the list after a new start, and go into a list of the collection', async () => {
  await prepareCards(page, inject('address'), CARDS);
  await page.reload();
  await signUp(page);
  await openScanner('&real-card');
  // Pressed by key and not tapped, because the next steps follow the focus: into the list's
  // heading when it opens, and back to its button when it closes.
  await button('Start Scanning').press('Enter');
  await expectFocus(page, /^Scan$/);
  await pressAt(page, /^Open scan list/);
  await expectFocus(page, /^Scanned Cards/);
  await pressAt(page, /^Close$/);
  await expectFocus(page, /^Open scan list/);
  await openList();
  await button('Add cards by search').tap();
  const picker = page.getByRole('dialog', { name: 'Add Cards' });
  await picker.getByRole('searchbox').fill('snom');
  // Snom C is chosen twice on purpose: it must give two entries and not one with a higher
  // quantity, so three cards are told and the list reads "CAC".
  for (const name of [/^Snom C/, /^Snom A/, /^Snom C/]) await picker.getByRole('button', { name }).tap();
  await picker.getByText('Added 3 cards').waitFor();
  await pressAt(page, /^View Snom A/);
  await expectFocus(page, /^Snom A/);
  // Escape closes just the card that was opened from the picker. The picker stays, gets the focus
  // back where it was, and still has its "Done" button.
  await page.keyboard.press('Escape');
  await expectFocus(page, /^View Snom A/);
  await picker.getByRole('button', { name: 'Done' }).tap();
  await expect.poll(rows).toBe('CAC');
  await list()
    .getByRole('button', { name: /^Condition/ })
    .first()
    .tap();
  await page.getByRole('menuitemradio', { name: 'Lightly Played' }).tap();
  // Raises one entry from 1 to 2. The condition and this quantity are changed before the new
  // start, to see that corrections are kept as well as the cards.
  await list().getByRole('button', { name: 'Quantity: 1' }).first().tap();

  // Loads the app again, so the list, its condition and its quantity can't come from the memory of
  // the page before.
  await openScanner();
  await openList();
  await expect.poll(rows).toBe('CAC');
  await button('Condition: Lightly Played').waitFor();
  await button('Export').tap();
  await button('Add to a collection list').tap();
  await button(/^My Collection/).tap();
  await page.getByRole('button', { name: 'Add', exact: true }).tap();
  await page.getByRole('heading', { name: 'My Collection' }).waitFor();
  const total = page.getByText('Total Cards').locator('..');
  // Quantities are added up, not entries: 2 + 1 + 1 = 4 from three rows. A quantity lost at the
  // new start would give 3.
  await expect.poll(() => total.textContent()).toContain('4');
  await button('Back').tap();
  // Putting cards into the collection doesn't take them out of the scan list.
  await expect.poll(rows).toBe('CAC');
  // The list is still open, and reaches down to where the tabs would be.
  const tab = page.getByRole('tab', { name: 'Collection' });
  const { height } = page.viewportSize()!;
  // Positions count from the top of the screen, so a tab that starts at its full height is pushed
  // out below, with one pixel left for rounding. A tab without a box gives undefined, which
  // doesn't pass.
  await expect.poll(async () => (await tab.boundingBox())?.y).toBeGreaterThan(height - 1);
}, 240_000);

test('the user says which of several cards it is; a binder page stands in its own order', async () => {
  await prepareCards(page, inject('address'), CARDS);
  await openScanner();
  await button('Start Scanning').tap();
  await button(/^Open scan list/).waitFor();
  // The outer array has one entry for each card seen, the inner one the ids that it could be. This
  // is a single card that may be A, B or C, so the user is asked; an entry with one id needs no
  // answer.
  await page.evaluate(() => app.scan([[1, 2, 3]]));
  const chooser = page.getByRole('dialog', { name: 'Which card is it?' });
  // The second of the three is chosen, so that merely taking the first candidate wouldn't pass.
  await chooser.getByRole('button', { name: /^Snom B/ }).tap();
  const lastScanned = () => page.getByTestId('last-scanned').textContent();
  await expect.poll(lastScanned).toContain('Snom B');

  // A correction applies to the card that it was begun for, and not to one that is scanned meanwhile.
  await button(/^Condition/).tap();
  // The menu for Snom B is still open while Snom D arrives and takes its place as the last card.
  await page.evaluate(() => app.scan([[4]]));
  await expect.poll(lastScanned).toContain('Snom D');
  await page.getByRole('menuitemradio', { name: 'Damaged' }).tap();
  // The card on show is now D, and it must still have the condition that it came with; "Damaged"
  // was meant for B.
  await button('Condition: Near Mint').waitFor();

  await button(/^Mode/).tap();
  await page.getByRole('menuitemradio', { name: 'Binder' }).tap();
  await button('Got It').tap();
  // The card that was scanned last in the other mode disappears, since it would cover the binder page.
  await page.getByTestId('last-scanned').waitFor({ state: 'detached' });
  // The second argument gives the cards as one binder page. Only the middle one is in doubt,
  // between F and G.
  await page.evaluate(() => app.scan([[5], [6, 7], [8]], true));
  await chooser.getByRole('button', { name: /^Snom G/ }).tap();
  await chooser.waitFor({ state: 'detached' });
  const strip = page.getByTestId('binder-strip');
  const page1 = () =>
    strip
      .getByRole('button', { name: /^Snom/ })
      .evaluateAll((tiles) => tiles.map((tile) => tile.ariaLabel!.slice(5, 6)).join(''));
  // G stands between E and H, at its place on the page, although it was settled after both of
  // them.
  await expect.poll(page1).toBe('EGH');
  await strip.getByRole('button', { name: /^Snom G/ }).tap();
  await page.getByTestId('binder-card').getByRole('button', { name: 'Delete' }).tap();
  await expect.poll(page1).toBe('EH');
  await openList();
  // The page comes first, as it was scanned last, and keeps its own order, E before H. Behind it
  // follow the single cards, the newer D before B.
  await expect.poll(rows).toBe('EHDB');

  // The list comes back in the order that the user chose, and with nothing selected.
  await button('Sorted by: Newest first').tap();
  await page.getByRole('menuitemradio', { name: 'Name' }).tap();
  await expect.poll(rows).toBe('BDEH');
  // Selecting is begun but not ended, so the one Escape that follows must close the list even in
  // this state.
  await list().getByRole('button', { name: 'Select', exact: true }).tap();
  await list().getByRole('button', { name: 'Select All' }).waitFor();
  await page.keyboard.press('Escape');
  await list().waitFor({ state: 'detached' });
  await openList();
  await expect.poll(rows).toBe('BDEH');
  await page.keyboard.press('Escape');
  await list().waitFor({ state: 'detached' });

  // Other modes show the last card again, and not the binder page.
  await button(/^Mode/).tap();
  await page.getByRole('menuitemradio', { name: 'Auto' }).tap();
  // The page's first card counts as the last one scanned, in line with its place at the top of the
  // list when that was sorted by newest.
  await expect.poll(lastScanned).toContain('Snom E');
});

test('a binder page is swiped aside, and its cards stay in the list', async () => {
  await prepareCards(page, inject('address'), CARDS);
  await openScanner();
  await button('Start Scanning').tap();
  await button(/^Mode/).tap();
  await page.getByRole('menuitemradio', { name: 'Binder' }).tap();
  await button('Got It').tap();
  await page.evaluate(() => app.scan([[1], [2], [3], [4], [5], [6], [7], [8]], true));
  const strip = page.getByTestId('binder-strip');
  // H is the eighth and last card, so the whole page is in the strip once its tile is there.
  await strip.getByRole('button', { name: 'Snom H' }).waitFor();
  // The strip is measured next, and a position taken while it still moves would put the finger in
  // the wrong place.
  await waitForRest(page);
  const { x, y, height } = (await strip.boundingBox())!;
  // A level swipe of 220 pixels to the right, at half the strip's height. The box gives places on
  // the screen, so the strip's own corner is added to both ends.
  await drag(page, [x + 100, y + height / 2], [x + 320, y + height / 2]);
  await strip.waitFor({ state: 'detached' });
  // By key: the browser takes a tap right after a quick swipe for one that stops it.
  await button(/^Open scan list/).press('Enter');
  await expect.poll(rows).toBe('ABCDEFGH');
  await list().getByRole('button', { name: 'Snom A' }).press('Delete');
  // It is enough that the message is in the page; it need not be visible.
  await page.getByText('Snom A deleted').waitFor({ state: 'attached' });
  await expect.poll(rows).toBe('BCDEFGH');
});

test('how the app is liked is asked once nothing is left to choose, and after a closed question not for 30 days', async () => {
  await prepareCards(page, inject('address'), CARDS);
  // Prompts are loaded some time after the start, and count only what is scanned from then on. News tell when they are up.
  await page.goto(`${inject('address')}/e2e/app/?real-scanner&opinions&news`);
  await page.getByRole('dialog', { name: 'Love it!' }).getByRole('button', { name: 'Not now' }).tap();
  await page.getByRole('tab', { name: /^(Scan|Сканер)$/ }).tap();
  await button('Start Scanning').tap();
  await button(/^Open scan list/).waitFor();
  const scan = (cards: number[][]) => page.evaluate((seen) => app.scan(seen), cards);
  // The same card over and over, each with a single candidate: `sure(3)` gives `[[4], [4], [4]]`,
  // which is three entries in the list and no question.
  const sure = (count: number) => Array.from({ length: count }, () => [4]);
  const question = page.getByRole('dialog', { name: 'How do you like Varnelle?' });
  const timesAsked = () => page.evaluate(() => app.store.getState().reviewReducer.promptCount);

  // Ten certain cards and one in doubt come together. While the user still has to choose, the
  // question about the app must hold back, so its count stays 0 until Snom B is tapped.
  await scan([...sure(10), [1, 2]]);
  const chooser = page.getByRole('dialog', { name: 'Which card is it?' });
  await chooser.waitFor();
  expect(await timesAsked()).toBe(0);
  await chooser.getByRole('button', { name: /^Snom B/ }).tap();
  await question.getByRole('button', { name: 'Close' }).tap();
  await question.waitFor({ state: 'detached' });

  await scan(sure(20));
  // 10 + 1 + 20 = 31 cards. Waiting for this number makes sure that all the new ones have been
  // taken in before the check that no second question was asked.
  await button(/^Open scan list, 31/).waitFor();
  expect(await timesAsked()).toBe(1);
  await page.evaluate(() => {
    const now = Date.now;
    // Moves the clock on by 31 days, one more than the pause, and lets it run on from there. Only
    // the page's idea of now changes, so nothing has to wait.
    Date.now = () => now() + 31 * 86_400_000;
  });
  // The passing of time alone isn't relied on: cards are scanned again, and then the question must
  // come back.
  await scan(sure(20));
  await question.waitFor();
});

test.each(['en', 'ru'])(
  'large text has room on a small phone, on the controls and in the list (%s)',
  async (locale) => {
    // Replaces the page from `beforeEach`, because the language is chosen when a page is opened.
    page = await phones.open({ locale });
    // Data of its own instead of `CARDS`: one card has a long name, a long set, a long number and
    // a price in the thousands, and the other is short, so both extremes are measured.
    await prepareCards(
      page,
      inject('address'),
      `INSERT INTO sets (id, category_id, name) VALUES
       (1, 3, 'Champions of the Wild Coast'), (2, 3, 'Tidepool');
     INSERT INTO items (id, category_id, set_id, name, number, product_type, variants) VALUES
       (1, 3, 1, 'Hisuian Typhlosion VSTAR', '186/196', 1, '["n", "rh"]'),
       (2, 3, 2, 'Snom', '1', 1, '["n"]');
     INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 1234.5), (2, 'n', 2);`,
    );
    await openScanner();
    await button(/^(Start Scanning|Начать сканирование)$/).tap();
    await button(/^(Open scan list|Открыть список)/).waitFor();
    await page.evaluate(() => app.scan([[2], [1]]));
    await page.getByTestId('last-scanned').waitFor();
    // The layout is measured in three states, each on all the sizes in `PHONES`: with the last
    // card shown, with a binder page, and with the list open.
    await expectFits(page, PHONES);
    await button(/^(Mode|Режим)/).tap();
    // Chosen by its place, because its name depends on the language. Binder has to stay the last
    // mode in the menu for this to work.
    await page.getByRole('menuitemradio').last().tap();
    await button(/^(Got It|Понятно)$/).tap();
    await page.evaluate(() => app.scan([[1], [2], [1]], true));
    await page.getByTestId('binder-strip').waitFor();
    await expectFits(page, PHONES);
    await button(/^(Open scan list|Открыть список)/).tap();
    await button(/^(Sheet handle|Ручка панели)$/).tap();
    // The sheet may still be moving after the tap on its handle, and texts measured on the way
    // wouldn't be where they end up.
    await waitForRest(page);
    await expectFits(page, PHONES);
  },
);
