// A catalogue whose file broke on the device.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, inject, test } from 'vitest';
import { launchWithProfile } from '../support/browser';

type Db = typeof import('@app/lib/catalog/db');
type KeyValue = typeof import('@platform/keyValue');
type Status = typeof import('@app/lib/catalog/status');

test('a broken catalogue gives way to a new one, under the running app and at its start', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'varnelle-repair-'));
  const browser = await launchWithProfile(folder);
  const page = await browser.newPage();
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
      await getReaderDb();
      await writer.script(`
        INSERT INTO items (id, category_id, name) VALUES (1, 3, 'Pikachu');
        PRAGMA writable_schema = ON;
        UPDATE sqlite_schema SET rootpage = 9999 WHERE name = 'sync_state';
        PRAGMA writable_schema = RESET;`);
    });
  /** What is left of the category, and of its cards. */
  const look = () =>
    page.evaluate(async () => {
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
      const failures = [1, 2].map(() => readSyncState(writer, 3, 'bootstrap').catch(recoverCorruptCatalog));
      await Promise.all(failures);
    });
    expect(await look()).toEqual(nothing);

    await damage();
    await open();
    expect(await look()).toEqual(nothing);
  } finally {
    await browser.close();
    await rm(folder, { recursive: true, force: true });
  }
});
