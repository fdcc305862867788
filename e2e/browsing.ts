// A phone past its first run, with a few cards of the test's own.
import type { Browser, Page } from 'playwright-core';
import { inject } from 'vitest';
import { PHONE } from './browser';

type Db = typeof import('@app/lib/catalog/db');
type KeyValue = typeof import('@platform/keyValue');
type Schema = typeof import('@app/lib/catalog/schema');
type Status = typeof import('@app/lib/catalog/status');

/** Opens the app over what the SQL puts into the catalogue; the settings are those that an earlier run has stored. */
export async function openOverCards(browser: Browser, content: string, settings: object = {}): Promise<Page> {
  const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block' });
  // Real cards would take the place of these.
  await context.route('**/data-files/**', (route) => route.abort());
  const page = await context.newPage();
  await page.goto(`${inject('address')}/e2e/page/`);
  await page.evaluate(
    async ([content, settings]) => {
      const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      const writer = await (await catalog<Db>('db')).getWriterDb();
      await writer.script(content);
      const { SCHEMA_VERSION } = await catalog<Schema>('schema');
      const { markBootstrapped } = await catalog<Status>('status');
      for (const category of [3, 85, 1001] as const) markBootstrapped(category, SCHEMA_VERSION);
      keyValueStore().set('onboarding.v4Done', '1');
      keyValueStore().set('persist:root', settings);
      // Stored at the end of the step.
      await new Promise((resolve) => setTimeout(resolve, 200));
    },
    [content, JSON.stringify(settings)] as const,
  );
  await page.goto(inject('address'));
  await page.getByRole('tab', { name: 'Search' }).tap();
  return page;
}
