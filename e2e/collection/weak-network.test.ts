// Collecting where the network comes and goes. The server's answers are spoilt, so it is this file's alone.
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { collect, signInOnNewPhone, startCollecting, type Collector } from '../support/collector';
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
let first: Page;
beforeAll(async () => {
  first = await phones.open();
  ann = await startCollecting(first, address, CARDS);
  await collect(first, ['1', '2']);
});

const spoil = async (fault: object) => {
  const { status } = await fetch(`${address}/desk/faults`, { method: 'POST', body: JSON.stringify(fault) });
  expect(status).toBeLessThan(400);
};

test('who signs in on a new phone while requests break sees their whole collection without doing anything', async () => {
  const page = await phones.open();
  await signInOnNewPhone(page, address, CARDS, ann);

  // As often as a sync tries before the app counts as offline.
  await spoil({ kind: 'refuse', path: '/rest/v1/collections', times: '3' });
  await page.getByRole('button', { name: 'Sign in with Email' }).tap();
  await page
    .getByText(/offline/i)
    .first()
    .waitFor();
  await page.getByRole('button', { name: /^My Collection, 2 cards/ }).waitFor();
  await page
    .getByText(/offline/i)
    .first()
    .waitFor({ state: 'hidden' });
});

test('without a network nothing is said to be done, and what was entered waits', async () => {
  const said: string[] = [];
  await first.exposeFunction('hear', (text: string) => said.push(text));
  await first.evaluate(() => {
    const { hear } = window as unknown as { hear(text: string): void };
    const tell = () =>
      document.querySelectorAll('[role=status], [role=alert]').forEach((each) => hear(each.textContent));
    new MutationObserver(tell).observe(document.body, {
      childList: true,
      subtree: true,
      characterData: true,
    });
  });
  const dialog = first.getByRole('dialog');
  await first.getByRole('tab', { name: 'Collection' }).tap();
  await first.getByRole('button', { name: 'Create New List' }).tap();
  const name = dialog.getByRole('textbox', { name: 'Name Your List' });
  await name.fill('Trades');
  await first.context().setOffline(true);
  await first.waitForFunction(() => app.store.getState().tempReducer.offline);
  await dialog.getByRole('button', { name: 'Save' }).tap();
  await first.getByText("You're offline. Your change wasn't saved.").first().waitFor();
  expect(await name.inputValue()).toBe('Trades');
  expect(said.join()).not.toContain('Created new list!');

  await first.context().setOffline(false);
  await first.waitForFunction(() => !app.store.getState().tempReducer.offline);
  await dialog.getByRole('button', { name: 'Save' }).tap();
  await first.getByRole('button', { name: /^Trades, 0 cards/ }).waitFor();
});
