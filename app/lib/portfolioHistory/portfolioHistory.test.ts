/*
 * Follows one history through the memory cache, the device's store and the mocked backend. Time is
 * passed in as `now`, so the tests step past the quarter of an hour without waiting. `answer` and
 * `fail` each queue one reply, which has to be in place before the fetch that uses it. The cache
 * and the store outlive a test and are therefore cleared before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { invokeFunction } from '@app/lib/functions';
import { recordErrorOnce } from '@app/utils/logs';
import { keyValueStore } from '@platform/keyValue';
import { clearPortfolioHistory, fetchPortfolioHistory, LKG_KEY_PREFIX, peekPortfolioHistory } from './index';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/lib/functions', () => ({ invokeFunction: vi.fn() }));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

const MINUTE = 60_000;
const POINT = {
  day: '2026-02-28',
  categoryId: 3,
  cardsUsd: 1,
  sealedUsd: 0,
  cards: 1,
  sealed: 0,
  unpriced: 0,
};
/**
 * `changes` replaces fields of the whole reply, `point` those of its single point.
 */
const answer = (changes = {}, point = {}) =>
  vi.mocked(invokeFunction).mockResolvedValueOnce({
    ok: true,
    data: { userId: 'ann', truncated: false, points: [{ ...POINT, ...point }], ...changes },
  });
const fail = () =>
  vi
    .mocked(invokeFunction)
    .mockResolvedValueOnce({ ok: false, code: 'network', status: 0, retryAfter: null });
const fetchAt = (now: number) => fetchPortfolioHistory('ann', '30d', null, now);
const kept = () => keyValueStore().keys(LKG_KEY_PREFIX);

beforeEach(() => {
  clearPortfolioHistory();
  // A reset also drops queued replies that a test left unused, which would otherwise answer the
  // next one.
  vi.mocked(invokeFunction).mockReset();
  vi.mocked(recordErrorOnce).mockReset();
});

test('asks once in a quarter of an hour, and falls back on the last good answer', async () => {
  answer();
  const [one, two] = [fetchAt(0), fetchAt(1000)];
  expect(await one).toEqual({ points: [POINT], fetchedAt: '1970-01-01T00:00:00.000Z', stale: false });
  // The very same object, since both calls got one promise.
  expect(await two).toBe(await one);
  await fetchAt(10 * MINUTE);
  expect(vi.mocked(invokeFunction).mock.calls).toEqual([
    ['get-portfolio-history', { timeframe: '30d' }, { timeoutMs: 12_000 }],
  ]);

  fail();
  // Sixteen minutes are past the limit, so this asks again, fails and gets the stored copy. A
  // stale result isn't cached, which is why the next fetch at the same minute reaches the backend.
  expect(await fetchAt(16 * MINUTE)).toMatchObject({ points: [POINT], stale: true });
  answer({}, { cards: 2 });
  expect(await fetchAt(16 * MINUTE)).toMatchObject({ points: [{ cards: 2 }], stale: false });
  // The entry from minute 16 is 44 minutes old by now, so this comes from the store.
  expect(peekPortfolioHistory('ann', '30d', null, 60 * MINUTE)).toMatchObject({
    points: [{ cards: 2 }],
    stale: false,
  });
  expect(peekPortfolioHistory('ben', '30d', null)).toBeUndefined();

  fail();
  // List 7 has a key of its own: the copy kept for the whole collection doesn't stand in for it.
  await expect(fetchPortfolioHistory('ann', '30d', '7')).rejects.toThrow('portfolio history failed');
});

// In each row the request itself succeeds and the content is at fault. 2026-02-30 has the right
// form, but no date reads back as that day.
test.each([
  ['for another user', { userId: 'ben' }, {}],
  ['of a day that never was', {}, { day: '2026-02-30' }],
  ['of half a category', {}, { categoryId: 3.5 }],
  ['without points', { points: null }, {}],
])('refuses an answer %s', async (_, changes, point) => {
  answer(changes, point);
  await expect(fetchAt(0)).rejects.toMatchObject({ name: 'PortfolioHistoryError', code: 'failed' });
  expect(recordErrorOnce).toHaveBeenCalledTimes(1);
  expect(kept()).toEqual([]);
});

test('what was asked before everything is forgotten doesn’t come back', async () => {
  answer();
  const running = fetchAt(0);
  clearPortfolioHistory();
  // The caller who was already waiting gets the answer; it just leaves no trace in the store.
  expect(await running).toMatchObject({ stale: false });
  expect(kept()).toEqual([]);
  answer();
  await fetchAt(1);
  expect(invokeFunction).toHaveBeenCalledTimes(2);
});
