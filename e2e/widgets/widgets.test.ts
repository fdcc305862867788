// Widgets on the drawn phone's home screen.
import { expect, inject, test } from 'vitest';
import { signUp } from '../support/account';
import { phonesForThisFile } from '../support/phones';

const phones = phonesForThisFile();

test('a widget lists cards while the app is closed, shows more where there is room, and opens the one tapped', async () => {
  const page = await phones.open({
    viewport: { width: 1100, height: 940 },
    isMobile: false,
    hasTouch: false,
  });
  page.setDefaultTimeout(60_000);
  await page.goto(`${inject('address')}/e2e/page/`);
  await signUp(page);
  await page.goto(`${inject('address')}/phone/?open=/e2e/app/`);
  // The app runs in a frame inside the drawn phone, so `app` finds only what the app shows, while
  // `press` and `widget` search the page around it.
  const app = page.frameLocator('iframe');
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await app.getByRole('tab', { name: 'Collection' }).waitFor();

  await press('Home');
  await press('Widgets');
  await press('Top Movers');
  await app.getByRole('button', { name: 'Save' }).click();
  const widget = page.getByRole('region', { name: 'Top Movers widget' });
  const title = widget.getByRole('button', { name: /^Market Movers/ });
  const cards = widget.getByRole('button', { name: /[+-][\d.]+%/ });
  await title.waitFor();
  // `count()` answers at once without waiting, so it is polled until the cards are there.
  await expect.poll(() => cards.count()).toBe(2);

  await press('Close the app');
  const corner = widget.getByRole('button', { name: /^Size/ });
  // Key presses go to whatever has the focus, so the corner needs it before the arrow keys can
  // resize the widget.
  await corner.focus();
  for (let step = 0; step < 14; step++) await page.keyboard.press('ArrowDown');
  await expect.poll(() => cards.count()).toBe(5);

  // Counting starts at 0, so this is the fourth card, which the widget had no room for at its
  // first size.
  await cards.nth(3).click();
  await app.getByRole('heading', { name: /^Opened {"itemId":/ }).waitFor();
});
