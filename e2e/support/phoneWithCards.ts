// Prepares a phone with given cards, on which the first run is completed.
import type { Page } from 'playwright-core';

type Db = typeof import('@app/lib/catalog/db');
type KeyValue = typeof import('@platform/keyValue');
type Schema = typeof import('@app/lib/catalog/db/schema');
type Status = typeof import('@app/lib/catalog/status');

/** Opens a page that has the app's modules but not the app, and fills its catalogue by SQL. */
export async function openCatalogue(page: Page, address: string, content: string): Promise<void> {
  await page.goto(`${address}/e2e/page/`);
  await page.evaluate(async (content) => {
    await (await platform<KeyValue>('keyValue')).loadKeyValues();
    const writer = await (await catalog<Db>('db')).getWriterDb();
    await writer.script(content);
  }, content);
}

/** Fills the catalogue by SQL and the collection with one copy of each of the first `owned` items. */
export async function prepareCards(page: Page, address: string, content: string, owned = 0): Promise<void> {
  // Blocks the downloads, which would replace these cards.
  await page.context().route('**/data-files/**', (route) => route.abort());
  await openCatalogue(page, address, content);
  await page.evaluate(async (owned) => {
    const { db, fill } = await collection();
    fill('somebody', owned);
    // Without an owner, the copies aren't removed when nobody is signed in.
    db.write((database) => void database.run('UPDATE sync_state SET owner_user_id = NULL'));
    const { SCHEMA_VERSION } = await catalog<Schema>('db/schema');
    const { markBootstrapped } = await catalog<Status>('status');
    for (const category of [3, 85, 1001] as const) markBootstrapped(category, SCHEMA_VERSION);
    (await platform<KeyValue>('keyValue')).keyValueStore().set('onboarding.v4Done', '1');
  }, owned);
}
