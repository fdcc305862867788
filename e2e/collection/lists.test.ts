// The user's lists: what is in them and what it is worth, while this phone and another one change them.
import type { Page } from 'playwright-core';
import { beforeAll, expect, inject, test } from 'vitest';
import { PASSWORD, signUp } from '../support/account';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

const address = inject('address');

/**
 * The two prices give every total in this file: three Piplups at 4 and one Booster Box at 90 make
 * 3 × 4 + 90 = 102. The box has another product_type, and the screens count it as sealed, apart
 * from the cards.
 */
const CARDS = `
  INSERT INTO items (id, category_id, name, product_type, variants) VALUES
    (1, 3, 'Piplup', 1, '["n"]'), (2, 3, 'Booster Box', 2, '["n"]');
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 4), (2, 'n', 90);`;

const phones = phonesForThisFile();
/**
 * The tests share this page and its account and build on each other in order: the second needs the
 * $102 that the first leaves behind, and the third looks for its list "Trades". The third also
 * signs in with this email on another phone.
 */
let page: Page;
let email: string;
beforeAll(async () => {
  page = await phones.open();
  await prepareCards(page, address, CARDS);
  email = await signUp(page);
  // The random number makes it unlikely that the name is already taken, since set-username works
  // on a backend that keeps its users between pages.
  await page.evaluate(async () => {
    const username = `ann${Math.floor(Math.random() * 1e9)}`;
    await (await backend()).invokeFunction('set-username', { username });
  });
  await page.goto(`${address}/e2e/app/`);
  await page.getByRole('tab', { name: 'Collection' }).tap();
  // No test starts before the account's own empty list is on the screen.
  await button(/^My Collection, 0 cards/).waitFor();
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const total = (name: string, value: string) =>
  // A list's own screen may still be on its way out.
  page.getByRole('img', { name: `${name}: ${value}`, exact: true }).first();
const heading = (name: RegExp) => page.getByRole('heading', { level: 1, name });
const back = () => page.evaluate(() => void device.send('back', undefined));

/**
 * Puts a row straight into the store instead of going through the card screens. The values are
 * handed over as an argument because the inner function runs in the browser, where it can't reach
 * the test's variables.
 */
const addCopies = (listId: string, itemId: string, quantity: number) =>
  page.evaluate(
    ([listId, itemId, quantity]) => {
      const copy = { clientId: crypto.randomUUID(), itemId, variant: 'n', condition: null, quantity };
      app.store.dispatch({ type: 'EDIT_ROWS_SAGA', listId, rows: [copy], silent: true });
    },
    [listId, itemId, quantity] as const,
  );

test('a new list can be used at once, and its screen stays when the backend has numbered it', async () => {
  // The promise calls its function at once, so "number" is already the real resolver when the
  // route below is set up. Until it is called, the new list has no number from the backend.
  let number = () => {};
  const numbered = new Promise<void>((resolve) => (number = resolve));
  await page.route('**/rest/v1/collections?*', async (route) => {
    // Only the insert waits. Reads of the same table go on, so the app isn't cut off from its
    // other lists meanwhile.
    if (route.request().method() === 'POST') await numbered;
    await route.continue();
  });
  await button('Create New List').tap();
  await page.getByRole('textbox', { name: 'Name Your List' }).fill('Trades');
  await button('Save').tap();
  await button(/^Trades, 0 cards/).tap();
  await heading(/Trades/).waitFor();
  // A handle stays bound to this one element, whereas a locator would look again and accept a
  // replacement. That is what lets isConnected tell below whether the screen was built anew.
  const screen = await page.getByTestId('cards-flat-list').elementHandle();

  // While the insert is held back, the route can only carry the id that the app gave the list
  // itself. The copies are added under that id, and it is later looked up among the aliases.
  const listId = await page.evaluate(() => {
    const { params } = app.navigationRef.getCurrentRoute()!;
    return (params as { listId: string }).listId;
  });
  await addCopies(listId, '1', 3);
  await addCopies(listId, '2', 1);
  await button(/Total Value: \$102 Total Cards: 3 Unique Cards: 1 Sealed: 1/).waitFor();
  number();
  // An alias under the first id shows that the backend's number has arrived. Without this wait the
  // next two checks could pass before anything had changed.
  await page.waitForFunction((id) => id in app.store.getState().tempReducer.idAliases, listId);
  await button(/Total Value: \$102/).waitFor();
  expect(await screen!.evaluate((element) => element.isConnected)).toBe(true);

  await back();
  await button(/^Trades, 3 cards · 1 sealed, \$102$/).waitFor();
  await total('Total Value', '$102').waitFor();
});

// Needs the $102 from the test before. The reload in the middle shows that the choice outlasts the
// page, and since the image is found by its accessible name, the amount is missing there too.
test('a hidden value stays hidden, and is not spoken either', async () => {
  await button('Hide value').tap();
  await total('Total Value', 'Value hidden').waitFor();
  await page.reload();
  await page.getByRole('tab', { name: 'Collection' }).tap();
  await total('Total Value', 'Value hidden').waitFor();
  await button('Show value').tap();
  await total('Total Value', '$102').waitFor();
});

test('a pull shows what another phone has done, and a list that it has deleted is said to be gone', async () => {
  const other = await phones.open();
  await other.goto(`${address}/e2e/page/`);
  const made = await other.evaluate(
    async ([email, password]) => {
      const client = await (await backend()).supabase();
      // The same account as on the first phone, but through the backend client alone, so the app
      // on the first phone learns of the list only by refreshing.
      const { user } = (await client.auth.signInWithPassword({ email, password })).data;
      const list = { user_id: user!.id, name: 'Made elsewhere' };
      const { data } = await client.from('collections').insert(list).select('id').single();
      return (data as { id: number }).id;
    },
    [email, PASSWORD] as const,
  );
  await button('Refresh').press('Enter');
  await button(/^Made elsewhere/).tap();
  await heading(/Made elsewhere/).waitFor();

  await other.evaluate(async (id) => {
    const client = await (await backend()).supabase();
    // The list is marked with a time and its row stays in the table, so the first phone has to
    // recognise the mark and can't rely on the row being absent.
    await client.from('collections').update({ deleted_at: new Date().toISOString() }).eq('id', id);
  }, made);
  await other.context().close();
  // The screen before may still be on its way out.
  await button('Refresh').last().press('Enter');
  await page.getByText('This list is unavailable').waitFor();
  await button('Go Back').tap();
  await button(/^Trades/).waitFor();
  expect(await button(/^Made elsewhere/).count()).toBe(0);
});

test('a search among many lists stays at the top of the screen, away from the keyboard', async () => {
  await page.evaluate(async () => {
    // The ids run from -1001 to -1012, one for each list, so none replaces another. With twelve
    // lists, "box 3" fits only Box 3; a thirteenth would fit as well and break the count of 1.
    for (let place = 1; place <= 12; place++)
      app.store.dispatch({
        type: 'ADD_LIST_SAGA',
        data: { tempId: -1000 - place, name: `Box ${place}` },
      } as never);
  });
  // Scrolls down first, so that the search is opened from the middle of the lists and the field
  // has to get to the top from there.
  await button(/^Box 9/).scrollIntoViewIfNeeded();
  const field = page.getByRole('textbox', { name: 'Search your lists' });
  const top = async () => (await field.boundingBox())!.y;
  await button('Open search').tap();
  await field.fill('box 3');
  await expect.poll(() => button(/^Box/).count()).toBe(1);
  await expect.poll(top).toBeLessThan(200);
});
