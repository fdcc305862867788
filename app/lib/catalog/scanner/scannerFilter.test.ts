/*
 * Pins down how a scanner filter is read from its text, which sets it leaves to scan, and how a
 * list of ids becomes a key. The first table covers the reading alone; the second resolves texts
 * against a small made-up catalogue.
 */
import '@app/testing/browser';
import { expect, test } from 'vitest';
import type { CatalogSet } from '../queries';
import { parseFilterSet, resolveScannerFilter, scannableSetKey } from './scannerFilter';

// The number is what follows the last colon, so names may hold colons: 'A:B:17' is 'A:B' and 17.
// As 'x7' is no number, it stays in the name.
test.each([
  ['', { type: '', name: '', id: null }],
  ['other:A:1', { type: '', name: '', id: null }],
  ['set:A:B:17', { type: 'set', name: 'A:B', id: 17 }],
  ['set:Name:x7', { type: 'set', name: 'Name:x7', id: null }],
  ['series:Sun:5', { type: 'series', name: 'Sun', id: 5 }],
])('reads the filter "%s"', (text, parsed) => expect(parseFilterSet(text)).toEqual(parsed));

const row = (id: number, seriesId: number | null, more: Partial<CatalogSet> = {}) =>
  ({ id, seriesId, categoryId: 3, name: `Set ${id}`, setType: null, ...more }) as CatalogSet;

/**
 * Sets 1 and 2 belong to a series, set 3 to none, which puts it under 'Other'. Set 4 is of
 * category 85 and must not turn up.
 */
const SETS = [
  row(10, null, { setType: 'series', name: 'Sun' }),
  row(11, null, { setType: 'series', name: 'POP Series' }),
  row(100018, null, { setType: 'series', name: 'Other' }),
  row(1, 10),
  row(2, 11),
  row(3, null),
  row(4, 10, { categoryId: 85 }),
];
const ALL = { categoryId: 3, setIds: null, excludeSetIds: [], excludePromos: false };

// Switching promos off matters only without a filter.
test.each([
  ['', true, ALL],
  ['', false, { ...ALL, excludePromos: true, excludeSetIds: [2, 3] }],
  ['set:Set 1:1', false, { ...ALL, setIds: [1] }],
  ['set:Gone:9', true, ALL],
  ['series:Sun:10', false, { ...ALL, setIds: [1] }],
  ['series:Other:0', true, { ...ALL, setIds: [3] }],
  ['series:Other:100018', true, { ...ALL, setIds: [3] }],
  ['series:Gone:77', true, ALL],
])('the filter "%s" with promos %s leaves the right cards', (text, promos, filter) =>
  expect(resolveScannerFilter(text, promos, SETS, 3)).toEqual(filter),
);

test('a set of ids has one key, whatever its order', () => {
  expect(scannableSetKey([])).toBe('0:0:0');
  expect(scannableSetKey(['abc'])).toBe('1:7zjb24:3v7xq0');
  expect(scannableSetKey(['1', '2'])).toBe(scannableSetKey(['2', '1']));
});
