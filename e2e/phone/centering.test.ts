// Measuring a card's borders, from the camera to the files that are handed on.
import { readFile } from 'node:fs/promises';
import { strFromU8, unzipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { giveCamera, holdLeftBorder, lookAt, openCentering, photoOf, type Seen } from '../support/cardCamera';
import { expectFocus, pressAt } from '../support/byKeyboard';
import { loseFiles } from '../support/lostStorage';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/** The button of the list with the first saved card. */
const SAVED = 'Saved results, 1 card';

const phones = phonesForThisFile();
let page: Page;

const button = (name: string) => page.getByRole('button', { name, exact: true });
const ratio = () => page.locator('[data-cell="lr"]').textContent();
const values = () => page.getByTestId('centering-values');

/** Opens the centering tool, whose detection may take long to load on a busy machine. */
async function openPhone() {
  page = await phones.open();
  page.setDefaultTimeout(100_000);
  await giveCamera(page.context());
  await prepareCards(page, inject('address'), 'SELECT 1');
  await openCentering(page, inject('address'));
}

/** Whether the button can be tapped without scrolling. */
const isWithinReach = (name: string) =>
  button(name).evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });

/** Widens the border, and checks that the ratio follows while the finger is still down. */
async function widenLeftBorder() {
  const border = await holdLeftBorder(page);
  for (let by = 4; by <= 24; by += 4) await border.pull(by);
  await expect.poll(ratio).not.toBe('60/40');
  await border.leave();
}

test('a card is measured on both sides, corrected and kept', async () => {
  await openPhone();
  await lookAt(page, 'front');
  await values().waitFor();
  expect(await ratio()).toBe('60/40');

  await widenLeftBorder();
  expect(Number.parseInt((await ratio())!, 10)).toBeGreaterThan(61);
  await button('Undo').tap();
  expect(await ratio()).toBe('60/40');

  await lookAt(page, 'back');
  await button('Scan Back').tap();
  await page.getByText('Back · International back').waitFor();

  const usual = page.viewportSize()!;
  await page.setViewportSize({ width: 568, height: 320 });
  for (const name of ['Undo', 'Hide the lines', 'Rescan', 'Save'])
    await expect.poll(() => isWithinReach(name), { message: name }).toBe(true);
  await page.setViewportSize(usual);
  await button('Save').tap();
  await button(SAVED).press('Enter');
  await expectFocus(page, /^Saved results$/);
  await pressAt(page, /^Close$/);
  await expectFocus(page, /^Saved results, 1 card$/);
}, 240_000);

test('a new card is not lost to a saved one that is opened meanwhile', async () => {
  await openPhone();
  await lookAt(page, 'front');
  await values().waitFor();
  // Without a card in view meanwhile: the camera would measure it again, or take the front for its own back.
  await lookAt(page, 'table');
  await button('Save').tap();
  await button(SAVED).waitFor();
  await lookAt(page, 'front');
  await values().waitFor();
  await lookAt(page, 'table');
  await button('Scan Back').tap();
  await button(SAVED).tap();
  const list = page.getByTestId('centering-list');
  const saved = list.getByRole('button', { name: /^Card 1/ });
  const question = page.getByRole('alertdialog', { name: 'Save this card?' });
  await saved.tap();
  await question.getByRole('button', { name: 'Cancel' }).tap();
  await question.waitFor({ state: 'hidden' });
  await saved.tap();
  await question.getByRole('button', { name: 'Save' }).tap();
  // "Done" would ask again if the card weren't saved.
  await button('Done').tap();
  await list.getByRole('button', { name: /^Card 2/ }).waitFor();
}, 240_000);

test('a photo is measured too, and what its files say is what was corrected', async () => {
  await openPhone();
  const choose = async (name: Seen) => {
    const chooser = page.waitForEvent('filechooser');
    await button('Measure a photo').tap();
    await (await chooser).setFiles({ name, mimeType: 'image/png', buffer: photoOf(name) });
    await button('Use photo').tap();
  };
  await choose('table');
  await page
    .getByText(/^No card found/)
    .first()
    .waitFor();
  await choose('front');
  await values().waitFor();
  expect(await ratio()).toBe('60/40');
  await button('Save').tap();
  await button(SAVED).waitFor();

  // Loads the page again, as after the phone was off.
  await openCentering(page, inject('address'), false);
  await button(SAVED).tap();
  const list = page.getByTestId('centering-list');
  await list.getByRole('button', { name: /^Card 1/ }).tap();
  await values().waitFor();
  await widenLeftBorder();
  const corrected = await ratio();

  // Back closes the dialog, and not the card behind it, also after a look at another app.
  await button('Choose the card').tap();
  const picker = page.getByRole('dialog', { name: 'Choose the card' });
  await picker.waitFor();
  for (const appState of ['background', 'active'] as const)
    await page.evaluate((appState) => device.change({ appState }), appState);
  await page.evaluate(() => device.send('back', undefined));
  await picker.waitFor({ state: 'hidden' });
  await values().waitFor();

  await button('Done').tap();
  await list.getByText(`L/R ${corrected}`).waitFor();

  await list.getByRole('button', { name: 'Export' }).tap();
  const dialog = page.getByRole('dialog', { name: 'Export results' });
  await dialog.getByText(/^1 card · table \+ 2 pictures/).waitFor();
  await dialog.getByRole('button', { name: 'Export' }).tap();
  const saved = page.waitForEvent('download');
  await button('Save file').tap();
  const files = unzipSync(await readFile(await (await saved).path()));
  const names = Object.keys(files);
  const table = strFromU8(files[names.find((name) => name.endsWith('.csv'))!]!);
  const named = [...table.matchAll(/"([^"]+\.jpg)"/g)].map(([, name]) => name);
  expect(named).toHaveLength(2);
  expect(named.sort()).toEqual(names.filter((name) => name.endsWith('.jpg')).sort());
  expect(table).toContain(`"${corrected}"`);
}, 240_000);

test('a measured card survives when the browser takes the storage away before it is saved', async () => {
  await openPhone();
  await lookAt(page, 'front');
  await values().waitFor();
  await loseFiles(page);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  // The app has noticed by then, and would start again at once.
  await lookAt(page, 'back');
  await button('Scan Back').tap();
  await page.getByText('Back · International back').waitFor();
  const comesBack = page.waitForEvent('load');
  await button('Save').tap();
  await comesBack;
  await openCentering(page, inject('address'), false);
  await button(SAVED).waitFor();
}, 240_000);
