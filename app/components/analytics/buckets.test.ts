/*
 * Checks how allocation buckets are merged, labelled and linked, with small hand-made name maps.
 * The folding cases compare keys, sums and order; the label case runs sets through bucketNamesOf
 * and hands the result to bucketLabel; the link cases are a table of dimension, key and expected
 * target.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

// Vitest hoists this call above the imports, so the modules loaded below get the testing module in
// place of the platform's.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import type { AnalyticsDimension } from '@app/lib/analytics/allocation';
import { regionLabelKey } from '@app/lib/catalog/regionLabels';
import { bucketLabel, bucketLink, bucketNamesOf, foldBuckets } from './buckets';

const NAMES = { setNames: new Map([[1, 'Old Harbour']]), seriesNames: new Map([[7, 'First Light']]) };
const bucket = (key: string, valueUsd: number) => ({ key, valueUsd, qty: 1 });

test('buckets without a name of their own come together, in their new place', () => {
  // Set 2 has no name in NAMES, so its 4 joins the 3 of the unknown bucket. The sum of 7 beats the
  // 5 of set 1 and moves that row to the front.
  const sets = [bucket('1', 5), bucket('2', 4), bucket('__unknown__', 3)];
  expect(foldBuckets(sets, 'set', NAMES)).toEqual([
    { key: '__unknown__', valueUsd: 7, qty: 2 },
    { key: '1', valueUsd: 5, qty: 1 },
  ]);
  // The catalogue has a series called "Other" besides those that it doesn't know.
  const series = ['7', '100018', '12'].map((key) => bucket(key, 1));
  // Neither 100018 nor 12 is named in NAMES, so both end under '0' with a quantity of 2, ahead of
  // series 7.
  expect(foldBuckets(series, 'series', NAMES).map(({ key, qty }) => [key, qty])).toEqual([
    ['0', 2],
    ['7', 1],
  ]);
});

test('series of one name are told apart by their regions', () => {
  const sets = [
    { id: 1, name: 'Tidepool', categoryId: 3, seriesId: 7, seriesName: 'New Wave' },
    { id: 2, name: '潮だまり', categoryId: 85, seriesId: 8, seriesName: 'New Wave' },
    { id: 3, name: 'Old Harbour', categoryId: 3, seriesId: 9, seriesName: 'First Light' },
  ] as const;
  // The translator used below returns its key unchanged, so the expected labels contain
  // translation keys.
  const context = { ...bucketNamesOf(sets), listNames: new Map(), otherCount: 0, region: null };
  const labels = ['7', '8', '9'].map((key) => bucketLabel((text) => text, 'series', key, context));
  expect(labels).toEqual([
    `New Wave · ${regionLabelKey('en')}`,
    `New Wave · ${regionLabelKey('jp')}`,
    'First Light',
  ]);
});

test.each<[AnalyticsDimension, string, unknown]>([
  ['set', '1', { to: 'set', setId: 1 }],
  ['set', '__unknown__', null],
  ['pokemon', '25', { to: 'pokemon', dexId: '25' }],
  ['pokemon', '9999', null],
  ['type', 'Fire', { to: 'type', type: 'Fire' }],
  ['type', 'super:Trainer', null],
  ['artist', '', null],
  ['list', '3', { to: 'list', listId: '3' }],
  ['list', '4', null],
  ['rarity', 'C', null],
])('by %s, the bucket %s leads to %o', (dimension, key, link) => {
  expect(bucketLink(dimension, key, new Map([['3', 'Trades']]))).toEqual(link);
});
