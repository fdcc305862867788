/*
 * Checks the arithmetic behind the market figures with fixed inputs: the rounding of price bands,
 * ranks with ties, the high, low and peak of a series, and the choice of new sets. The functions
 * are called directly with small literals, cast to the full types where only a few fields matter.
 * Dates are measured from one fixed moment, so the results don't depend on the day of the run.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import type { CatalogSet } from '@app/lib/catalog/queries';
import type { DisplayCurrency } from '@app/lib/currency';
import { bandDisplayBounds } from './MarketMovers/bands';
import { selectNewReleases } from './MarketMovers/newReleases';
import { fromPeak, rankBy, windowRange } from './SetIndex/setStats';

const NOW = Date.parse('2026-05-04T12:00:00Z');

test('price bands have round bounds in the user’s currency, and dollars where it has no rate', () => {
  const at = (rate?: number) => ({ code: 'EUR', symbol: '€', rate }) as DisplayCurrency;
  // 50 × 0.79 = 39.5 and 250 × 0.79 = 197.5, which round to 40 and 200.
  expect(bandDisplayBounds('50to250', at(0.79))).toEqual({ min: 40, max: 200, converted: true });
  // 50 × 150 is 7500 and stays as it is, while 250 × 150 = 37,500 becomes 38,000.
  expect(bandDisplayBounds('50to250', at(150))).toEqual({ min: 7500, max: 38_000, converted: true });
  expect(bandDisplayBounds('50to250', at())).toEqual({ min: 50, max: 250, converted: false });
});

test('sets of the same value share a rank, and one without a value has none', () => {
  const sets = [10, 8, 8, 5, null].map((value, at) => ({ setId: at + 1, value }));
  const ranks = sets.map(({ setId }) => rankBy(sets, setId, ({ value }) => value));
  // After the two 8s on rank 2 the 5 takes rank 4, not 3. The set without a value gets null
  // instead of a last place and isn't part of the total of 4 either.
  expect(ranks.map((found) => found && found.rank)).toEqual([1, 2, 2, 4, null]);
  expect(ranks[0]!.total).toBe(4);
});

test('of equal values the later day is the high, and the peak may lie before the window', () => {
  const series: [string, number][] = [
    ['2026-03-01', 20],
    ['2026-05-01', 10],
    ['2026-05-02', 8],
    ['2026-05-03', 10],
  ];
  // The 20 of March lies outside the seven days, so the high is 10, reached on both 1 and 3 May.
  expect(windowRange(series, 7, NOW)).toEqual({
    high: { day: '2026-05-03', value: 10 },
    low: { day: '2026-05-02', value: 8 },
  });
  expect(fromPeak(series)).toEqual({ pct: -50, peak: { day: '2026-03-01', value: 20 } });
});

test('new sets are told from their first price, the latest first; what comes out tomorrow is none yet', () => {
  const set = (id: number, releaseDate: string) => ({ id, releaseDate }) as CatalogSet;
  const index = (setId: number, ...series: [string, number][]) => ({ setId, value: 9, series, change: {} });
  const payload = {
    sets: [
      index(1, ['2026-03-01', 4], ['2026-04-02', 5], ['2026-05-03', 10]),
      index(2, ['2026-04-20', 4], ['2026-05-03', 3]),
      index(3, ['2026-05-03', 4], ['2026-05-04', 3]),
    ],
    sealedSets: [],
  } as unknown as Parameters<typeof selectNewReleases>[1];
  // Set 3 comes out on the day after NOW, and set 4 has no prices in the payload. Set 1 is
  // measured from the 5 on the day after its release, not from the 4 before it, so 10 is a rise of
  // 100 %.
  const sets = [set(1, '2026-04-01'), set(2, '2026-04-03'), set(3, '2026-05-05'), set(4, '2026-01-01')];
  expect(
    selectNewReleases(sets, payload, 'cards', NOW).map((found) => [
      found.set.id,
      found.changePct,
      found.trackedFrom,
    ]),
  ).toEqual([
    [2, -25, '2026-04-20'],
    [1, 100, null],
  ]);
});
