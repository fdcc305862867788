// What the app tells in passing.
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { launch, PHONE } from './browser';

/**
 * One page serves all tests of this file, so what one leaves behind meets the next: 'Still here'
 * from the second test may still be showing in the third, which waits for it to go.
 */
let browser: Browser;
let page: Page;
beforeAll(async () => {
  browser = await launch();
  page = await browser.newPage({ ...PHONE, serviceWorkers: 'block' });
  await page.goto(`${inject('address')}/e2e/app/`);
  await page.getByText('Card 1 of Sets').waitFor();
});
afterAll(() => browser.close());

/** Screen readers hear the same words from elsewhere. */
const notice = (text: string) => page.locator('[popover]').getByText(text);

const middleOf = async (text: string) => {
  const box = (await notice(text).boundingBox())!;
  return [box.x + box.width / 2, box.y + box.height / 2] as const;
};

test('notices come one at a time, and taps go through them', async () => {
  // The background notice is set first but shown last: it gives way to First and Second, then
  // stays until it is set to null.
  await page.evaluate(() => {
    app.setBackgroundNotice({ messageKey: 'toasts:catalog.updating' });
    app.notify('First', 'success');
    app.notify('Second', 'error');
  });
  await notice('First').waitFor();
  expect(await notice('Second').count()).toBe(0);
  await page.waitForTimeout(500);
  // A tap by coordinates hits whatever takes it at that point. 'Opened' then shows that the page
  // below got it, not the notice.
  await page.touchscreen.tap(...(await middleOf('First')));
  await page.getByText('Opened').waitFor();
  await notice('Second').waitFor();
  expect(await notice('First').count()).toBe(0);

  await notice('Updating catalog').waitFor();
  expect(await notice('Second').count()).toBe(0);
  await page.evaluate(() => app.setBackgroundNotice(null));
  await notice('Updating catalog').waitFor({ state: 'detached' });
});

test('what can be undone can be undone over an open dialog, too', async () => {
  await page.evaluate(() => {
    app.store.dispatch({ type: 'SET_GLOBAL_DIALOG', data: { titleText: 'A dialog', bodyText: 'Open' } });
  });
  await page.getByText('A dialog').waitFor();
  await page.evaluate(() => {
    app.notifyWatchlist({ kind: 'removed', watchlistId: '1', itemId: '5' });
  });
  // A modal dialog makes the page around it inert, so this click works only if the notice is
  // exempt from that.
  await page.getByRole('button', { name: 'Undo' }).click();
  await notice('Undo').waitFor({ state: 'detached' });
  expect(await page.getByText('A dialog').isVisible()).toBe(true);

  // A notice outlives the dialog that it came over, and readers hear only what is said inside that.
  await page.evaluate(() => app.notify('Still here', 'error'));
  await notice('Still here').waitFor();
  await page.locator('dialog:modal [aria-live]').getByText('Still here').waitFor({ state: 'attached' });
  await page.evaluate(() => app.store.dispatch({ type: 'SET_GLOBAL_DIALOG', data: null }));
  await page.getByText('A dialog').waitFor({ state: 'detached' });
  expect(await notice('Still here').isVisible()).toBe(true);
});

test('a notice answers and is heard in the dialog that opened last, wherever that stands in the page', async () => {
  await page.evaluate(() =>
    app.store.dispatch({ type: 'SET_GLOBAL_DIALOG', data: { titleText: 'Earlier' } }),
  );
  await page.getByText('Earlier').waitFor();
  // As a screen's sheet does.
  await page.evaluate(async () => {
    const later = Object.assign(document.createElement('dialog'), { id: 'later' });
    // Put first in the page but opened last, so the order in the document and the order of opening
    // disagree. Choosing the last dialog found in the page would pick 'Earlier'.
    document.body.prepend(later);
    later.showModal();
    // `toggle` is sent in a later task than `showModal`, so a listener added after the call still
    // hears it. Waiting for it makes sure that the opening has been announced before the next
    // notice comes.
    await new Promise((resolve) => later.addEventListener('toggle', resolve));
  });
  await notice('Still here').waitFor({ state: 'detached' });
  await page.locator('[popover]').waitFor({ state: 'detached' });
  await page.evaluate(() => app.notifyWatchlist({ kind: 'added', watchlistId: '1', itemId: '5' }));
  // The click must land although two dialogs are open. The picker in the store then holds the
  // item, which shows that the button acted.
  await page.getByRole('button', { name: 'Change' }).click();
  expect(await page.evaluate(() => app.store.getState().tempReducer.watchlistPicker)).toEqual({
    itemId: '5',
  });
  await page.locator('#later [aria-live]').getByText('Added to').waitFor({ state: 'attached' });
});
