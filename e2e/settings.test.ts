// What the app remembers of its user, from one start to the next.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { crashBrowser, launch, launchWithProfile, PHONE } from './browser';

/**
 * Runs the app in a real browser and checks which settings outlive a start: the chosen theme, and
 * a count of starts after unreadable settings and after a crash. Each test has a browser context
 * or profile of its own, and all pages within it share one storage. The stored text is reached
 * through a second page of the same origin that loads the key-value module without the app, so it
 * can be written before the first start and read without causing another.
 */
type KeyValue = typeof import('@platform/keyValue');

const address = inject('address');
const SETTINGS = 'persist:root';

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser.close());

/** Lets the page beside the app read or change what is stored. */
async function besideTheApp<Result>(
  context: BrowserContext,
  task: (page: Page) => Promise<Result>,
): Promise<Result> {
  const page = await context.newPage();
  await page.goto(`${address}/e2e/page/`);
  // Both tasks use the store without waiting for it, so its values are loaded before the task
  // runs.
  await page.evaluate(async () => (await platform<KeyValue>('keyValue')).loadKeyValues());
  const result = await task(page);
  await page.close();
  return result;
}

const store = (context: BrowserContext, settings: string) =>
  besideTheApp(context, (page) =>
    page.evaluate(
      async ([key, settings]) => {
        (await platform<KeyValue>('keyValue')).keyValueStore().set(key, settings);
        // Nothing here tells when the value has been written, and besideTheApp closes the page
        // right after the task, so the page stays for another 200 ms.
        await new Promise((resolve) => setTimeout(resolve, 200));
      },
      [SETTINGS, settings] as const,
    ),
  );

/**
 * A missing key gives null in spite of the declared type, and reading loginReducer from it then
 * throws.
 */
const stored = (context: BrowserContext): Promise<{ loginReducer: { startupCount: number } }> =>
  besideTheApp(context, (page) =>
    page.evaluate(
      async (key) =>
        JSON.parse((await platform<KeyValue>('keyValue')).keyValueStore().getText(key) ?? 'null'),
      SETTINGS,
    ),
  );

async function start(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(address);
  await page.waitForSelector('#splash', { state: 'detached' });
  return page;
}

test('the dark look that was chosen stands from the first moment of a start', async () => {
  // The system asks for light, so a dark page can only come from the stored choice.
  const context = await browser.newContext({ ...PHONE, colorScheme: 'light' });
  await store(context, JSON.stringify({ themeReducer: { isDark: true, useSystemSettings: false } }));
  await (await start(context)).close();

  const page = await context.newPage();
  // Runs before the page's own scripts and looks at the background once a frame. A light flash
  // would add a second colour to the set and fail the comparison.
  await page.addInitScript(() => {
    const seen = new Set<string>();
    Object.assign(globalThis, { seen });
    const look = () => {
      if (document.body) seen.add(getComputedStyle(document.body).backgroundColor);
      requestAnimationFrame(look);
    };
    look();
  });
  await page.goto(address);
  await page.waitForSelector('#splash', { state: 'detached' });
  expect(await page.evaluate(() => [...(globalThis as unknown as { seen: Set<string> }).seen])).toEqual([
    'rgb(48, 48, 48)',
  ]);
  await context.close();
});

test('settings that cannot be read keep nobody out, and new ones are kept', async () => {
  const context = await browser.newContext(PHONE);
  // The text breaks off, so it can't be parsed. Two starts from nothing give 2, where a rescued 7
  // would have become 9.
  await store(context, '{"loginReducer":{"startupCount":7');
  await (await start(context)).close();
  await (await start(context)).close();
  expect((await stored(context)).loginReducer.startupCount).toBe(2);
  await context.close();
});

test('what was changed is kept when the app dies', async () => {
  const profile = await mkdtemp(join(tmpdir(), 'varnelle-settings-'));
  const first = await launchWithProfile(profile);
  const page = await start(first);
  // The crash may only come once the settings are in the database. An answer of false makes
  // Playwright ask again.
  await page.waitForFunction(
    (key) =>
      new Promise((resolve) => {
        const opening = indexedDB.open('keyValues');
        opening.onsuccess = () => {
          const reading = opening.result.transaction('smallValues').objectStore('smallValues').get(key);
          reading.onsuccess = () => resolve(reading.result !== undefined);
          // Closing lets the running read finish first, and leaves no open connection behind for
          // each try.
          opening.result.close();
        };
      }),
    `default/${SETTINGS}`,
  );
  await crashBrowser(first);

  const second = await launchWithProfile(profile);
  // The app itself isn't started in the second browser, so the count is still that of the first.
  expect((await stored(second)).loginReducer.startupCount).toBe(1);
  await second.close();
  await rm(profile, { recursive: true });
});
