// From a fresh phone to the tabs, while the card catalogues arrive.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { expectAccessible } from '../support/accessibility';
import { arriveAtPage } from '../support/firstRun';
import { expectFits } from '../support/fit';
import { writeByWorkersOnly } from '../support/olderSafari';
import { phonesForThisFile } from '../support/phones';
import { holdDownloads, INSTALLED, SNAPSHOTS } from '../support/downloads';

/**
 * Goes through the first run twice, each time on a freshly opened page: once with the downloads
 * held back and then let go, once with the downloads refused and then retried. The small helpers
 * look at the shared page whenever they are called, so they fit the page of the current test.
 * After each step that turns a page, arrived is awaited before anything is read or pressed.
 */
const phones = phonesForThisFile();
let page: Page;
beforeEach(async () => {
  page = await phones.open();
});

/**
 * Passes over a page whose surroundings are inert, so that only one heading is left to read while
 * two pages are in the document.
 */
const heading = () => page.locator(':not([inert]) > main h1').textContent();
const button = (name: string) => page.getByRole('button', { name });
const arrived = () => arriveAtPage(page);
const bars = () => page.getByRole('progressbar');
const setsTab = () => page.getByRole('tab', { name: 'Sets' });

test('a new user is welcomed while the cards already arrive, and then finds the tabs', async () => {
  const letCome = await holdDownloads(page);
  // Listens before the page is opened, or an early request could be missed.
  const requested = page.waitForRequest(SNAPSHOTS);
  await page.goto(inject('address'));
  await requested;
  expect(await heading()).toBe('Welcome to Varnelle');
  await expectAccessible(page);
  await expectFits(page);

  // A double tap doesn't skip a page.
  await button("Let's go").dblclick();
  await arrived();
  expect(await heading()).toBe("And there's more to come");
  await page.evaluate(() => void device.send('back', undefined));
  await expect.poll(heading).toBe('Welcome to Varnelle');
  await arrived();
  await button("Let's go").click();
  await arrived();

  await button('Continue').click();
  await arrived();
  expect(await heading()).toBe('Stay in the loop');
  await button('Not now').click();
  await arrived();
  expect(await bars().count()).toBe(3);
  // The downloads are still held, so there is no way on until letCome releases them.
  expect(await button('Continue').isDisabled()).toBe(true);
  letCome();
  await button('Continue').click(INSTALLED);
  await setsTab().waitFor();

  // The reload must be free to download, or the empty list below would prove less. Listening also
  // starts before it, to catch requests from the very beginning.
  await page.unroute(SNAPSHOTS);
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await page.reload();
  await setsTab().waitFor();
  expect(asked.filter((url) => url.includes('/data-files/catalog-'))).toEqual([]);

  const hint = button('Tap the flag');
  await hint.waitFor();
  await page.keyboard.press('Escape');
  await hint.waitFor({ state: 'detached' });
}, 240_000);

test('where only workers can write files, cards that could not arrive at first come with another try', async () => {
  await writeByWorkersOnly(page);
  // Refuses every download at once, which brings up the three Retry buttons.
  await page.route(SNAPSHOTS, (route) => route.abort('connectionrefused'));
  // Some browsers never answer when they are asked for permission.
  await page.addInitScript(() => (Notification.requestPermission = () => new Promise(() => {})));
  await page.goto(inject('address'));
  await button("Let's go").click();
  await arrived();
  await button('Continue').click();
  await arrived();
  // The question stays open for good here, so the app mustn't wait for its answer before "Not now"
  // works.
  await button('Turn on notifications').click();
  await button('Not now').click();
  await arrived();
  await expect.poll(() => button('Retry').count()).toBe(3);
  expect(await page.getByText('Check your connection').count()).toBe(3);
  expect(await page.getByText('Please keep Varnelle open').isVisible()).toBe(false);

  await page.unroute(SNAPSHOTS);
  // Expects 2, 1 and then 0 buttons. Waiting for each count keeps first() from hitting a button
  // that is about to go.
  for (let left = 3; left > 0; left--) {
    await button('Retry').first().click();
    await expect.poll(() => button('Retry').count()).toBe(left - 1);
  }
  await button('Continue').click(INSTALLED);
  await setsTab().waitFor();
}, 240_000);
