// A phone whose browser takes the storage away from the running app.
import type { Page } from 'playwright-core';
import { beforeEach, inject, test } from 'vitest';
import { loseDatabases, loseFiles, makeStorageLosable } from '../support/lostStorage';
import { openOwnCard, prepareOwner } from '../support/ownCard';
import { phonesForThisFile } from '../support/phones';

const phones = phonesForThisFile();
let page: Page;
beforeEach(async () => {
  page = await phones.open();
  await prepareOwner(page, inject('address'));
  await makeStorageLosable(page);
  await openOwnCard(page, inject('address'));
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const total = (count: number) => page.getByRole('img', { name: `Total: ${count}` }).waitFor();

test('the app comes back by itself, with the card on screen and all that was entered', async () => {
  await button('Add with details').tap();
  await page.getByRole('radio', { name: 'Graded', exact: true }).tap();
  await button('PSA').tap();
  await page.getByRole('textbox', { name: 'Certificate number' }).fill('0012345');
  await loseDatabases(page);
  await loseFiles(page);
  const comesBack = page.waitForEvent('load');
  await button('Save').tap();
  await comesBack;
  await total(1);

  // The loss is noticed when the user comes back to the app. So soon after the last one, they are asked.
  await loseFiles(page);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.getByText('Something went wrong while Varnelle was starting.').waitFor();
  await button('Try again').tap();
  await total(1);
  await page.getByRole('radio', { name: 'In 1 List' }).tap();
  await button(/Certificate number 0012345/).waitFor();
}, 240_000);
