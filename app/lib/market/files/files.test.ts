/*
 * Runs the index file store against a stubbed fetch, a fake clock and a locator that the tests
 * steer, then checks the two validators directly. The locator reads two variables at each call, so
 * a test changes what is listed by assigning to them. A second store with the same key prefix
 * plays the app after a restart. Responses are queued one by one where the number of requests
 * matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';

// Vitest lifts these mocks above the imports, so the store already gets the replacements when it
// loads.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

import { recordErrorOnce } from '@app/utils/logs';
import { createIndexFileStore, INDEX_TTL_MS, type IndexFileLocator } from './store';
import { validateMarketIndex, validateSetIndex } from './validate';

const answer = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', answer);

const HOUR = 3_600_000;
const START = Date.parse('2026-05-04T12:00:00Z');
let listed = { publicUrl: 'http://cards/a', versionLabel: 'a' };
let relisted: Awaited<ReturnType<IndexFileLocator['afterMissing']>> = null;
const locator: IndexFileLocator = { locate: async () => listed, afterMissing: async () => relisted };
const newStore = () =>
  createIndexFileStore({ type: 'market-index', keyPrefix: 'test.', validate: validateMarketIndex, locator });
const file = (day = '2026-05-04', changes = {}) =>
  Response.json({ categoryId: 3, schemaVersion: 1, series: { singles: [[day, 100]] }, ...changes });
/**
 * Makes a new response each time, since a body can be read only once.
 */
const missing = () => new Response('', { status: 404 });

// The calls recorded by the log mock would otherwise carry over into the test that expects none.
// The listed file isn't reset: after the first test it stays at label b.
beforeEach(() => {
  vi.useFakeTimers({ now: START });
  answer.mockReset();
  vi.mocked(recordErrorOnce).mockClear();
  relisted = null;
});

test('a file is fetched once for all who ask, kept over a restart, and renewed by its label or after half a day', async () => {
  const store = newStore();
  const heard = vi.fn();
  store.subscribe(heard);
  answer.mockResolvedValueOnce(file());
  await Promise.all([store.ensure(3), store.ensure(3)]);
  expect([answer.mock.calls.length, heard.mock.calls.length]).toEqual([1, 1]);

  const restarted = newStore();
  expect(restarted.peek(3)).toEqual(store.peek(3));
  vi.setSystemTime(START + INDEX_TTL_MS - HOUR);
  await restarted.ensure(3);
  expect(answer).toHaveBeenCalledTimes(1);
  // Still within the copy's lifetime, so only the changed label can cause this second request.
  listed = { publicUrl: 'http://cards/b', versionLabel: 'b' };
  answer.mockResolvedValueOnce(file('2026-05-05'));
  expect((await restarted.ensure(3))!.payload.series.singles[0]![0]).toBe('2026-05-05');
  // The copy was renewed an hour before the first lifetime ended, so it is now more than two
  // lifetimes old. The failed request is recorded, and the old copy is still returned.
  vi.setSystemTime(START + 3 * INDEX_TTL_MS);
  answer.mockResolvedValueOnce(new Response('', { status: 500 }));
  expect((await restarted.ensure(3))!.versionLabel).toBe('b');
  expect(recordErrorOnce).toHaveBeenCalledTimes(1);
});

test('without any copy a failure is one, and a file that has moved is looked for once', async () => {
  // A category that the first test never stored, so there is no copy to fall back on.
  const ensure = () => newStore().ensure(85);
  answer.mockImplementation(async () => missing());
  await expect(ensure()).rejects.toMatchObject({ status: 404, missing: true });
  expect(answer).toHaveBeenCalledTimes(1);
  // Here the locator has looked again and found no file listed, which gives null instead of an
  // error.
  relisted = { relisted: null };
  expect(await ensure()).toBeNull();
  expect(recordErrorOnce).not.toHaveBeenCalled();

  // This file says category 3 but was asked for as 85, so it is refused.
  answer.mockImplementation(async () => file());
  await expect(ensure()).rejects.toThrow('invalid market-index payload for category 85');
  answer.mockResolvedValue(new Response('{"categoryId":85,"schemaVer'));
  await expect(ensure()).rejects.toThrow(SyntaxError);

  relisted = { relisted: { publicUrl: 'http://cards/moved', versionLabel: 'c' } };
  // The queued answers go before the standing one: first the 404, then the file at its new
  // address.
  answer.mockResolvedValueOnce(missing()).mockResolvedValueOnce(file('2026-05-04', { categoryId: 85 }));
  expect((await ensure())!.payload.categoryId).toBe(85);
});

test('bad parts of a file are left out, a bad frame refuses it', () => {
  const market = {
    categoryId: 3,
    schemaVersion: 1,
    series: { singles: [] },
    illiquidItemIds: [5, '6', null, 7.5],
  };
  // Only numbers stay among the ids, and an absent sealed series becomes empty, whereas one of the
  // wrong type refuses the whole file.
  expect(validateMarketIndex(market, 3)).toMatchObject({ series: { sealed: [] }, illiquidItemIds: [5, 7.5] });
  expect(validateMarketIndex({ ...market, series: { singles: [], sealed: 'x' } }, 3)).toBeNull();

  const set = { setId: 1, value: 5, pricedCount: 1, cardCount: 2, series: [['2026-05-04', 5]] };
  const sets = { categoryId: 3, schemaVersion: 1, currency: 'USD', sets: [set, { ...set, setId: '2' }] };
  // The set with a text id is dropped. A single day gives the other its start but no change over
  // any window.
  expect(validateSetIndex(sets, 3)!.sets).toEqual([
    {
      ...set,
      startDay: '2026-05-04',
      change: { '7d': null, '30d': null, '3m': null, '6m': null, '1yr': null },
    },
  ]);
  expect(validateSetIndex({ ...sets, currency: 'EUR' }, 3)).toBeNull();
});
