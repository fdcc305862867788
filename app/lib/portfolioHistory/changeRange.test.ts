/*
 * Checks which points changeSlice returns on either side of the moment when the newest daily value
 * grows too old.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { changeSlice } from './changeRange';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

test('the change since yesterday is told until the next day’s value should long have come', () => {
  const midnight = new Date(2026, 2, 5).getTime();
  const series = [
    { timestamp: midnight - 86_400_000, value: 1 },
    { timestamp: midnight, value: 80 },
  ];
  const valuesAt = (now: number, range: '1d' | '7d' = '1d') =>
    changeSlice(series, range, 100, now).map(({ value }) => value);
  // The last millisecond that still passes: 30 hours after the value following 5 March was due.
  // Only "1d" goes empty after it.
  const last = Date.UTC(2026, 2, 7, 13);
  expect([valuesAt(last), valuesAt(last + 1), valuesAt(last + 1, '7d')]).toEqual([
    [80, 100],
    [],
    [1, 80, 100],
  ]);
  expect(changeSlice([], '1d', 100, midnight)).toEqual([]);
});
