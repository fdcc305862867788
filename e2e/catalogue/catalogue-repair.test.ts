// A catalogue whose file broke on the device.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, inject, test } from 'vitest';
import { launchWithProfile } from '../support/browser';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

type Db = typeof import('@app/lib/catalog/db');
type KeyValue = typeof import('@platform/keyValue');
type Status = typeof import('@app/lib/catalog/status');

const CARDS = `
  INSERT INTO sets (id, category_id, name, active) VALUES (1, 3, 'Tidepool', 1);
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, active)
    VALUES (1, 3, 1, 'Pikachu', '1', 1, '["n"]', 1);`;

const phones = phonesForThisFile();

test('a catalogue that the browser has thrown away is fetched again, and not taken for an empty one', async () => {
  const page = await phones.open();
  const address = inject('address');
  await prepareCards(page, address, CARDS);
  await page.goto(address);
  await page.getByRole('tab', { name: 'Search' }).tap();
  const search = page.getByRole('searchbox');
  await search.fill('pika');
  // Proves that the catalogue was readable before its files go, so that what follows can only come
  // from the loss.
  await page.getByText('Pikachu').first().waitFor();

  // Private windows delete a page's files after a while without use, and leave empty folders.
  const browser = await page.context().newCDPSession(page);
  // Clears the file systems and leaves the page's other storage alone, so what the app has noted
  // elsewhere outlives the catalogue.
  await browser.send('Storage.clearDataForOrigin', { origin: address, storageTypes: 'file_systems' });
  await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    const folder = await root.getDirectoryHandle('.databases', { create: true });
    await folder.getDirectoryHandle('.opaque', { create: true });
  });
  // One more letter makes the app ask the catalogue again. An empty list would be the wrong answer
  // here; the screen that fetches the cards has to come.
  await search.fill('pikac');
  await page.getByRole('heading', { name: 'Getting your cards' }).waitFor();
});

test('a broken catalogue gives way to a new one, under the running app and at its start', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-repair-'));
  const browser = await launchWithProfile(folder);
  const page = await browser.newPage();
  // Also serves as a restart: loading the page again begins with fresh modules, while the files in
  // the profile stay.
  const open = async () => {
    await page.goto(`${inject('address')}/e2e/page/`);
    await page.evaluate(async () => (await platform<KeyValue>('keyValue')).loadKeyValues());
  };
  /** Marks the category as installed, and makes one table begin where the file has long ended. */
  const damage = () =>
    page.evaluate(async () => {
      (await catalog<Status>('status')).markBootstrapped(3, 6);
      const { getReaderDb, getWriterDb } = await catalog<Db>('db');
      const writer = await getWriterDb();
      // The result isn't needed. The call opens the reader as well, so that both connections are
      // there when the file breaks.
      await getReaderDb();
      // SQLite lets the schema table be edited only while writable_schema is on. RESET switches it
      // off and loads the schema again, so this connection meets page 9999 too. The card goes in
      // first, so that its absence later shows that the file was replaced.
      await writer.script(`
        INSERT INTO items (id, category_id, name) VALUES (1, 3, 'Pikachu');
        PRAGMA writable_schema = ON;
        UPDATE sqlite_schema SET rootpage = 9999 WHERE name = 'sync_state';
        PRAGMA writable_schema = RESET;`);
    });
  /** Whether the category still counts as installed, and which of its cards are left. */
  const look = () =>
    page.evaluate(async () => {
      // Asks sync_state, the very table that was damaged, so on the broken file this would fail
      // instead of returning null.
      const { getReaderDb, readSyncState } = await catalog<Db>('db');
      const reader = await getReaderDb();
      return {
        isReady: (await catalog<Status>('status')).isCategoryReady(3),
        cards: await reader.all('SELECT * FROM items'),
        cursor: await readSyncState(reader, 3, 'bootstrap'),
      };
    });

  const nothing = { isReady: false, cards: [], cursor: null };
  try {
    await open();
    await damage();
    await page.evaluate(async () => {
      const { getWriterDb, readSyncState, recoverCorruptCatalog } = await catalog<Db>('db');
      const writer = await getWriterDb();
      // Two reads fail on the same damage and both call for the recovery. It has to cope with a
      // second call and still leave one usable catalogue.
      const failures = [1, 2].map(() => readSyncState(writer, 3, 'bootstrap').catch(recoverCorruptCatalog));
      await Promise.all(failures);
    });
    expect(await look()).toEqual(nothing);

    // The same damage once more, but this time nobody calls the recovery: loading the page and
    // opening the catalogue has to be enough.
    await damage();
    await open();
    expect(await look()).toEqual(nothing);
  } finally {
    // Runs even if an expectation failed. The browser goes first, because it still uses the folder
    // that is removed next.
    await browser.close();
    await rm(folder, { recursive: true, force: true });
  }
});
