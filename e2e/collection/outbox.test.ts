// Changes that are on their way when the page goes. The server's answers are held back, so it is this file's alone.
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
let ann: Collector;
/**
 * The third case below puts a new tab in here, and the helpers read the variable when they are
 * called, so they follow it to that tab.
 */
let page: Page;
beforeAll(async () => {
  page = await phones.open();
  ann = await startCollecting(page, address, CARDS);
  await collect(page, ['1']);
});

/**
 * The name is matched only from its start, because the value may follow the count.
 */
const cards = (count: number) =>
  page.getByRole('button', { name: new RegExp(`^My Collection, ${count} cards?`) });

const holdBack = async () => {
  const fault = { kind: 'delay', path: '/rest/v1/rpc/*', times: '1', milliseconds: '5000' };
  // fetch also resolves when the server refuses, so the answer is checked. Otherwise the cases
  // could pass without any request having been held back.
  const { ok } = await fetch(`${address}/desk/faults`, { method: 'POST', body: JSON.stringify(fault) });
  expect(ok).toBe(true);
};

// The cases depend on their order. One copy is there from the setup and each case adds one more,
// hence 2, 3 and 4; a case run alone would find a smaller count.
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
  await holdBack();
  await addCopies(page, [{ itemId: '1' }]);
  await leave();
  await page.getByRole('tab', { name: 'Collection' }).tap();
  // The count is checked twice: once after the page has come back, and again when no write is
  // unsettled, so that a copy which the late answer removes or doubles is noticed.
  await cards(count).waitFor();
  await page.waitForFunction(() => !app.hasUnsettledWrites());
  await cards(count).waitFor();
});

// This phone took no part in the changes, so the four cards, one from the setup and three from the
// cases, have to come from the account.
test('the account has all of them', async () => {
  page = await phones.open();
  await signInOnNewPhone(page, address, CARDS, ann);
  await page.getByRole('button', { name: 'Sign in with Email' }).tap();
  await cards(4).waitFor();
});
