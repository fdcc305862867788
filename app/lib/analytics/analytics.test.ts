/*
 * Checks the figures, buckets, rankings, price bands and stored choices of the analytics. Most
 * bucket tests share four rows, which come to 260 dollars and 10 copies: a raw card, a graded copy
 * of it, a sealed product and an item that the catalogue lacks. The tests of stored choices go
 * through a replaced key-value store, from which the grading cost is removed before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { analyticsRow as row } from '@app/testing/analyticsRow';

// Vitest lifts this call above the imports, so the modules under test get the replacement too.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import { keyValueStore } from '@platform/keyValue';
import {
  breakdown,
  bucketKey,
  DIMENSIONS,
  priceBands,
  rankBuckets,
  shareWhole,
  yearBuckets,
  type AnalyticsDimension,
} from './allocation';
import {
  ANALYTICS_GRADING_COST_KEY,
  readDimension,
  readGradingCost,
  writeDimension,
  writeGradingCost,
} from './preferences';
import { filterByGrading, heldRegionsOf, summarize } from './scope';

const PSA_10 = { company: 'psa', name: 'GEM-MT', number: 10 };
/**
 * Set 2 has no series and a date that doesn't begin with four digits, to reach the fallbacks for
 * both.
 */
const SETS = {
  sets: new Map([
    [1, { seriesId: 7, releaseDate: '2023-05-01' }],
    [2, { seriesId: null, releaseDate: '23-05-01' }],
  ]),
};

const card = row({
  itemId: 1,
  qty: 2,
  unitUsd: 10,
  species: [25],
  types: ['Lightning'],
  artist: 'Mika Sorel',
});
/**
 * The same item as `card`, but in another set and list, so the two rows part by those dimensions.
 */
const slab = row({ itemId: 1, unitUsd: 90, grade: PSA_10, setId: 2, listId: '2' });
const box = row({ itemId: 2, qty: 3, unitUsd: 50, productType: 2, categoryId: 85 });
/**
 * Has no price, so it adds 4 to the copies and nothing to the value.
 */
const gone = row({ itemId: 3, qty: 4, inCatalog: false, categoryId: null, setId: null, species: [] });
const rows = [card, slab, box, gone];

test('the headline figures count what has no price, but never as worth nothing', () => {
  // The value is 20 + 5 + 15 + 150 = 190. The average leaves out sealed products and the unpriced
  // copy: 40 dollars over 5 cards gives 8. The discount is 2 copies at 10 − 7.5 each.
  expect(
    summarize([
      row({ itemId: 1, qty: 2, unitUsd: 10 }),
      row({ itemId: 1, variant: 'h' }),
      row({ itemId: 2, unitUsd: 5, basis: 'fixed' }),
      row({ itemId: 3, qty: 2, unitUsd: 7.5, nmUnitUsd: 10, basis: 'condition' }),
      row({ itemId: 4, qty: 3, unitUsd: 50, productType: 2 }),
    ]),
  ).toEqual({
    ...{ valueUsd: 190, cards: 6, unique: 3, sealed: 3, avgUsd: 8, unpricedQty: 1 },
    ...{ fixedShare: 5 / 190, conditionDiscountUsd: 5 },
  });
});

test('what the catalogue no longer has belongs to no region, and sealed products to no grading', () => {
  expect(heldRegionsOf(rows)).toEqual(['en', 'jp']);
  // The sealed box has no grade either, yet it isn't counted as ungraded.
  expect(filterByGrading(rows, 'ungraded')).toEqual([card, gone]);
});

test.each(DIMENSIONS)('by %s, the buckets come to the whole', (dimension) => {
  // A limit of 1 folds all buckets but the greatest into `other`, so the sums also prove the
  // folding.
  const { shown, other } = rankBuckets(breakdown(rows, dimension, SETS), 'value', 1);
  const all = other ? [...shown, other] : shown;
  const sum = (field: 'valueUsd' | 'qty' | 'share') => all.reduce((total, part) => total + part[field], 0);
  expect([sum('valueUsd'), sum('qty'), sum('share')]).toEqual([260, 10, expect.closeTo(1)]);
});

/**
 * Spelled out instead of imported, so a change of these keys fails here.
 */
const NOTHING = '__none__';
const UNKNOWN = '__unknown__';
// The keys follow the order of `rows`. The last row is unknown by each of these dimensions except
// the list, which doesn't depend on the catalogue.
test.each<[AnalyticsDimension, string[]]>([
  ['list', ['1', '2', '1', '1']],
  ['series', ['7', '0', '7', UNKNOWN]],
  ['year', ['2023', UNKNOWN, '2023', UNKNOWN]],
  ['type', ['Lightning', NOTHING, '__sealed__', UNKNOWN]],
  ['condition', ['NM', 'graded', NOTHING, UNKNOWN]],
  ['grade', ['ungraded', 'PSA 10', '__sealed__', UNKNOWN]],
])('by %s, each row has its bucket', (dimension, keys) => {
  expect(rows.map((copies) => bucketKey(copies, dimension, SETS))).toEqual(keys);
});

test('equal buckets stand in one order everywhere, and years from the newest', () => {
  const bucket = (key: string) => ({ key, valueUsd: 0, qty: 1 });
  const keys = (buckets: readonly { key: string }[]) => buckets.map(({ key }) => key);
  // Both have one copy, so the key decides, and as text "100" comes before "20".
  expect(keys(rankBuckets([bucket('20'), bucket('100')], 'count', null).shown)).toEqual(['100', '20']);
  const years = ['2019', '2023', UNKNOWN, '1999'].map(bucket);
  expect(keys(yearBuckets(years, 'value'))).toEqual(['2023', '2019', '1999', UNKNOWN]);
});

test('a price on the edge belongs to the higher band', () => {
  const prices = [4.99, 5, 500, 1200, null].map((unitUsd) => row({ unitUsd }));
  // 4.99 stays in the lowest band, 5 opens the second, and 500 and 1200 share the open one at the
  // top. The null price is counted nowhere.
  expect(priceBands(prices).map(({ qty }) => qty)).toEqual([1, 1, 0, 0, 0, 2]);
});

// 0.004 would round to 0, which would deny a share that exists; 0.005 rounds up to 1. Shares
// beyond the range are clamped, and NaN counts as 0.
test.each([
  [0, '0'],
  [0.004, '<1'],
  [0.005, '1'],
  [1.7, '100'],
  [NaN, '0'],
])('a share of %s reads %s', (share, text) => {
  expect(shareWhole(share)).toBe(text);
});

// Runs before every test in the file, also those above.
beforeEach(() => keyValueStore().remove(ANALYTICS_GRADING_COST_KEY));

test('what was chosen comes back, and what is no choice any more doesn’t', () => {
  writeDimension('artist');
  expect(readDimension()).toBe('artist');
  // "price" isn't among `DIMENSIONS`, so reading falls back to "set".
  keyValueStore().set('analytics.dimension', 'price');
  expect(readDimension()).toBe('set');
});

// Unknown fields are dropped, while a wrong type, an amount that is too high, a currency in small
// letters or broken JSON makes the whole cost null instead of throwing.
test.each([
  ['{"amount":25,"currency":"EUR","more":1}', { amount: 25, currency: 'EUR' }],
  ['{"amount":100000.01,"currency":"EUR"}', null],
  ['{"amount":"25","currency":"EUR"}', null],
  ['{"amount":25,"currency":"euro"}', null],
  ['null', null],
  ['{', null],
])('a stored grading cost of %s is read as %o', (stored, cost) => {
  keyValueStore().set(ANALYTICS_GRADING_COST_KEY, stored);
  expect(readGradingCost()).toEqual(cost);
  writeGradingCost(null);
  expect(readGradingCost()).toBeNull();
});
