// A new user whose catalogue contains a single card.
import type { Page } from 'playwright-core';
import { signUp } from './account';
import { prepareCards } from './phoneWithCards';

const CARD = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1), ('rh', 'Reverse Holofoil', 2);
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants) VALUES
    (1, 3, 1, 'Pikachu', '1/20', 1, '["n", "rh"]');`;

export async function prepareOwner(page: Page, address: string): Promise<void> {
  await prepareCards(page, address, CARD);
  await page.reload();
  await signUp(page);
}

/** Starts the app and opens the card's screen. */
export async function openOwnCard(page: Page, address: string): Promise<void> {
  await page.goto(`${address}/e2e/app/?real-card`);
  await page.waitForSelector('#splash', { state: 'detached' });
  await page.waitForFunction(() => app.navigate('Card', { itemId: '1' }));
  // Waits for the account's first list.
  await page.getByRole('button', { name: 'Change list. Current: My Collection' }).waitFor();
}
