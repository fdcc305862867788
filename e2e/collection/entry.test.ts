// Copies of a card on their way into lists, by a signed-in user.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { PHONE } from '../support/browser';
import { phonesForThisFile } from '../support/phones';
import { openOwnCard, prepareOwner } from '../support/ownCard';

const phones = phonesForThisFile();
let page: Page;

// Each test gets a phone of its own, with a signed-in owner and card 1 open. The helpers below
// read the shared `page` when they are called, so they follow this assignment.
beforeEach(async () => {
  page = await phones.open();
  await prepareOwner(page, inject('address'));
  await openCard();
});

const openCard = () => openOwnCard(page, inject('address'));
const button = (name: string | RegExp) => page.getByRole('button', { name });
/**
 * Counts the lists whose temporary id the backend has answered with a number of its own.
 */
const numberedLists = () =>
  page.evaluate(() => Object.keys(app.store.getState().tempReducer.idAliases).length);
const total = (text: string) => page.getByRole('img', { name: text }).waitFor();

test('quick taps count on from each other, and are there after a new start', async () => {
  const add = button('Add Normal');
  // Both clicks happen in one go inside the page, leaving no time to redraw between them. The
  // second must count on from 1 and not from the 0 still on screen, which gives 2.
  await add.evaluate((plus: HTMLElement) => {
    plus.click();
    plus.click();
  });
  expect(await button(/^Edit Normal count/).textContent()).toBe('2');
  await page.getByRole('radio', { name: 'In 1 List' }).tap();
  // Two taps make one entry with ×2, not two entries; the array has to hold exactly one text.
  await expect.poll(() => button(/quantity/).allTextContents()).toEqual([expect.stringContaining('×2')]);

  await openCard();
  await total('Total: 2');
});

test('more copies than can be entered go down one by one, wherever they are counted', async () => {
  // The copies go straight to the store, because 1,200 is more than the buttons and fields let
  // anybody enter. "Add" is therefore disabled, but "Remove" still has to work.
  await page.evaluate(() => {
    const listId = app.store.getState().listReducer.selectedListId;
    const copies = {
      clientId: crypto.randomUUID(),
      itemId: '1',
      variant: 'n',
      condition: 'NM',
      quantity: 1200,
    } as const;
    app.store.dispatch({ type: 'EDIT_ROWS_SAGA', listId, rows: [copies], silent: true });
  });
  await total('Total: 1,200');
  expect(await button('Add Normal').isDisabled()).toBe(true);
  await button('Remove Normal').tap();
  await total('Total: 1,199');

  await page.evaluate(async () => app.openQuickAddSheet({ itemId: '1' }));
  const sheet = page.getByTestId('quick-add-sheet');
  // Entering the field without typing doesn't change the number.
  await sheet.getByRole('spinbutton').first().tap();
  // 1,199 less one is 1,198. Had the field pulled the number down to its own limit when it was
  // entered, the total would be lower.
  await sheet.getByRole('button', { name: 'Remove Normal' }).tap();
  await button('Save').tap();
  await total('Total: 1,198');
});

test('what was entered outlives the moment in which the backend numbers its new list', async () => {
  // Waits until the backend has numbered the account's first list, so that only the new one has no number.
  await expect.poll(numberedLists).toBe(1);
  // A promise runs its function at once, so `number` is already the real `resolve` when the route
  // is set up. Calling it later lets the held request go.
  let number = () => {};
  const numbered = new Promise<void>((resolve) => (number = resolve));
  // Only the POST that creates a list is held back; other requests for lists pass, so the rest of
  // the app goes on as usual.
  await page.route('**/rest/v1/collections*', async (route) => {
    if (route.request().method() === 'POST') await numbered;
    await route.continue();
  });

  const name = 'Graded cards that I inherited from my uncle in the summer of 2019';
  await button('Add with details').tap();
  const sheet = page.getByTestId('collection-entry-sheet');
  await sheet.getByRole('button', { name: /^Change list/ }).tap();
  await button('Create New List').tap();
  await page.getByRole('textbox', { name: 'Name Your List' }).fill(` ${name} `);
  await button('Confirm').tap();
  await sheet.getByRole('button', { name: `Change list. Current: ${name}` }).waitFor();
  // However long the name, the sheet stays as wide as the phone.
  const save = (await button('Save').boundingBox())!;
  // The button's left edge plus its width is its right edge, which must lie inside the screen.
  expect(save.x + save.width).toBeLessThan(PHONE.viewport!.width);
  await page.getByRole('radio', { name: 'Graded', exact: true }).tap();
  await button('PSA').tap();
  // The leading zeros show that the number is kept as text; as a numeral it would come back as
  // 12345.
  await page.getByRole('textbox', { name: 'Certificate number' }).fill('0012345');

  // The list gets its number while the sheet is open and the copy unsaved. The sheet must keep
  // showing the same list, and Save must reach it although its id has changed.
  number();
  await expect.poll(numberedLists).toBe(2);
  await sheet.getByRole('button', { name: `Change list. Current: ${name}` }).waitFor();
  await button('Save').tap();
  await total('Total: 1');

  await openCard();
  await page.getByRole('radio', { name: 'In 1 List' }).tap();
  await button(`Open ${name}`).waitFor();
  await button(/PSA 9 MINT, Certificate number 0012345/).waitFor();
});

test('changes of several printings go to one list together, and aren’t lost by a slip', async () => {
  await button('Add Normal').tap();
  await page.evaluate(async () => app.openQuickAddSheet({ itemId: '1' }));
  const sheet = page.getByTestId('quick-add-sheet');
  await sheet.getByRole('button', { name: 'Remove Normal' }).tap();
  await sheet.getByRole('button', { name: 'Add Reverse Holofoil' }).tap();
  // Escape with unsaved changes asks first, and "Keep editing" has to bring back both of them.
  // Normal went from 1 to 0 and Reverse Holofoil from 0 to 1, and one Save stores the two.
  await page.keyboard.press('Escape');
  await button('Keep editing').tap();
  await button('Save').tap();
  await page.getByText('Saved!').first().waitFor();
  const counts = [button(/^Edit Normal count/), button(/^Edit Reverse Holofoil count/)];
  expect(await Promise.all(counts.map((count) => count.textContent()))).toEqual(['0', '1']);
});
