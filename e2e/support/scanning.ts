// Opens the app's own scanner with the browser's fake camera.
import type { Page } from 'playwright-core';
import { prepareCards } from './phoneWithCards';

type KeyValue = typeof import('@platform/keyValue');

/** A longer timeout, since the vision library is loaded and compiled before the first frame is processed. */
export const UNTIL_SEEN = { timeout: 180_000 };

/** Opens the scanner. The catalogue contains only the given cards, which are named "Snom 1" and so on. */
export async function openScanner(page: Page, address: string, cards: readonly number[]): Promise<void> {
  const items = cards.map((id, at) => `(${id}, 3, 1, 'Snom ${at + 1}', '${at + 1}', 1, '["n"]')`);
  await prepareCards(
    page,
    address,
    `INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
     INSERT INTO items (id, category_id, set_id, name, number, product_type, variants) VALUES ${items.join()};`,
  );
  // Prevents the prompt for a review, which would cover the camera after ten scanned cards.
  await page.evaluate(async () => {
    const values = (await platform<KeyValue>('keyValue')).keyValueStore();
    values.set('persist:root', JSON.stringify({ reviewReducer: { hasOptedOut: true } }));
  });
  await page.context().route('**/data-files/hash-*', (route) => route.continue());
  await page.goto(address);
  await page.getByRole('tab', { name: 'Scan' }).tap(UNTIL_SEEN);
  await page.getByRole('button', { name: 'Start Scanning' }).tap(UNTIL_SEEN);
}

/** Opens the scanner and waits until it has recognised the first card. */
export async function startScanning(page: Page, address: string, cards: readonly number[]): Promise<void> {
  await openScanner(page, address, cards);
  await page.getByTestId('last-scanned').getByText('Snom').waitFor(UNTIL_SEEN);
}
