/*
 * Drives fetchPriceHistory and peekPriceHistory through the real request and storage code, with
 * the global fetch, the key-value store and the error log replaced. A test queues its answers
 * first, and each request uses up one of them. The module keeps its state between tests, so it is
 * cleared before each one and the clock is set to a fixed time.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

import { setNetworkOnline } from '@app/lib/network/flag';
import { recordErrorOnce } from '@app/utils/logs';
import { keyValueStore } from '@platform/keyValue';
import {
  clearPriceHistoryMemoryCache,
  fetchPriceHistory,
  LKG_KEY_PREFIX,
  peekPriceHistory,
  serverReportsOldest,
} from './index';

const ask = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', ask);

const POINTS = [{ time: '2026-05-01 00:00:00+00', tcgp_market: 4 }];
/**
 * Fields given here override the defaults. One that is undefined is dropped by the JSON, which is
 * how a test leaves oldestTime out.
 */
const answer = (fields = {}, status = 200) =>
  ask.mockImplementationOnce(async () =>
    Response.json({ success: true, dataPoints: POINTS, oldestTime: null, ...fields }, { status }),
  );
const sent = (call: number) => {
  const { body, headers } = ask.mock.calls[call]![1]!;
  return { body: JSON.parse(body as string), region: (headers as Record<string, string>)['x-region'] };
};

beforeEach(() => {
  // Date.now moves only when a test advances it, so the age of an entry is exact.
  vi.useFakeTimers({ now: Date.parse('2026-05-04T12:00:00Z') });
  clearPriceHistoryMemoryCache();
  ask.mockReset();
  vi.mocked(recordErrorOnce).mockClear();
  setNetworkOnline(true);
});

test('one series is asked for once in a quarter of an hour, and tells since when it goes', async () => {
  answer();
  const first = fetchPriceHistory(1, '30d', 'h', { company: 'psa', grade: '10' });
  expect(fetchPriceHistory(1, '30d', 'h', { company: 'psa', grade: '10' })).toBe(first);
  expect(await first).toMatchObject({ points: POINTS, stale: false, oldestTime: null });
  expect(serverReportsOldest()).toBe(true);
  expect(sent(0).body).toEqual({
    itemId: 1,
    timeframe: '30d',
    variantCode: 'h',
    source: 'graded',
    gradingCompany: 'psa',
    grade: '10',
    withOldest: true,
  });
  // An entry must be younger than 900,000 ms to be reused, so at exactly that age the series is
  // asked for again.
  vi.advanceTimersByTime(900_000);
  answer({ oldestTime: undefined });
  expect(await fetchPriceHistory(1, '30d', 'h', { company: 'psa', grade: '10' })).not.toHaveProperty(
    'oldestTime',
  );
  expect(serverReportsOldest()).toBe(false);
});

test('without an answer the last good one stands in, also after a restart, and the next call asks again', async () => {
  answer();
  await fetchPriceHistory(2, '7d');
  // Stands for a restart: pending answers are written to the store before memory is emptied, so
  // the copy below has to come from the store.
  clearPriceHistoryMemoryCache();
  expect(peekPriceHistory(2, '7d')).toBeUndefined();
  ask.mockRejectedValueOnce(new TypeError('no network'));
  expect(await fetchPriceHistory(2, '7d')).toMatchObject({ points: POINTS, stale: true });
  // The stale answer isn't kept in memory. The copy shows despite the network flag because the
  // last call failed.
  expect(peekPriceHistory(2, '7d')).toMatchObject({ stale: true });
  // Points that are no list are read as an empty one, so this counts as a good answer and replaces
  // the stored copy.
  answer({ dataPoints: 'none' });
  expect(await fetchPriceHistory(2, '7d')).toMatchObject({ points: [], stale: false });
  expect(recordErrorOnce).not.toHaveBeenCalled();
});

test('a gateway that is down is tried once without its region; what is the app’s fault is reported', async () => {
  // Two answers are needed, since a 503 is retried once. The 429 below isn't, so one is enough
  // there.
  answer({}, 503);
  answer({}, 503);
  await expect(fetchPriceHistory(3, 'max')).rejects.toThrow('get-price-history failed (503)');
  expect([sent(0).region, sent(1).region]).toEqual(['us-west-1', undefined]);
  answer({}, 429);
  await expect(fetchPriceHistory(3, 'max')).rejects.toThrow();
  expect(recordErrorOnce).not.toHaveBeenCalled();
  // The status is 200, so the error is neither a busy nor an unreachable service and gets
  // recorded.
  answer({ success: false });
  await expect(fetchPriceHistory(3, 'max')).rejects.toThrow('get-price-history: malformed answer');
  expect(recordErrorOnce).toHaveBeenCalledTimes(1);
});

test('the device keeps sixty histories, those of last use', async () => {
  // Each answer is written under its own key, and the sixty-first write pushes out the oldest,
  // that of item 1.
  for (let item = 1; item <= 61; item++) {
    answer();
    await fetchPriceHistory(item, '3m');
  }
  clearPriceHistoryMemoryCache();
  const kept = keyValueStore()
    .keys(LKG_KEY_PREFIX)
    .map((key) => key.slice(LKG_KEY_PREFIX.length));
  expect(kept).toHaveLength(60);
  expect(kept).not.toContain('1:3m:any');
});
