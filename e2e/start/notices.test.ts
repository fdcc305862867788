// Short notices. The page's clock moves only when a test says so, since notices may leave too early for a busy machine.
import type { Page } from 'playwright-core';
import { beforeEach, expect, inject, test } from 'vitest';
import { pressAt } from '../support/byKeyboard';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';

const DAY = 86_400_000;
/** Long enough for a notice to leave, and for screen readers to be told of it. */
const A_MOMENT = 300;

const phones = phonesForThisFile();
let page: Page;
beforeEach(async () => {
  page = await phones.open();
  // Keeps the catalogue from being installed, which would bring notices of its own.
  await page.context().route('**/data-files/**', () => {});
  await page.clock.install();
  await page.goto(`${inject('address')}/e2e/app/`);
  await page.getByText('Card 1 of Sets').waitFor();
  await page.clock.pauseAt(Date.now() + DAY);
});

/** The visible notice. Another element holds the same words for screen readers. */
const notice = (text: string) => page.locator('[popover]').getByText(text);

async function expectHeardIn(dialog: string, text: string) {
  await page.clock.runFor(A_MOMENT);
  await page.locator(`${dialog} [aria-live]`).getByText(text).waitFor({ state: 'attached' });
}

async function openDialog() {
  await page.evaluate(() =>
    app.store.dispatch({ type: 'SET_GLOBAL_DIALOG', data: { titleText: 'A dialog' } }),
  );
  await page.getByText('A dialog').waitFor();
}

test('notices come one at a time above the tab bar, and taps go through them', async () => {
  await page.evaluate(() => {
    app.setBackgroundNotice({ messageKey: 'toasts:catalog.updating' });
    app.notify('First', 'success');
    app.notify('Second', 'error');
  });
  await notice('First').waitFor();
  await waitForRest(page);
  const { x, y, width, height } = (await notice('First').boundingBox())!;
  expect(y + height).toBeLessThan((await page.getByRole('tablist').boundingBox())!.y);
  expect(await notice('Second').count()).toBe(0);
  await page.touchscreen.tap(x + width / 2, y + height / 2);
  await page.getByText('Opened').waitFor();

  await page.clock.runFor(2500 + A_MOMENT);
  await notice('Second').waitFor();
  expect(await notice('First').count()).toBe(0);

  await page.clock.runFor(4000);
  await notice('Updating catalog').waitFor();
  expect(await notice('Second').count()).toBe(0);
  await page.evaluate(() => app.setBackgroundNotice(null));
  await page.clock.runFor(A_MOMENT);
  await notice('Updating catalog').waitFor({ state: 'detached' });
});

test('what can be undone can be undone over an open dialog, too', async () => {
  await openDialog();
  await page.evaluate(() => app.notifyWatchlist({ kind: 'removed', watchlistId: '1', itemId: '5' }));
  // Tab leads to the notice from anywhere, and the notice stays as long as it has the focus.
  await page.getByRole('button', { name: 'Undo' }).waitFor();
  await page.keyboard.press('Tab');
  await page.clock.runFor(60_000);
  await pressAt(page, /^Undo/);
  await page.clock.runFor(A_MOMENT);
  await notice('Undo').waitFor({ state: 'detached' });
  expect(await page.getByText('A dialog').isVisible()).toBe(true);
});

test('a notice is heard inside the dialog that it comes over, and outlives it', async () => {
  await openDialog();
  await page.evaluate(() => app.notify('Still here', 'error'));
  await expectHeardIn('dialog:modal', 'Still here');
  await page.evaluate(() => app.store.dispatch({ type: 'SET_GLOBAL_DIALOG', data: null }));
  await page.locator('dialog:modal').waitFor({ state: 'detached' });
  await page.clock.runFor(A_MOMENT);
  await page.getByText('A dialog').waitFor({ state: 'detached' });
  expect(await notice('Still here').isVisible()).toBe(true);
});

test('a notice answers and is heard in the dialog that opened last, wherever that stands in the page', async () => {
  await openDialog();
  // Opens a dialog as a screen's sheet does.
  await page.evaluate(async () => {
    const later = Object.assign(document.createElement('dialog'), { id: 'later' });
    document.body.prepend(later);
    later.showModal();
    await new Promise((resolve) => later.addEventListener('toggle', resolve));
    app.notifyWatchlist({ kind: 'added', watchlistId: '1', itemId: '5' });
  });
  // The new dialog stands before the other one in the page, and has the notice all the same.
  await expectHeardIn('#later', 'Added to');
  await page.getByRole('button', { name: 'Change' }).click();
  expect(await page.evaluate(() => app.store.getState().tempReducer.watchlistPicker)).toEqual({
    itemId: '5',
  });
});
