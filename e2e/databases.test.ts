// Databases in files: connections of their own, transactions that nobody slips into, and files that outlive a crash.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, inject, test } from 'vitest';
import { launchWithProfile } from './browser';

type Sqlite = typeof import('@platform/sqlite');

let folder: string;
let browser: BrowserContext;
let page: Page;

const start = async () => {
  browser = await launchWithProfile(folder);
  page = await browser.newPage();
  await page.goto(`${inject('address')}/e2e/page/`);
};

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-databases-'));
  await start();
});

// The browser goes first, as it may still hold files in the folder open.
afterAll(async () => {
  await browser.close();
  await rm(folder, { recursive: true, force: true });
});

// Each test finds 20,000 cards, all with the price 1.
beforeEach(() =>
  page.evaluate(async () => {
    const { deleteDatabase, openDatabase } = await platform<Sqlite>('sqlite');
    // The file of the test before is still in the profile, and creating the table in it again
    // would fail.
    await deleteDatabase('cards.db');
    const writer = await openDatabase('cards.db');
    await writer.script('CREATE TABLE cards (id INTEGER PRIMARY KEY, name TEXT UNIQUE, price REAL)');
    // `at` starts at 0, so ids run from 1 to 20,000 and the prices add up to 20,000.
    const rows = Array.from({ length: 20_000 }, (_, at) => [at + 1, `Card ${at + 1}`, 1]);
    await writer.runMany('INSERT INTO cards VALUES (?, ?, ?)', rows);
    await writer.close();
  }),
);

test('a reader sees the old state, whole, until a large transaction commits', async () => {
  const seen = await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const writer = await openDatabase('cards.db');
    const reader = await openDatabase('cards.db', { readOnly: true });
    const seen: unknown[] = [];
    // The transaction waits for each look inside it, so the reader asks while the writes before it
    // are made but not committed.
    const look = async () =>
      seen.push(await reader.first('SELECT count(*) AS cards, sum(price) AS price FROM cards'));
    await writer.transaction(async (cards) => {
      // Far more than the writer's cache holds, so it would spill into the file.
      await cards.script('PRAGMA cache_size = 10');
      for (let price = 2; price <= 4; price++) {
        // Each round lengthens all names by 40 characters, 120 in the end, which changes the table
        // and the index behind UNIQUE alike.
        await cards.run('UPDATE cards SET price = ?, name = name || ?', [price, 'x'.repeat(40)]);
        await look();
      }
      // Leaves 5000 cards at price 4, which again add up to 20,000. The count is what tells the
      // new state from the old.
      await cards.run('DELETE FROM cards WHERE id > 5000');
      await look();
    });
    await look();
    await Promise.all([writer.close(), reader.close()]);
    return seen;
  });
  const old = { cards: 20_000, price: 20_000 };
  // Three looks in the loop and one after the deletion see the old state; the fifth comes after
  // the commit.
  expect(seen).toEqual([old, old, old, old, { cards: 5000, price: 20_000 }]);
});
