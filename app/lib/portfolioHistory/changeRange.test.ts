import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import type { PricePoint } from '@app/lib/market/chart';
import { changeSlice, isAheadOfPrices } from './changeRange';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

test('the change since yesterday is told until the next day’s value should long have come', () => {
  const midnight = new Date(2026, 2, 5).getTime();
  const series = [
    { timestamp: midnight - 86_400_000, value: 1 },
    { timestamp: midnight, value: 80 },
  ];
  const valuesAt = (now: number, range: '1d' | '7d' = '1d') =>
    changeSlice(series, range, 100, now).map(({ value }) => value);
  const last = Date.UTC(2026, 2, 7, 13);
  expect([valuesAt(last), valuesAt(last + 1), valuesAt(last + 1, '7d')]).toEqual([
    [80, 100],
    [],
    [1, 80, 100],
  ]);
  expect(changeSlice([], '1d', 100, midnight)).toEqual([]);
});

test('since yesterday is since the last day that is over, of which a new collection has none', () => {
  const now = Date.UTC(2026, 2, 5, 12);
  const [yesterday, today] = [4, 5].map((day) => ({
    timestamp: new Date(2026, 2, day).getTime(),
    value: day,
  }));
  const from = (...series: PricePoint[]) => changeSlice(series, '1d', 100, now)[0]!.value;
  expect([from(yesterday!, today!), from(today!)]).toEqual([4, 5]);
});

test.each([
  ['2026-03-04T06:59Z', '2026-03-04', true],
  ['2026-03-04T07:00Z', '2026-03-04', false],
  ['2026-03-04T07:00Z', '2026-03-05', true],
  ['2026-03-05T07:00Z', '2026-03-05', false],
  [null, '2026-03-05', false],
])('with prices from %s, a history up to %s is ahead of them: %s', (checked, day, isAhead) => {
  const amounts = { categoryId: 3, cardsUsd: 1, sealedUsd: 0, cards: 1, sealed: 0, unpriced: 0 } as const;
  const history = { points: [{ day, ...amounts }], fetchedAt: '2026-03-05T12:00:00.000Z' };
  expect(isAheadOfPrices(history, checked === null ? null : Date.parse(checked))).toBe(isAhead);
});
