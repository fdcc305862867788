/*
 * Pins down how lists and watchlists are sorted, how a shown order survives changed ids, and where
 * star taps and bulk additions go. The functions work only on their arguments, so the tests hand
 * in small maps and arrays and compare results. One helper builds the map entries of watchlists,
 * and the fixtures made from it serve both the star and the bulk cases.
 */
import { expect, test } from 'vitest';
import type { WatchlistRecord } from '@app/lib/userData/records';
import { decideStarTap, keepPlaces, pickBulkWatchlistTarget, sortLists, sortWatchlistIds } from './ordering';

const watchlist = (id: string, name = id, isDefault = false): [string, WatchlistRecord] => [
  id,
  { id, name, isDefault, isPrivate: null, linkKey: null, createdAt: Number(id), updatedAt: 0 },
];

test('lists come in the chosen order, without their record as the least, and equal ones stay where they were', () => {
  const records = new Map([
    ['a', { name: 'beta', createdAt: 1000 }],
    ['b', { name: 'Alpha', createdAt: 2000 }],
    ['c', { name: 'alpha' }],
  ]);
  // Totals missing for c and d count as 0. Compared as text, 10 would come before 9.
  const totals = new Map([
    ['a', 9],
    ['b', 10],
  ]);
  // Ascending dates start with the newest: b (2000), a (1000), then c and d, whose missing dates
  // count as 0.
  const orders = ['nameasc', 'namedesc', 'cardtotaldesc', 'dateCreatedasc', 'dateCreateddesc', ''];
  expect(orders.map((order) => sortLists(['a', 'b', 'c', 'd'], order, records, totals).join(''))).toEqual([
    'dbca',
    'abcd',
    'bacd',
    'bacd',
    'cdab',
    'abcd',
  ]);
});

test('watchlists go by name where the order says nothing else, and count different items', () => {
  const all = new Map([watchlist('1', 'b'), watchlist('2', 'a'), watchlist('-1', 'a')]);
  expect(sortWatchlistIds(all, new Map(), '')).toEqual(['2', '-1', '1']);
  const entries = new Map([
    [
      '1',
      new Map([
        ['7', {}],
        ['8', {}],
      ]),
    ],
    ['2', new Map([['7', {}]])],
  ]);
  expect(sortWatchlistIds(all, entries, 'cardtotaldesc')).toEqual(['1', '2', '-1']);
});

// In the third case 9 is the only id not yet shown. It takes the place of -1, which is gone and
// has a local id, while -2 is still there and stays put. A vanished id without the minus leaves no
// gap.
test.each([
  ['sorted anew', ['1', '2', '3'], ['3', '1', '2'], ['1', '2', '3']],
  ['with a new one', ['3', '1'], ['-1', '1', '3'], ['3', '1', '-1']],
  ['whose ids the backend has given', ['3', '-1', '-2', '1'], ['1', '-2', '3', '9'], ['3', '9', '-2', '1']],
  ['without a deleted one', ['3', '2', '1'], ['1', '3'], ['3', '1']],
])('watchlists under a finger stay where they are: %s', (_, shown, ids, expected) => {
  expect(keepPlaces(shown, ids)).toEqual(expected);
});

const ONE = [watchlist('1')];
const TWO = [watchlist('1'), watchlist('2')];
const WITH_DEFAULT = [watchlist('1'), watchlist('2', '2', true)];

test.each([
  ['signed out', [], [], { isLoggedIn: false }, 'signIn'],
  ['before any watchlist', [], [], {}, 'createAndAdd'],
  ['before the data is here', [], [], { dataReady: false }, 'loading'],
  ['with one', ONE, [], {}, 'add 1'],
  ['in that one', ONE, [{ listId: '1', count: 1 }], {}, 'remove 1'],
  ['in two versions there', ONE, [{ listId: '1', count: 2 }], {}, 'picker'],
  ['with two', TWO, [], {}, 'picker'],
  ['with a default', WITH_DEFAULT, [], {}, 'add 2'],
  ['in another than the default', WITH_DEFAULT, [{ listId: '1', count: 1 }], {}, 'picker'],
])('a star tapped %s', (_, watchlists, containing, others, expected) => {
  const input = { isLoggedIn: true, dataReady: true, watchlists: new Map(watchlists), containing, ...others };
  // Joins the kind and, where there is one, the watchlist's id, so the kind must stay the first
  // property of the result.
  expect(Object.values(decideStarTap(input)).join(' ')).toBe(expected);
});

test('many at once go to the watchlist they were selected in, as long as that is there', () => {
  expect(pickBulkWatchlistTarget(new Map(TWO), true, '2')).toEqual({ kind: 'watchlist', watchlistId: '2' });
  expect(pickBulkWatchlistTarget(new Map(TWO), true, '3')).toEqual({ kind: 'choose' });
});
