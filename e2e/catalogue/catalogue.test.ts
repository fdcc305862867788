// The catalogue comes onto the device, stays whole whatever the network brings, and follows the service's changes.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext, Page, Route } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { launchWithProfile } from '../support/browser';
import { ownServer } from '../support/ownServer';

type Bootstrap = typeof import('@app/lib/catalog/bootstrap');
type Db = typeof import('@app/lib/catalog/db');
type Downloads = typeof import('@app/lib/catalog/bootstrap/startAllCatalogDownloads');
type KeyValue = typeof import('@platform/keyValue');
type Status = typeof import('@app/lib/catalog/status');
type Updates = typeof import('@app/lib/catalog/updates');

const address = await ownServer();

const CHINESE = 1001 as const;
const MANIFEST = '**/data-manifest/v1/manifest.json';
/**
 * Fits the files of category 1001 alone, so spoiling them leaves the other two categories
 * untouched.
 */
const SNAPSHOT = '**/data-files/catalog-1001-*';

let folder: string;
let browser: BrowserContext;
let page: Page;

// One profile serves the whole file. Each test gets a new page, but what earlier tests have
// installed stays on the disk.
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-catalogue-'));
  browser = await launchWithProfile(folder);
});

afterAll(async () => {
  await browser.close();
  await rm(folder, { recursive: true, force: true });
});

beforeEach(async () => {
  page = await browser.newPage();
  await openPage();
});

afterEach(() => page.close());

/**
 * Calling it again in the middle of a test acts as a restart: the modules and their memory are
 * new, the stored files are not.
 */
async function openPage() {
  await page.goto(`${address}/e2e/page/`);
  await page.evaluate(async () => (await platform<KeyValue>('keyValue')).loadKeyValues());
}

const desk = (path: string, fields: Record<string, string>) =>
  fetch(`${address}/desk/${path}`, { method: 'POST', body: new URLSearchParams(fields) });

/**
 * Returns one entry per category, its error if it has one and its status otherwise. Number-like
 * keys of an object come in ascending order, so the entries stand for 3, 85 and 1001.
 */
const download = () =>
  page.evaluate(async () => {
    const { startAllCatalogDownloads } = await catalog<Downloads>('bootstrap/startAllCatalogDownloads');
    await startAllCatalogDownloads({ mode: 'fallback' });
    const { category } = (await catalog<Status>('status')).getCatalogStatus();
    return Object.values(category).map(({ status, error }) => error ?? status);
  });

test('what the network cut off is told and fetched by the next try; a reload finds everything', async () => {
  // Refuses the file of category 85 a single time. That is why the second entry holds the message
  // on the first try and "ready" on the next.
  await desk('faults', { kind: 'refuse', path: '*/data-files/catalog-85-*', times: '1' });
  expect(await download()).toEqual(['ready', 'Check your internet connection and try again.', 'ready']);
  expect(await download()).toEqual(['ready', 'ready', 'ready']);

  await openPage();
  const found = await page.evaluate(async () => {
    const { CATEGORY_IDS } = await catalog<typeof import('@app/lib/catalog/regions')>('regions');
    const { isCategoryReady } = await catalog<Status>('status');
    // The query gives a row only to categories that have items, so an empty one would make the
    // list shorter than three.
    const reader = await (await catalog<Db>('db')).getReaderDb();
    const rows = await reader.all<{ items: number }>(
      'SELECT count(*) AS items FROM items GROUP BY category_id',
    );
    return { ready: CATEGORY_IDS.map(isCategoryReady), many: rows.map(({ items }) => items > 1000) };
  });
  expect(found).toEqual({ ready: [true, true, true], many: [true, true, true] });
});

/** Installs the smallest catalogue again; returns why that failed, and what the device has afterwards. */
const installAgain = () =>
  page.evaluate(async (category) => {
    const { bootstrapCategory } = await catalog<Bootstrap>('bootstrap');
    // A successful install resolves with undefined, which the first expectation of the next test
    // relies on. The reason for a failure is read from the status below.
    const failure = await bootstrapCategory(category, { force: true }).catch(() => 'failed');
    const { getCatalogStatus, isCategoryReady } = await catalog<Status>('status');
    const reader = await (await catalog<Db>('db')).getReaderDb();
    // A fingerprint of the category: the number of cards, the sum of prices and the place up to
    // which changes were followed. The left joins keep cards without a price or a sync row in the
    // count. Without any cards it still gives one row, with 0 items.
    const content = await reader.first(
      `SELECT count(*) AS items, sum(tcgp_market + pc_market) AS prices, max(last_synced_at) AS cursor
         FROM items LEFT JOIN values_summary ON item_id = id
         LEFT JOIN sync_state ON sync_state.category_id = items.category_id AND resource = 'catalog_delta'
        WHERE items.category_id = ?`,
      [category],
    );
    const { error } = getCatalogStatus().category[category];
    return { failure, error, content, ready: isCategoryReady(category) };
  }, CHINESE);

test('bad files and a full disk leave the old catalogue as it was, and say what to do', async () => {
  // The yardstick for the rest of the test. Each failed install must equal it in everything but
  // failure and error, so content and readiness may not move.
  const before = await installAgain();
  expect(before).toMatchObject({ failure: undefined, error: null, ready: true });
  // Fetches the real file and passes it on spoiled, with status 200, so the app has to notice the
  // damage from the content.
  const answer = (spoil: (file: Buffer) => Buffer | string) => async (route: Route) => {
    const response = await route.fetch();
    await route.fulfill({ status: 200, body: spoil(await response.body()) });
  };
  // Removes the sizes, by which the app would notice each damage at once.
  await page.route(
    MANIFEST,
    answer((text) => String(text).replace(/"byteSize":\d+/g, '"byteSize":null')),
  );
  // Makes the app fetch the manifest again, now without sizes; the install above may have left it
  // holding the one that has them.
  await page.evaluate(async () =>
    (await catalog<typeof import('@app/lib/catalog/dataManifest')>('dataManifest')).refreshDataManifest(),
  );

  // The Japanese file is whole, but belongs to another category. It later stands in for the
  // Chinese one.
  const japanese = await page.evaluate(async () => {
    const { getFileUrl } = await catalog<typeof import('@app/lib/catalog/dataManifest')>('dataManifest');
    return getFileUrl(85, 'catalog')!.publicUrl;
  });
  const other = Buffer.from(await (await fetch(japanese)).arrayBuffer());
  const damaged = 'The downloaded card database is damaged. Try again.';
  // The damage gets harder to see from case to case. The fifth keeps its length and its first 8192
  // bytes, so only a look further inside finds the sevens. The sixth is cut in half. The last
  // changes the single byte at offset 63; in an SQLite file, bytes 60 to 63 hold user_version.
  const cases: [string, (file: Buffer) => Buffer | string][] = [
    ['The downloaded card database was empty. Try again.', () => ''],
    ['The card database is temporarily unavailable. Try again later.', () => '{"statusCode":"503"}'],
    [damaged, () => '<html>Welcome to our hotel'],
    [damaged, () => other],
    [damaged, (file) => Buffer.concat([file.subarray(0, 8192), Buffer.alloc(file.length - 8192, 7)])],
    ['The S-Chinese card database could not be downloaded.', (file) => file.subarray(0, file.length / 2)],
    [
      "Couldn't download the card data right now. Please try again later.",
      (file) => Buffer.concat([file.subarray(0, 63), Buffer.of(7), file.subarray(64)]),
    ],
  ];
  for (const [error, spoil] of cases) {
    await page.route(SNAPSHOT, answer(spoil));
    expect(await installAgain()).toEqual({ ...before, failure: 'failed', error });
    // Takes the handler away, so that the next case, and the install on the full disk, start from
    // the real file.
    await page.unroute(SNAPSHOT);
  }

  const session = await browser.newCDPSession(page);
  const origin = address;
  const { usage } = await session.send('Storage.getUsageAndQuota', { origin });
  // Leaves room for 3,000,000 bytes beyond what is used, which the new copy has to outgrow for the
  // test to work.
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage + 3_000_000 });
  const full = await installAgain();
  // Without quotaSize the call lifts the limit. It comes before the expectation, so a failing
  // check doesn't leave the shared browser with a full disk.
  await session.send('Storage.overrideQuotaForOrigin', { origin });
  expect(full).toEqual({
    ...before,
    failure: 'failed',
    error: 'Not enough storage. Free up space and try again.',
  });
  // After all these failures a normal install works and gives the same content, so none of them
  // left anything behind that blocks the next one.
  expect(await installAgain()).toEqual(before);
});

test('a damaged catalogue that an install comes upon is replaced, and everything downloaded again', async () => {
  expect(await download()).toEqual(['ready', 'ready', 'ready']);
  // Needs a page that hasn't opened the databases yet.
  await openPage();
  const seen = await page.evaluate(async (category) => {
    const root = await navigator.storage.getDirectory();
    const files = await (await root.getDirectoryHandle('.databases')).getDirectoryHandle('.opaque');
    // The names of the files in this folder don't tell which database they hold. The path stands
    // at the start of the file, so the loop reads the first 512 bytes of each.
    for await (const file of files.values()) {
      if (!(file instanceof FileSystemFileHandle)) continue;
      const { size } = await file.getFile();
      if (!(await (await file.getFile()).slice(0, 512).text()).startsWith('/catalog.db\0')) continue;
      // Without keepExistingData the stream would begin with an empty file, and the intact first
      // half would be lost. The change reaches the file only when the stream is closed.
      const stream = await file.createWritable({ keepExistingData: true });
      const half = Math.floor(size / 2);
      await stream.write({ type: 'write', position: half, data: new Uint8Array(half).fill(7) });
      await stream.close();
    }
    // Comes after the damage on purpose: the databases are opened on the file that is already
    // broken.
    await (await catalog<typeof import('@app/lib/catalog/init')>('init')).initCatalog();
    const { getCatalogStatus, subscribeCatalogStatus } = await catalog<Status>('status');
    const { bootstrapCategory } = await catalog<Bootstrap>('bootstrap');
    // Collects how many categories count as installed, with a new entry only when the number
    // changes.
    const readiness: number[] = [];
    const whole = new Promise<void>((resolve) => {
      subscribeCatalogStatus(() => {
        const now = Object.keys(getCatalogStatus().bootstrapped).length;
        if (now !== readiness.at(-1)) readiness.push(now);
        // The number is 3 before the loss as well, so 3 alone doesn't mark the end. More than
        // three entries show that it has fallen and risen again.
        if (readiness.length > 3 && now === 3) resolve();
      });
    });
    // This install may fail on the damage it finds, which isn't the point here. The end is told by
    // the status, through the promise below.
    await bootstrapCategory(category, { force: true }).catch(() => {});
    await whole;
    const reader = await (await catalog<Db>('db')).getReaderDb();
    return { readiness, check: await reader.first('PRAGMA quick_check(1)') };
  }, CHINESE);
  // Asked for one category, the app drops from 3 to 0 and brings back the other two as well.
  // quick_check(1) stops at the first error and says "ok" if it finds none.
  expect(seen).toEqual({ readiness: [3, 0, 1, 2, 3], check: { quick_check: 'ok' } });
});

test('a card that was corrected meanwhile is right again when the user returns after a while', async () => {
  await download();
  // Has to come before the scheduler starts, so that its timers run on the clock that the test can
  // move.
  await page.clock.install();
  await page.evaluate(async () => (await catalog<Updates>('updates')).startCatalogScheduler());
  const checked = () => page.evaluate(async () => (await catalog<Status>('status')).getLastCheckAt());
  // Waits for the first check to be over. A correction made earlier could be picked up by that
  // check, and the return of the user would prove nothing.
  await expect.poll(checked).not.toBeNull();

  const answer = await fetch(`${address}/desk/cards?find=pikachu`, {
    headers: { accept: 'application/json' },
  });
  const [card] = (await answer.json()) as { id: number }[];
  // The time makes the name new in each run, so it can't be there from before.
  const name = `Corrected ${Date.now()}`;
  await desk('cards', { id: String(card!.id), name, price: '4321.5' });
  await page.evaluate(() => device.change({ appState: 'background' }));
  // Moves the clock by ten minutes and one second while the app is in the background; the return
  // comes after that.
  await page.clock.fastForward('10:01');
  await page.evaluate(() => device.change({ appState: 'active' }));

  const shown = () =>
    page.evaluate(async (id) => {
      const reader = await (await catalog<Db>('db')).getReaderDb();
      return reader.first(
        'SELECT name, tcgp_market AS price FROM items JOIN values_summary ON item_id = id WHERE id = ?',
        [id],
      );
    }, card!.id);
  // Name and price lie in two tables, and the correction has to reach both. The price was sent as
  // text and must come back as a number.
  await expect.poll(shown).toEqual({ name, price: 4321.5 });
});
