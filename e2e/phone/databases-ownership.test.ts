// One tab at a time owns the data.
import { chromium, type Browser, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { findBrowser } from '../../scripts/browser.mjs';
import { PHONE } from '../support/browser';

type Ownership = typeof import('@platform/ownership');
type Sqlite = typeof import('@platform/sqlite');

declare global {
  var told: string[];
}

const ELSEWHERE = '10.11.12.13';

let browser: Browser;

beforeAll(async () => {
  browser = await chromium.launch({
    executablePath: findBrowser(),
    // Another machine's address, which no browser trusts without HTTPS.
    args: [`--host-resolver-rules=MAP ${ELSEWHERE} 127.0.0.1`],
    // Pages that are left stay in memory for the back button, as on a phone.
    ignoreDefaultArgs: ['--disable-back-forward-cache'],
  });
});

afterAll(() => browser.close());

/** Notes what happens, in order, until the database is open. */
async function start(page: Page): Promise<void> {
  await page.goto(`${inject('address')}/e2e/page/`);
  await page.evaluate(() => {
    globalThis.told = [];
    void (async () => {
      const { ownData } = await platform<Ownership>('ownership');
      await ownData(() => told.push('elsewhere'));
      told.push('owner');
      const { prepareResident } = await platform<Sqlite>('sqlite');
      await prepareResident('user.db');
      told.push('open');
    })().catch((error) => told.push(String(error)));
  });
}

const heard = (page: Page, last: string) =>
  page.waitForFunction((last) => told.at(-1) === last && told, last).then((seen) => seen.jsonValue());

test('a second tab waits for the first to be closed or left, and no other has the files meanwhile', async () => {
  const context = await browser.newContext(PHONE);
  const [first, second, third] = [await context.newPage(), await context.newPage(), await context.newPage()];
  await start(first);
  expect(await heard(first, 'open')).toEqual(['owner', 'open']);
  await start(second);
  expect(await heard(second, 'elsewhere')).toEqual(['elsewhere']);
  await first.close();
  expect(await heard(second, 'open')).toEqual(['elsewhere', 'owner', 'open']);

  await start(third);
  await heard(third, 'elsewhere');
  // The browser keeps the page that is left here in memory, for the back button.
  await second.goto(inject('address').replace('127.0.0.1', 'localhost'));
  expect(await heard(third, 'open')).toEqual(['elsewhere', 'owner', 'open']);
  second.goBack().catch(() => {});
  await second.waitForURL(`${inject('address')}/e2e/page/`);
  // The page has loaded again, since its data in memory was out of date.
  await second.waitForFunction(() => !globalThis.told);
  await context.close();
});

test('an address without HTTPS is told at once that it gets no storage', async () => {
  const page = await browser.newPage();
  await page.goto(`${inject('address').replace('127.0.0.1', ELSEWHERE)}/e2e/page/`);
  const errors = await page.evaluate(async () => {
    const { ownData } = await platform<Ownership>('ownership');
    const { prepareResident } = await platform<Sqlite>('sqlite');
    return [await ownData(() => {}).catch(String), await prepareResident('user.db').catch(String)];
  });
  expect(errors).toEqual([
    expect.stringMatching(/^StorageRefusedError: /),
    expect.stringMatching(/^StorageRefusedError: /),
  ]);
});
