// A new user with an account, its first list, and the cards that a journey needs.
import type { Frame, Page } from 'playwright-core';
import { PASSWORD, signUp } from './account';
import { prepareCards } from './phoneWithCards';

export interface Collector {
  email: string;
  username: string;
}

/** Signs up without opening the app. The account's first list is created when that starts. */
export async function becomeCollector(page: Page, address: string, cards: string): Promise<Collector> {
  await prepareCards(page, address, cards);
  const email = await signUp(page);
  const username = `ann${Math.floor(Math.random() * 1e9)}`;
  await page.evaluate(
    async (username) => void (await (await backend()).invokeFunction('set-username', { username })),
    username,
  );
  return { email, username };
}

/** Signs up and opens the app's first screen. `path` leads to another build of the app. */
export async function startCollecting(
  page: Page,
  address: string,
  cards: string,
  path = '',
): Promise<Collector> {
  const collector = await becomeCollector(page, address, cards);
  await page.goto(`${address}${path}/e2e/app/?real-card`);
  await page.waitForSelector('#splash', { state: 'detached' });
  await page.waitForFunction(() => app.store.getState().listReducer.selectedListId);
  return collector;
}

/** Fills in the sign-in form on a new phone, without submitting it. */
export async function signInOnNewPhone(
  page: Page,
  address: string,
  cards: string,
  { email }: Collector,
): Promise<void> {
  await prepareCards(page, address, cards);
  await page.goto(`${address}/e2e/app/`);
  await page.getByRole('tab', { name: 'Collection' }).tap();
  const press = (name: string) => page.getByRole('button', { name }).tap();
  await press('Already have an account');
  await press('Sign in with Email');
  await page.getByLabel('Email', { exact: true }).fill(email);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
}

interface Copies {
  itemId: string;
  [field: string]: unknown;
}

/** Adds copies to the selected list. */
export const addCopies = (page: Page | Frame, copies: readonly Copies[]): Promise<void> =>
  page.evaluate((copies) => {
    const rows = copies.map((copy) => ({
      clientId: crypto.randomUUID(),
      variant: 'n',
      condition: null,
      quantity: 1,
      ...copy,
    }));
    const listId = app.store.getState().listReducer.selectedListId;
    app.store.dispatch({ type: 'EDIT_ROWS_SAGA', listId, rows, silent: true });
  }, copies);

/** Adds one copy of each item. The backend has them once this resolves. */
export async function collect(page: Page, itemIds: readonly string[]): Promise<void> {
  const saved = page.waitForResponse((answer) => answer.url().includes('/rpc/upsert_collection_items'));
  await addCopies(
    page,
    itemIds.map((itemId) => ({ itemId })),
  );
  const answer = await saved;
  if (!answer.ok()) throw new Error(`The copies were refused: ${await answer.text()}`);
}
