// What the app remembers of its user, from one start to the next.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { crashBrowser, launch, launchWithProfile, PHONE } from '../support/browser';

type KeyValue = typeof import('@platform/keyValue');

const address = inject('address');
const SETTINGS = 'persist:root';

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser.close());

/** Stores settings from another page, before the app starts for the first time. */
async function store(context: BrowserContext, settings: string) {
  // This page lies on the same origin as the app, so both share one IndexedDB, but it doesn't
  // start the app, which could write settings of its own.
  const page = await context.newPage();
  await page.goto(`${address}/e2e/page/`);
  await page.evaluate(
    async ([key, settings]) => {
      const { keyValueStore, loadKeyValues } = await platform<KeyValue>('keyValue');
      await loadKeyValues();
      keyValueStore().set(key, settings);
    },
    [SETTINGS, settings] as const,
  );
  // Setting a value doesn't show that it has reached the disk. Closing the page sooner could lose
  // the settings before the app ever sees them.
  await expect.poll(() => onDisk(page)).toBe(settings);
  await page.close();
}

/** The settings as they are stored. The app itself may have newer ones in memory. */
const onDisk = (page: Page) =>
  page.evaluate(
    (key) =>
      new Promise<string>((resolve) => {
        // Reads the database directly, past the key-value store and what it holds in memory. A
        // missing entry gives the text "undefined", so a poll just goes on. Closing right after
        // the request is fine, because IndexedDB lets a running transaction finish first.
        const opening = indexedDB.open('keyValues');
        opening.onsuccess = () => {
          const reading = opening.result.transaction('smallValues').objectStore('smallValues').get(key);
          reading.onsuccess = () => resolve(String(reading.result));
          opening.result.close();
        };
      }),
    `default/${SETTINGS}`,
  );

/**
 * The comma belongs to the pattern: without it a count of 1 would also be found in 12.
 */
const expectStarts = (page: Page, count: number) =>
  expect.poll(() => onDisk(page)).toContain(`"startupCount":${count},`);

async function start(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(address);
  await page.waitForSelector('#splash', { state: 'detached' });
  return page;
}

test('the dark look that was chosen stands from the first moment of a start', async () => {
  const context = await browser.newContext({ ...PHONE, colorScheme: 'light' });
  // The device asks for a light look and the stored choice for a dark one, so a dark page can come
  // from the stored choice alone.
  await store(context, JSON.stringify({ themeReducer: { isDark: true, useSystemSettings: false } }));
  await (await start(context)).close();

  const page = await context.newPage();
  // Runs before the page's own scripts and notes the background colour in each frame from then on.
  // The body may not exist yet at first. The set keeps each colour once, so a single entry at the
  // end means that no other look was seen in between.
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
  // The JSON breaks off, so its count of 7 is lost and the starts are counted from 1, not 8. The
  // second start must reach 2, which shows that the first one's settings were stored and could be
  // read.
  await store(context, '{"loginReducer":{"startupCount":7');
  for (const count of [1, 2]) {
    const page = await start(context);
    await expectStarts(page, count);
    await page.close();
  }
  await context.close();
});

test('what was changed is kept when the app dies', async () => {
  const profile = await mkdtemp(join(tmpdir(), 'varnelle-settings-'));
  const first = await launchWithProfile(profile);
  const page = await start(first);
  // The crash may come only after the count is on the disk, as the test is about what has been
  // written by then.
  await expectStarts(page, 1);
  await crashBrowser(first);

  const second = await launchWithProfile(profile);
  // Looks at the profile without starting the app, since a start would raise the count to 2.
  const beside = await second.newPage();
  await beside.goto(`${address}/e2e/page/`);
  expect(await onDisk(beside)).toContain('"startupCount":1,');
  await second.close();
  await rm(profile, { recursive: true });
});
