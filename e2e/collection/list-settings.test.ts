// One list, from its first name to its end.
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { addCopies, startCollecting } from '../support/collector';
import { phonesForThisFile } from '../support/phones';

/**
 * Both names are awkward in a CSV file: the first looks like a formula, the second has accents, a
 * comma, quotes and, through `char(10)`, a line break.
 */
const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO items (id, category_id, name, product_type, variants) VALUES
    (1, 3, '=1+2', 1, '["n"]'), (2, 3, 'Flabébé, "the' || char(10) || 'small"', 1, '["n"]');`;

const phones = phonesForThisFile();

test('a list is renamed, shared, exported, emptied and deleted', async () => {
  // The test reads the clipboard itself to check the copied link, which the browser allows only
  // with this permission.
  const page: Page = await phones.open({ permissions: ['clipboard-read', 'clipboard-write'] });
  const { username } = await startCollecting(page, inject('address'), CARDS);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const edit = () => button('Edit List Settings').tap();
  // One copy and two copies make the 3 cards on the list's button.
  await addCopies(page, [{ itemId: '1' }, { itemId: '2', quantity: 2 }]);
  await page.getByRole('tab', { name: 'Collection' }).tap();
  await button(/^My Collection, 3 cards/).tap();

  await edit();
  await page.getByRole('textbox', { name: 'Name Your List' }).fill('Trades');
  // Turns privacy on, so that sharing the list later has to ask before making it public.
  await page.getByRole('switch', { name: /^Private/ }).tap();
  await button('Save').tap();
  await page.getByRole('heading', { level: 1, name: /Trades/ }).waitFor();

  // The list becomes public only once its link has been copied.
  await button('Share List').tap();
  await page.getByRole('menuitem', { name: 'Copy Link' }).tap();
  await button('Make Public & Copy Link').tap();
  await page.getByText('Link copied.').last().waitFor();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
    new RegExp(`^${inject('address')}/u/${username}/l/\\d+$`),
  );
  await edit();
  expect(await page.getByRole('switch', { name: /^Private/ }).getAttribute('aria-checked')).toBe('false');

  // A share sheet that is closed has exported nothing, and leaves the dialog as it was.
  await button('Export to CSV').tap();
  await page.getByRole('dialog', { name: 'Share CSV File' }).getByRole('button', { name: 'Close' }).tap();
  await button('Export to CSV').tap();
  // Waiting for the download starts before the tap, since the event could otherwise pass
  // unnoticed.
  const [download] = await Promise.all([page.waitForEvent('download'), button('Save file').tap()]);
  expect(download.suggestedFilename()).toMatch(/^Trades_\d{8}_\d{6}\.csv$/);
  const text = await readFile(await download.path(), 'utf8');
  // The apostrophe put before `=1+2` makes spreadsheets show it as text instead of working out 3.
  expect(text).toContain('\n"1","\'=1+2",');
  // Inside a quoted field each quote is doubled, so `"the` becomes `""the`, and the line break
  // stays as it is without ending the row.
  expect(text).toContain('\n"2","Flabébé, ""the\nsmall""",');
  await page.getByText('Exported!').first().waitFor();
  // Unlike the closed share sheet, a finished export also closes the settings, which have to be
  // gone before they are opened again.
  await page.getByRole('textbox', { name: 'Name Your List' }).waitFor({ state: 'detached' });

  await edit();
  await button('Delete Cards').tap();
  await button('Yes, delete all!').tap();
  await button('Yes, delete!').tap();
  await button(/Total Cards: 0/).waitFor();
  await edit();
  await button('Delete List').waitFor();
  // `count` doesn't wait. "Delete List" is awaited first, so that a zero means an empty list
  // offers no "Delete Cards", and not that the dialog is still being drawn.
  expect(await button('Delete Cards').count()).toBe(0);
  await button('Delete List').tap();
  // Pressing Enter twice doesn't delete the list: the second question itself has the focus, and not its "Yes".
  await button('Yes, delete!').press('Enter');
  await page.keyboard.press('Enter');
  const lastChance = page.getByRole('alertdialog', { name: /^Are you SURE/ });
  // The focus must be on the dialog element itself, where Enter presses nothing.
  expect(await lastChance.evaluate((dialog) => dialog === document.activeElement)).toBe(true);
  await button('Yes, delete!').tap();
  await page.getByText('Tap + to make another list.').waitFor();
  // Polled because the button may stay for a moment after the list is deleted.
  await expect.poll(() => button(/^Trades, /).count()).toBe(0);
});
