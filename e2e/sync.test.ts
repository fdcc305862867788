// Two phones of one account, for as long as a test may take: `npm run sync-test` tries them for longer.
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { launch } from './browser';
import { startOwnServer } from './product';
import { SEEDS } from './sync/seeds';
import { trySync } from './sync/trial';

let browser: Browser;
let server: Awaited<ReturnType<typeof startOwnServer>>;

beforeAll(async () => {
  [browser, server] = await Promise.all([launch(), startOwnServer(inject('program'))]);
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

test('two devices stay level, and lose nothing that was saved', { timeout: 240_000 }, async () => {
  const { address } = server;
  expect(await trySync({ ...SEEDS[0], address, browser })).toEqual([]);
});
