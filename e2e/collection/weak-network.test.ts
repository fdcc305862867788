// Collecting where the network comes and goes, and where the page goes before the answer has come. The server's answers
// are held back and spoilt, so it is this file's alone.
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { addCopies, collect, signInOnNewPhone, startCollecting, type Collector } from '../support/collector';
import { ownServer } from '../support/ownServer';
import { phonesForThisFile } from '../support/phones';

const address = await ownServer();

const CARDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name, active) VALUES (1, 3, 'Tidepool', 1);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active) VALUES
    (1, 3, 1, 'Piplup', 1, 1, '["n"]', 1), (2, 3, 1, 'Pikachu', 2, 1, '["n"]', 1);`;

const phones = phonesForThisFile();
/**
 * The account from the setup, with which the new phone signs in further down.
 */
let ann: Collector;
/**
 * The third case puts a new tab in here, and the last test goes on in that tab.
 */
let page: Page;
beforeAll(async () => {
  page = await phones.open();
  ann = await startCollecting(page, address, CARDS);
  await collect(page, ['1']);
});

const spoil = async (fault: object) => {
  // A refused fault must fail the test here, because fetch resolves in that case too and the
  // network would then simply work.
  const { status } = await fetch(`${address}/desk/faults`, { method: 'POST', body: JSON.stringify(fault) });
  expect(status).toBeLessThan(400);
};

/**
 * Takes the phone as an argument, since the count is also read on a second one. The pattern needs
 * the plural, so it doesn't fit a count of 1.
 */
const cardsOn = (phone: Page, count: number) =>
  phone.getByRole('button', { name: new RegExp(`^My Collection, ${count} cards`) });

// Each case starts with what the one before has left: 1 copy from the setup, then 2, 3 and 4. The
// sign-in test after them also counts on these 4.
test.each<[string, number, () => Promise<unknown>]>([
  ['a reload', 2, () => page.reload()],
  [
    'another address in the same tab',
    3,
    () => page.goto('about:blank').then(() => page.goto(`${address}/e2e/app/`)),
  ],
  [
    'a second tab that takes over',
    4,
    async () => {
      page = await page.context().newPage();
      await page.goto(`${address}/e2e/app/`);
      await page.getByRole('button', { name: 'Use it here' }).tap();
    },
  ],
])('a card that was just added is saved in spite of %s', async (_, count, leave) => {
  // The delay is asked for before the copy is added, so that the write is still waiting for its
  // answer when the page is left.
  await spoil({ kind: 'delay', path: '/rest/v1/rpc/*', times: '1', milliseconds: '5000' });
  await addCopies(page, [{ itemId: '1' }]);
  await leave();
  await page.getByRole('tab', { name: 'Collection' }).tap();
  await cardsOn(page, count).waitFor();
  // The second look at the count comes after the writes have settled, when a lost or doubled copy
  // would show.
  await page.waitForFunction(() => !app.hasUnsettledWrites());
  await cardsOn(page, count).waitFor();
});

test('who signs in on a new phone while requests break sees their whole collection without doing anything', async () => {
  const phone = await phones.open();
  // Stops short of signing in, which leaves time to break the requests before the button is
  // tapped.
  await signInOnNewPhone(phone, address, CARDS, ann);

  // They fail until the app says that it is offline, which would otherwise be shown for a moment only.
  let isBroken = true;
  // Fits the bare address of the REST interface and the table "collections" with any query, but
  // not "collection_items" or other tables. The flag is read at each request, so changing it mends
  // the network without removing the route.
  await phone.route(/\/rest\/v1\/(collections\b.*)?$/, (route) =>
    isBroken ? route.abort() : route.continue(),
  );
  await phone.getByRole('button', { name: 'Sign in with Email' }).tap();
  const offline = phone.getByText(/offline/i).first();
  await offline.waitFor();
  // From here on the test taps nothing: the app itself has to try again, fetch the 4 cards and
  // take its message away.
  isBroken = false;
  await cardsOn(phone, 4).waitFor();
  await offline.waitFor({ state: 'hidden' });
});

test('without a network nothing is said to be done, and what was entered waits', async () => {
  const said: string[] = [];
  // Makes a function in the page that writes into the array here, so that what was said is still
  // known when the notice has gone.
  await page.exposeFunction('hear', (text: string) => said.push(text));
  await page.evaluate(() => {
    const { hear } = window as unknown as { hear(text: string): void };
    // Reports the text of all status and alert areas at each change of the document. The same text
    // may arrive many times, which does no harm, as it is only searched.
    const tell = () =>
      document.querySelectorAll('[role=status], [role=alert]').forEach((each) => hear(each.textContent));
    new MutationObserver(tell).observe(document.body, {
      childList: true,
      subtree: true,
      characterData: true,
    });
  });
  const dialog = page.getByRole('dialog');
  await page.getByRole('tab', { name: 'Collection' }).tap();
  await page.getByRole('button', { name: 'Create New List' }).tap();
  const name = dialog.getByRole('textbox', { name: 'Name Your List' });
  await name.fill('Trades');
  await page.context().setOffline(true);
  // The app has to know that it is offline before Save is tapped. Otherwise the tap could take the
  // way of a request that fails, which is another case.
  await page.waitForFunction(() => app.store.getState().tempReducer.offline);
  await dialog.getByRole('button', { name: 'Save' }).tap();
  await page.getByText("You're offline. Your change wasn't saved.").first().waitFor();
  // The dialog stays open with the name in it, so that the second Save below needs no new typing.
  expect(await name.inputValue()).toBe('Trades');
  // Looks through everything said so far, so a message of success that was shown only briefly
  // fails the test too.
  expect(said.join()).not.toContain('Created new list!');

  await page.context().setOffline(false);
  await page.waitForFunction(() => !app.store.getState().tempReducer.offline);
  await dialog.getByRole('button', { name: 'Save' }).tap();
  await page.getByRole('button', { name: /^Trades, 0 cards/ }).waitFor();
});
