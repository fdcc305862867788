/*
 * Pins down the arithmetic behind the market screens with small inputs whose results can be worked
 * out by hand: chart lines and axes first, then index changes and blends, then movers and breadth.
 * Inputs mostly sit right at a limit, so a changed threshold or rounding shows up as a failure.
 * Ages of days are counted back from one fixed moment, `NOW`, and never from the real clock. The
 * only state that tests change is the process's time zone, which is put back after each.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import '@app/testing/browser';

// Vitest lifts this call above the imports, so modules imported further down get the replacement
// too. The factory imports it dynamically because it may run before static imports are ready.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import {
  anchorSeriesToNow,
  axisDateLabels,
  bracketIndex,
  DAY_MS,
  downsampleLinePoints,
  fallbackTimeframe,
  gradedHistoryRequest,
  lineToNow,
  marketSeries,
  monotoneTangents,
  nearestIndex,
  parseTime,
  roundedPercentChange,
  smoothLine,
} from './chart';
import {
  availableProducts,
  blendChange,
  blendSeries,
  changePct,
  formatPct,
  rankSetMovers,
  sliceSince,
  vsMarketPp,
  windowChangePct,
  type IndexSeries,
  type SetIndexEntry,
} from './indexes';
import {
  classifyMove,
  computeBreadth,
  rankMovers,
  rankMoversByValue,
  rankRarityBreadth,
  toMoverItem,
} from './movers';

/**
 * Months count from 0, so this is noon UTC on 10 May 2024. `day` gives midnights, so a window of
 * 30 days starts at noon on 10 April, between `day(30)` and `day(29)`.
 */
const NOW = Date.UTC(2024, 4, 10, 12);
const day = (ago: number) => new Date(NOW - ago * DAY_MS).toISOString().slice(0, 10);

test.each([
  ['2024-05-01 00:00:00+00', '2024-05-01T00:00:00Z'],
  ['2024-05-01T10:30:00-05', '2024-05-01T10:30:00-05:00'],
  ['2024-05-01', '2024-05-01T00:00:00Z'],
  ['2024-05-01 at some time', '2024-05-01T00:00:00Z'],
])('the service time "%s" is read', (text, iso) => expect(parseTime(text)).toBe(Date.parse(iso)));

test('a price of nothing is a price, a missing one is none', () => {
  const rows = [0, null, undefined, 2].map((tcgp_market) => ({ time: '2024-05-01', tcgp_market }));
  expect(marketSeries(rows).map(({ value }) => value)).toEqual([0, 2]);
});

test('a series ends at the live price, on its last day or on a new one, and is always a line', () => {
  const at = (ago: number, value: number) => ({ timestamp: NOW - ago * DAY_MS, value });
  // 0.4 days before `NOW` is 02:24 on the same UTC day: that point keeps its time and takes the
  // live price. A point a day old gets a new one after it, and an empty series gets two, so that
  // there is a line to draw.
  expect(anchorSeriesToNow([at(1, 5), at(0.4, 6)], 7, NOW)).toEqual([at(1, 5), at(0.4, 7)]);
  expect(anchorSeriesToNow([at(1, 5)], 7, NOW)).toEqual([at(1, 5), at(0, 7)]);
  expect(anchorSeriesToNow([], 7, NOW)).toEqual([at(1, 7), at(0, 7)]);
  expect(anchorSeriesToNow([], null, NOW)).toEqual([]);
});

const zone = process.env.TZ;
afterEach(() => {
  // Assigning undefined to an environment variable would store the text "undefined", so an unset
  // zone has to be deleted.
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

test.each([
  ['America/Los_Angeles', '28T18:00', ['27', '28']],
  ['America/Los_Angeles', '28T02:00', ['27', '27']],
  ['Pacific/Kiritimati', '28T18:00', ['27', '28']],
  ['Europe/Berlin', '28T18:00', ['27', '28']],
])('in %s, on December %s in UTC, the last two prices are those of %j', (place, now, dates) => {
  process.env.TZ = place;
  // The prices bear midnight UTC, which in Los Angeles is still the afternoon before, yet the
  // dates expected are those of the prices. In the second case it is 18:00 on the 27th there, so
  // both points fall on the 27th and must still differ in time.
  const days = ['27', '28'].map((day) => ({ timestamp: Date.parse(`2026-12-${day}T00:00Z`), value: 1 }));
  const line = lineToNow(days, 2, Date.parse(`2026-12-${now}Z`));
  expect(line.map(({ timestamp }) => String(new Date(timestamp).getDate()))).toEqual(dates);
  expect(line[0]!.timestamp).toBeLessThan(line[1]!.timestamp);
});

test('a thinned line keeps its ends and its one peak', () => {
  const values = Array.from({ length: 100 }, (_, at) => (at === 37 ? 50 : at / 100));
  const thinned = downsampleLinePoints(values, 6);
  expect(thinned.length).toBeLessThanOrEqual(6);
  expect(thinned.map(({ idx }) => idx)).toEqual(expect.arrayContaining([0, 37, 99]));
  // Comparing with a sorted copy checks that the points kept are still in their order from left to
  // right.
  expect(thinned.map(({ idx }) => idx)).toEqual(thinned.map(({ idx }) => idx).sort((a, b) => a - b));
});

test('a smoothed line keeps its ends and its range, and its curve is level at a peak', () => {
  const line = [0, 10, 20, 30].map((x) => ({ x, y: x === 20 ? 9 : 1 }));
  const smooth = smoothLine(line, 7);
  expect(smooth).toHaveLength(11);
  expect([smooth[0], smooth.at(-1)]).toEqual([line[0], line[3]]);
  const heights = smooth.map(({ y }) => y);
  // The curve may not dip below the flat stretch at 1 nor shoot over the peak at 9. A tangent of 0
  // where the line turns, as in the middle of the three below, keeps it level there.
  expect(Math.min(...heights)).toBeGreaterThanOrEqual(1);
  expect(Math.max(...heights)).toBeGreaterThan(4);
  expect(Math.max(...heights)).toBeLessThan(9);
  expect(monotoneTangents([0, 1, 0].map((y, x) => ({ x, y })))).toEqual([1.5, 0, -1.5]);
  // Three equal points have no width to divide by, and come back as three.
  expect(smoothLine([line[0]!, line[0]!, line[0]!], 7)).toHaveLength(3);
});

// The index before is that of a pair's left point, so it stops at 2 in a list of four, even for a
// target beyond the end.
test.each([
  [-1, 0, 0],
  [0.4, 0, 0],
  [0.6, 0, 1],
  [2.9, 2, 3],
  [9, 2, 3],
])('%d in a list lies after %d, and nearest to %d', (target, before, nearest) => {
  expect(bracketIndex([0, 1, 2, 3], target)).toBe(before);
  expect(nearestIndex([0, 1, 2, 3], target)).toBe(nearest);
});

// Null means that the wanted window needs no replacement; `resolveIndexTimeframe` then keeps it.
// The last row puts the oldest point at Infinity, a history that never begins.
test.each([
  ['1yr', 100, '3m'],
  ['1yr', 3, 'max'],
  ['1yr', 400, null],
  ['max', 3, null],
  ['7d', -Infinity, 'max'],
] as const)('%s over a history of %d days shows %s', (timeframe, days, shown) =>
  expect(fallbackTimeframe(timeframe, NOW - days * DAY_MS, NOW)).toBe(shown),
);

test('changes are rounded to a tenth, and none begins at nothing', () => {
  const pairs = [
    [0, 5],
    [8, 10],
    [3, 4],
    [1000, 1000.5],
  ] as const;
  // From 1000 to 1000.5 is 0.05 %, which rounds up to 0.1. From 0 there is no percentage at all.
  expect(pairs.map(([from, to]) => roundedPercentChange(from, to))).toEqual([null, 25, 33.3, 0.1]);
});

test('an axis over New Year names the years at its ends alone; a long one has months, each once', () => {
  const axis = (from: string, to: string) =>
    axisDateLabels(
      [from, to].map((time) => ({ timestamp: Date.parse(`${time}T12:00`), value: 1 })),
      [0, 0.5, 1],
      (time, style) => `${style} ${new Date(time).getMonth() + 1}`,
    );
  expect(axis('2023-12-21', '2024-01-10')).toEqual(['monthDayYear 12', null, 'monthDayYear 1']);
  expect(axis('2022-01-10', '2024-01-10')).toEqual(['monthYear 1', null, 'monthYear 1']);
});

test('graded series are asked for by company at 10 and for all companies below', () => {
  const asked = ['psa10', 'cgc10p', '9.5', '8.5'].map(gradedHistoryRequest);
  expect(asked).toEqual([
    { company: 'psa', grade: '10' },
    { company: 'cgc', grade: '10P' },
    { company: 'any', grade: '9.5' },
    null,
  ]);
});

describe('an index', () => {
  const series: IndexSeries = [
    [day(40), 80],
    [day(31), 100],
    [day(29), 110],
    [day(0), 121],
  ];

  test('tells its change only where it spans the window, and then that of the drawn line', () => {
    // `changePct` starts from the last point before the window, 100, so 121 is 21 % more.
    // `windowChangePct` starts from the first point drawn, 110, which makes it 10 %.
    expect(changePct(series, 30, NOW)).toBeCloseTo(21);
    expect(windowChangePct(series, 30, NOW)).toBeCloseTo(10);
    expect(windowChangePct(series, 90, NOW)).toBeNull();
    expect(changePct(series.slice(0, 2), 30, NOW)).toBeNull();
    // Only `day(0)` lies within a week, so the last two points are drawn and the change is again
    // that from 110 to 121.
    expect(sliceSince(series, 7, NOW)).toEqual(series.slice(-2));
    expect(windowChangePct(series, 7, NOW)).toBeCloseTo(10);
  });

  test.each([
    [0.04, '0.0%'],
    [-0.04, '0.0%'],
    [1.25, '+1.3%'],
    [-1.25, '-1.3%'],
    [null, '—'],
  ])('writes a change of %s as %s', (pct, text) => expect(formatPct(pct, 1)).toBe(text));

  test('runs neither ahead of another nor behind by less than can be told', () => {
    // -0.04 rounds to -0, which `toEqual` tells apart from 0; the `+ 0` in `roundTo` is what makes
    // this pass.
    expect([vsMarketPp(0.03, 0.07), vsMarketPp(0.1, 0.6)]).toEqual([0, -0.5]);
  });

  test('blends two into one that starts at 100', () => {
    expect(
      blendSeries(
        [
          ['a', 10],
          ['b', 20],
          ['c', 1],
        ],
        [
          ['a', 5],
          ['b', 5],
        ],
      ),
    ).toEqual([
      ['a', 100],
      ['b', 141.42],
    ]);
    // The root of 1.21 × 1 is 1.1, hence 0.1. A fall by all of the value leaves a growth of 0,
    // from which no change is told.
    expect([blendChange(0.21, 0), blendChange(-1, 0.5), blendChange(null, 1)]).toEqual([0.1, null, null]);
  });
});

test('sets with few prices or little value never lead a ranking, and products without a common day never blend', () => {
  const change = { '7d': 0.1, '30d': null, '3m': null, '6m': null, '1yr': null };
  const series: IndexSeries = [
    ['2024-05-01', 30],
    ['2024-05-02', 31],
  ];
  // The defaults sit exactly on the limit of 80 % priced, so set 1 passes while 79 of 100 in set 3
  // doesn't.
  const set = (setId: number, fields: Partial<SetIndexEntry> = {}): SetIndexEntry => ({
    setId,
    value: 30,
    cardCount: 100,
    pricedCount: 80,
    startDay: '',
    change,
    series,
    ...fields,
  });
  const sets = [
    set(1),
    set(2, { value: 24.99 }),
    set(3, { pricedCount: 79 }),
    set(4, { change: { ...change, '7d': 0.2 } }),
  ];
  expect(rankSetMovers(sets, '7d', 'gainers').map(({ setId }) => setId)).toEqual([4, 1]);
  expect(rankSetMovers(sets, '7d', 'losers')).toEqual([]);

  const sealed = (days: IndexSeries) => ({
    setId: 1,
    productCount: 5,
    pricedCount: 5,
    startDay: '',
    change,
    series: days,
  });
  expect(availableProducts({ sets, sealedSets: [sealed(series)] }, 1)).toEqual(['cards', 'sealed', 'both']);
  // A single point is enough for sealed products alone, but the blend needs two days in common.
  expect(availableProducts({ sets, sealedSets: [sealed([['2023-01-01', 1]])] }, 1)).toEqual([
    'cards',
    'sealed',
  ]);
});

test('movers cost ten dollars, moved by 5 %, and cost more than one before', () => {
  const row = (itemId: number, current: number, change: number) => ({ itemId, current, change });
  const rows = [
    row(1, 9.99, 40),
    row(2, 10, 5),
    row(3, 10, 1000),
    row(4, 50, -100),
    row(5, 400, 6),
    row(6, 20, 50),
    row(7, 20, 80),
  ];
  const ids = (items: { itemId: number }[]) => items.map(({ itemId }) => itemId);
  // Row 3 cost about 0.91 before and row 4 has no earlier price to work out; row 7 is excluded by
  // its id. The rest go by percent.
  expect(ids(rankMovers(rows, 9, new Set([7])))).toEqual([6, 5, 2]);
  // In money, row 5 rose by about 22.64 and row 7 by 8.89, ahead of 6.67 for row 6.
  expect(ids(rankMoversByValue(rows, 2))).toEqual([5, 7]);
  expect(toMoverItem(1, 12, 20)).toMatchObject({ prevPrice: 10, absChange: 2 });
});

// The first two rows hold `SUDDEN_RATIO` between 20/7 and 4. Without a change over a month a move
// can't be sustained either, hence null in the second.
test.each([
  [20, null, 5, 'gainers', 'sudden'],
  [20, null, 7, 'gainers', null],
  [-3, -2, -1.5, 'losers', 'sustained'],
  [-3, -2, -1.5, 'gainers', null],
] as const)(
  '%s %% in a week, %s in a month and %s in three is, for %s, %s',
  (c7, c30, c3m, direction, type) => expect(classifyMove({ c7, c30, c3m }, direction)).toBe(type),
);

test('what rose and what fell never add up to more than everything', () => {
  const market = (up: number, down: number, total: number, rarity = 'Rare') =>
    Array.from({ length: total }, (_, itemId) => ({
      itemId,
      productType: 1,
      rarity,
      change: itemId < up ? 1 : itemId < up + down ? -1 : 0.9,
      has3m: false,
    }));
  expect(computeBreadth(market(25, 24, 49))).toBeNull();
  // 50.5 rounds to 51 and 49.5 would round to 50, so the fall is capped at 100 - 51.
  expect(computeBreadth(market(101, 99, 200))).toEqual({ total: 200, upPct: 51, downPct: 49 });
  // 12 of 30 is 40 % in both of the first two groups, so `bucketOrder` decides between them. The
  // 29 promos all rose but are one short of the minimum.
  const rows = [...market(12, 0, 30, 'Common'), ...market(12, 0, 30), ...market(29, 0, 29, 'Promo')];
  const shares = rankRarityBreadth(rows, undefined, 'gainers', 3);
  expect(shares.map(({ bucketId, sharePct }) => [bucketId, sharePct])).toEqual([
    ['C', 40],
    ['R', 40],
  ]);
});
