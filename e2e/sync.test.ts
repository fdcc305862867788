// Two phones of one account, with seeds that have found something before: `npm run sync-test` tries others.
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { launch } from './browser';
import { startOwnServer } from './product';
import { trySync } from './sync/trial';

let browser: Browser;
let server: Awaited<ReturnType<typeof startOwnServer>>;

beforeAll(async () => {
  [browser, server] = await Promise.all([launch(), startOwnServer(inject('program'))]);
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

// Seconds, but on a busy machine the pages that die take long to come back.
test.each([1])(
  'two devices stay level, and lose nothing that was saved (seed %i)',
  { timeout: 240_000 },
  async (seed) => {
    const { address } = server;
    expect(await trySync({ address, browser, seed, steps: 60 })).toEqual([]);
  },
);
