// A short run of two phones with one account. `npm run sync-test` tries more of them.
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launch } from '../support/browser';
import { ownServer } from '../support/ownServer';
import { SEEDS } from './seeds';
import { trySync } from './trial';

const address = await ownServer();

let browser: Browser;
beforeAll(async () => void (browser = await launch()));
afterAll(() => browser.close());

test('two devices stay level, and lose nothing that was saved', { timeout: 480_000 }, async () => {
  expect(await trySync({ ...SEEDS[0], address, browser })).toEqual([]);
});
