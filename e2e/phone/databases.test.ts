// Databases in files: connections of their own, transactions that nobody slips into, and files that outlive a crash.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import load from '@sqlite.org/sqlite-wasm';
import type { BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, inject, test } from 'vitest';
import { crashBrowser, launch, launchWithProfile } from '../support/browser';

type Sqlite = typeof import('@platform/sqlite');

/** A file as a server may send it: another version of SQLite left it in write-ahead mode. */
let snapshot: Uint8Array;

let folder: string;
let browser: BrowserContext;
let page: Page;

/**
 * Used at the beginning and again after a crash. The folder stays the same, so the new browser
 * finds the old files, and both variables are replaced for the tests that follow.
 */
const start = async () => {
  browser = await launchWithProfile(folder);
  page = await browser.newPage();
  await page.goto(`${inject('address')}/e2e/page/`);
};

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-databases-'));
  await start();
  const { capi, oo1 } = await load();
  // Built by SQLite in Node, in memory, and exported as bytes. The id 7 matches a card, which the
  // join below relies on.
  const sets = new oo1.DB(':memory:');
  sets.exec("PRAGMA user_version = 6; CREATE TABLE sets (id, name); INSERT INTO sets VALUES (7, 'Tidepool')");
  snapshot = capi.sqlite3_js_db_export(sets);
  // Bytes 18 and 19 of a SQLite header are its write and read version; 2 in both stands for
  // write-ahead mode. The content itself needs no change.
  snapshot.set([2, 2], 18);
});

afterAll(async () => {
  await browser.close();
  await rm(folder, { recursive: true, force: true });
});

// Each test finds a new page and 20,000 cards, all with the price 1.
beforeEach(async () => {
  // Ends the connections that the last test left open. Without it deleteDatabase would refuse, as
  // it does for a file in use.
  await page.reload();
  await page.evaluate(async () => {
    const { deleteDatabase, openDatabase } = await platform<Sqlite>('sqlite');
    await deleteDatabase('cards.db');
    const writer = await openDatabase('cards.db');
    await writer.script('CREATE TABLE cards (id INTEGER PRIMARY KEY, name TEXT UNIQUE, price REAL)');
    // Row 1 is [1, 'Card 1', 1], the last one [20000, 'Card 20000', 1]. The sum of the prices is
    // therefore 20,000, the number that several tests start from.
    const rows = Array.from({ length: 20_000 }, (_, at) => [at + 1, `Card ${at + 1}`, 1]);
    await writer.runMany('INSERT INTO cards VALUES (?, ?, ?)', rows);
    await writer.close();
  });
});

test('a reader sees the old state, whole, until a large transaction commits', async () => {
  const seen = await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const writer = await openDatabase('cards.db');
    const reader = await openDatabase('cards.db', { readOnly: true });
    const seen: unknown[] = [];
    // Asks through the second connection, so it sees what is committed and not what the writer has
    // pending. Count and sum come from one statement and belong to the same state.
    const look = async () =>
      seen.push(await reader.first('SELECT count(*) AS cards, sum(price) AS price FROM cards'));
    await writer.transaction(async (cards) => {
      // Far more than the writer's cache holds, so it would spill into the file.
      await cards.script('PRAGMA cache_size = 10');
      for (let price = 2; price <= 4; price++) {
        // Each round makes the names 40 characters longer, so the table grows and pages really
        // have to be rewritten.
        await cards.run('UPDATE cards SET price = ?, name = name || ?', [price, 'x'.repeat(40)]);
        await look();
      }
      // Leaves 5000 cards at the price 4, again 20,000 in all. The sum can't tell the old state
      // from the new one here; the count does. Four looks fall before the commit and one after it.
      await cards.run('DELETE FROM cards WHERE id > 5000');
      await look();
    });
    await look();
    return seen;
  });
  const old = { cards: 20_000, price: 20_000 };
  expect(seen).toEqual([old, old, old, old, { cards: 5000, price: 20_000 }]);
});

test('nobody slips into an open transaction, and it ends as a whole', async () => {
  const seen = await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const cards = await openDatabase('cards.db');
    // Goes through the connection, not through the transaction, so it counts as an outside caller
    // even when called from within.
    const price = (id: number) => cards.first('SELECT price FROM cards WHERE id = ?', [id]);
    const outside: Promise<unknown>[] = [];
    let late: Promise<unknown> = Promise.resolve();
    const failed = cards.transaction(async (inside) => {
      await inside.run('UPDATE cards SET price = 2 WHERE id = 1');
      // These come from another caller, and must succeed although the transaction fails.
      outside.push(cards.run('UPDATE cards SET price = price + 10 WHERE id IN (1, 2)'), price(1));
      // The callback can refer to the promise it belongs to, because it has already awaited
      // something and the constant is set by then. The statement is sent after the transaction has
      // failed, and must be refused instead of running on the bare connection.
      late = failed.catch(() => inside.run('UPDATE cards SET price = 99'));
      // The name is taken by card 1, so this insert fails and ends the transaction.
      await inside.run("INSERT INTO cards VALUES (30000, 'Card 1', 1)");
    });
    const errors = [await failed.catch(String), await late.catch(String)];
    return { errors, outside: await Promise.all(outside), after: [await price(1), await price(2)] };
  });
  expect(seen).toEqual({
    errors: [
      'SqliteError: SQLITE_CONSTRAINT_UNIQUE: UNIQUE constraint failed: cards.name',
      'Error: This transaction is over',
    ],
    outside: [2, { price: 11 }],
    after: [{ price: 11 }, { price: 11 }],
  });
});

test('a commit waits for a reader that is still in the middle, and fails when it waits too long', async () => {
  const seen = await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const writer = await openDatabase('cards.db');
    const reader = await openDatabase('cards.db', { readOnly: true });
    const sum = 'SELECT sum(price) AS price FROM cards';
    const raise = () => writer.run('UPDATE cards SET price = price + 1');
    const seen: unknown[] = [];
    let waiting: Promise<number> | undefined;
    await reader.transaction(async (cards) => {
      // The first read takes the lock that keeps a writer from committing. Beginning the
      // transaction alone need not do so.
      seen.push(await cards.first(sum));
      await writer.script('PRAGMA busy_timeout = 20');
      // With 20 milliseconds of patience the update gives up, since the reader doesn't finish in
      // that time.
      seen.push(await raise().catch(String));
      await writer.script('PRAGMA busy_timeout = 60000');
      // Not awaited in here, as it can't succeed before this callback returns. The pause below
      // gives the writer time to run into the lock, and the reader must still see the old sum.
      waiting = raise();
      await new Promise((resolve) => setTimeout(resolve, 50));
      seen.push(await cards.first(sum));
    });
    // The update reports 20,000 changed rows. The sum is 40,000 and not 60,000, so the attempt
    // that failed has left nothing behind.
    seen.push(await waiting, await reader.first(sum));
    return seen;
  });
  const busy = 'SqliteError: SQLITE_BUSY: database is locked';
  expect(seen).toEqual([{ price: 20_000 }, busy, { price: 20_000 }, 20_000, { price: 40_000 }]);
});

test('joins another database and a downloaded file, which stays as it is', async () => {
  const seen = await page.evaluate(
    async (bytes) => {
      const { deleteDatabase, openDatabase } = await platform<Sqlite>('sqlite');
      const cache = await (
        await navigator.storage.getDirectory()
      ).getDirectoryHandle('cache', { create: true });
      const save = async (name: string, content: Uint8Array<ArrayBuffer> | string) => {
        const file = await (await cache.getFileHandle(name, { create: true })).createWritable();
        await file.write(content);
        await file.close();
      };
      // The bytes arrive as a plain array of numbers, the form in which the test hands them to the
      // page, and become bytes again here.
      await save('sets.sqlite', new Uint8Array(bytes));
      // What a server might send in place of the file: text that is no database, under a name that
      // promises one.
      await save('answer.sqlite', '{"error":"come back later"}'.padEnd(512));

      await deleteDatabase('user.db');
      const user = await openDatabase('user.db');
      await user.script('CREATE TABLE owned (card INTEGER); INSERT INTO owned VALUES (7)');
      await user.attach('cards.db', 'cat');
      await user.attach({ file: 'cache/sets.sqlite' }, 'src');
      // Card 7 is owned, has the name 'Card 7' in one file and belongs to set 7 in the other, so
      // one row comes out of three databases.
      const joined = await user.all(
        'SELECT cards.name, sets.name AS "set" FROM owned JOIN cat.cards ON cards.id = card JOIN src.sets USING (id)',
      );
      // Asked one after the other. A missing file is reported and not created, and a failed attach
      // leaves the name 'other' free for the next. The last refusal shows that an attached
      // database counts as open: the connection that filled cards.db was closed before the test.
      const refused = [
        await user.attach('missing.db', 'other').catch(String),
        await user.attach({ file: 'cache/answer.sqlite' }, 'other').catch(String),
        await deleteDatabase('cards.db').catch(String),
      ];
      await user.detach('cat');
      await user.detach('src');
      // Only 'main' may remain, which covers the two failed attempts as well as the two detached
      // files.
      const names = await user.all('PRAGMA database_list');
      const downloaded = await openDatabase({ file: 'cache/sets.sqlite' }, { readOnly: true });
      const version = await downloaded.first('PRAGMA user_version');
      // The length must be that of the exported bytes, after the file was attached, read and
      // opened by itself.
      const file = await (await cache.getFileHandle('sets.sqlite')).getFile();
      return { joined, refused, names: names.map(({ name }) => name), version, size: file.size };
    },
    [...snapshot],
  );
  expect(seen).toEqual({
    joined: [{ name: 'Card 7', set: 'Tidepool' }],
    refused: [
      'SqliteError: SQLITE_CANTOPEN: unable to open database: /missing.db',
      'SqliteError: SQLITE_NOTADB: file is not a database',
      'Error: cards.db is still open',
    ],
    names: ['main'],
    version: { user_version: 6 },
    size: snapshot.length,
  });
});

test('only a broken file counts as damaged', async () => {
  const seen = await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const reader = await openDatabase('cards.db', { readOnly: true });
    const seen: unknown[] = [];
    // The first message contains the word "malformed", as does SQLite's message for a corrupt
    // file, yet only the JSON in the query is wrong. The last one fails because of how the
    // connection was opened.
    for (const sql of [
      "SELECT * FROM json_each('{')",
      'SELECT * FROM nowhere',
      'UPDATE cards SET price = 0',
    ]) {
      const error = await reader.all(sql).catch((error) => error);
      seen.push([error.message, error.damaged]);
    }
    return seen;
  });
  expect(seen).toEqual([
    ['SQLITE_ERROR: malformed JSON', false],
    ['SQLITE_ERROR: no such table: nowhere', false],
    ['SQLITE_READONLY: attempt to write a readonly database', false],
  ]);
});

test('a private window says that there is no room, where the browser only counts the bytes it took', async () => {
  // Started without the profile folder, so it shares no files with the other tests. The page
  // declared next hides the shared one of the same name.
  const incognito = await launch();
  const page = await incognito.newPage();
  await page.goto(`${inject('address')}/e2e/page/`);
  const write = (sql: string) =>
    page.evaluate(async (sql) => {
      const { openDatabase } = await platform<Sqlite>('sqlite');
      const database = await openDatabase('pictures.db');
      // Turns both outcomes into text, since an error thrown in the page would reach the test in
      // another form.
      return database.run(sql).then(() => 'written', String);
    }, sql);
  const session = await page.context().newCDPSession(page);
  const origin = inject('address');
  expect(await write('CREATE TABLE pictures (bytes)')).toBe('written');
  const { usage } = await session.send('Storage.getUsageAndQuota', { origin });
  // The table is created before the usage is measured, so the first write isn't held back. Then
  // 500,000 bytes are left for a blob of 3,000,000.
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage + 500_000 });
  expect(await write('INSERT INTO pictures VALUES (zeroblob(3000000))')).toBe(
    'StorageFullError: SQLITE_FULL: database or disk is full',
  );
  await incognito.close();
});

test('a browser killed in the middle of writing a transaction leaves the old state', async () => {
  await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const writer = await openDatabase('cards.db');
    // With so small a cache, changes reach the file long before the commit.
    await writer.script('PRAGMA cache_spill = ON; PRAGMA cache_size = 10; BEGIN');
    // Awaited, so the statement is through when the browser is killed, but its transaction is
    // never committed.
    await writer.run("UPDATE cards SET price = 2, name = name || ' half written'");
  });
  await crashBrowser(browser);
  await start();
  const seen = await page.evaluate(async () => {
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const reader = await openDatabase('cards.db', { readOnly: true });
    const seen = [
      await reader.first(
        'SELECT count(*) AS cards, sum(price) AS price, max(length(name)) AS name FROM cards',
      ),
      await reader.first('PRAGMA integrity_check'),
    ];
    return seen;
  });
  expect(seen).toEqual([{ cards: 20_000, price: 20_000, name: 10 }, { integrity_check: 'ok' }]);
});
