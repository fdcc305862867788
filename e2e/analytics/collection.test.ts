// What a collection is made up of and worth: from its header through the analysis to the cards behind the figures.
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * The prices are chosen so that each choice gives a different sum. The lists below hold three
 * Pikachu for 3 × 4.15 = 12.45, one Booster Box for 50.50 and one Mew for 12.12, together 75.07.
 * Without the sealed box 24.57 remain, and the Mew alone, in category 85, makes up the Japanese
 * region.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name, release_date, active, item_count_cards) VALUES
    (10, 3, 'Old Harbour', '1999-01-08', 1, 2), (13, 85, 'Night Market', '2023-03-10', 1, 1);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, types, artist, variants, active) VALUES
    (1, 3, 10, 'Pikachu', '1', 1, '["Lightning"]', 'Mika Sorel', '["n"]', 1),
    (2, 3, 10, 'Booster Box', NULL, 2, NULL, NULL, '["n"]', 1),
    (3, 85, 13, 'Mew', '1', 1, '["Psychic"]', 'Mika Sorel', '["n"]', 1);
  INSERT INTO values_variants (item_id, variant_code, tcgp_market, pc_market) VALUES
    (1, 'n', 4.15, NULL), (2, 'n', 50.5, NULL), (3, 'n', 12.12, 12.12);`;

const phones = phonesForThisFile();

test('the figures come to the collection’s total, follow every choice, and lead to the cards', async () => {
  const page = await phones.open();
  await startCollecting(page, inject('address'), CARDS);
  await fillLists(page);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  // Takes the last match because the collection's header can still be in the document beneath the
  // analysis, with a total of its own. The lookup in `after` takes the last one for the same
  // reason.
  const total = (value: string) =>
    page.getByRole('img', { name: `Total Value: ${value}`, exact: true }).last();
  // Goes back as the device does, not by a button of the app. `void` drops the result, so nothing
  // has to be carried from the page to the test.
  const back = () => page.evaluate(() => void device.send('back', undefined));

  await page.getByRole('tab', { name: 'Collection' }).tap();
  await total('$75.07').waitFor();
  await button('Analytics').tap();
  await page.getByRole('heading', { level: 1, name: 'Collection Analytics' }).waitFor();
  await total('$75.07').waitFor();

  await button('Region, Japanese').waitFor();

  // A choice needs no new read, so its figures are there in the next frame.
  const after = (chip: string) =>
    page.evaluate(async (chip) => {
      document.querySelector<HTMLElement>(`button[aria-label="${chip}"]`)!.click();
      // Click, frame and reading happen in one call inside the page. Waiting from the test would
      // let any number of frames pass and would also accept figures that come late.
      await new Promise(requestAnimationFrame);
      return [...document.querySelectorAll('[aria-label^="Total Value"]')].at(-1)!.ariaLabel;
    }, chip);
  expect(await after('Region, Japanese')).toBe('Total Value: $12.12');
  expect(await after('Region, All regions')).toBe('Total Value: $75.07');
  expect(await after('Product, Cards')).toBe('Total Value: $24.57');
  expect(await after('Product, All')).toBe('Total Value: $75.07');

  await page.getByRole('tab', { name: 'Breakdown' }).tap();
  // Shares are of the total of 75.07: the box is 50.50, or 67%. Old Harbour has the box and the
  // three Pikachu, 62.95 in all, or 84%.
  await page.getByRole('img', { name: 'Sealed, 67%' }).waitFor();
  await button('Old Harbour, $62.95, 84%').tap();
  await page.getByRole('heading', { level: 1, name: 'Old Harbour' }).waitFor();
  await back();
  await button('Breakdown, List').tap();
  await button('Binder of favourites, $50.5, 67%').waitFor();

  await page.getByRole('tab', { name: 'Selling' }).tap();
  await button('See all: Duplicates').tap();
  // Of three equal copies one is kept, so two are extras, worth 2 × 4.15 = 8.30.
  await button('Pikachu, 1 · Old Harbour, $8.30, 2 extras').tap();
  await page.getByRole('heading', { name: 'Pikachu' }).first().waitFor();
  // Two steps back: from the card to the list of duplicates, and from there to the analysis.
  await back();
  await back();

  // The chosen list is deleted, here or on another phone. The figures are those of all lists then.
  await button('Lists, All lists').tap();
  await page.getByRole('menuitemradio', { name: 'Binder of favourites' }).tap();
  await total('$50.5').waitFor();
  // Takes the chosen list's id from the current screen's parameters, as the app may by now know
  // the list by another id than the -72 or -71 it was made with. Without the binder 75.07 − 50.50
  // = 24.57 is left.
  await page.evaluate(() => {
    const { params } = app.navigationRef.getCurrentRoute()!;
    const { listId } = params as { listId: string };
    app.store.dispatch({ type: 'REMOVE_LIST_SAGA', listId });
  });
  await total('$24.57').waitFor();
});

/** Three lists over two regions. */
const fillLists = (page: Page) =>
  page.evaluate(() => {
    // Each call adds one row of copies with a client id of its own.
    const fill = (listId: string, itemId: string, quantity: number) => {
      const copies = { clientId: crypto.randomUUID(), itemId, variant: 'n', condition: null, quantity };
      app.store.dispatch({ type: 'EDIT_ROWS_SAGA', listId, rows: [copies], silent: true });
    };
    // The three Pikachu go to the list that is already selected, so this must run after the start
    // has selected one.
    fill(app.store.getState().listReducer.selectedListId!, '1', 3);
    const others = [
      ['-71', 'Binder of favourites', '2'],
      ['-72', 'For trades', '3'],
    ] as const;
    // The new lists get negative ids from here. Each is added before its card, so that the row has
    // a list to go to.
    for (const [id, name, itemId] of others) {
      app.store.dispatch({ type: 'ADD_LIST_SAGA', data: { id, name, silent: true } });
      fill(id, itemId, 1);
    }
  });
