/*
 * Checks the watchlist figures on small hand-made rows: the cost curve, the totals over all lists
 * and per list, the sort orders, and the ways rows of one item are brought together. The functions
 * take plain rows and return new values, so no database is needed.
 */
import { expect, test, vi } from 'vitest';
import type { WatchlistAnalyticsRow } from './joins';
import {
  byWatchlist,
  cheapestFirst,
  dedupeMoverRows,
  mergedRows,
  sortByWatchlist,
  versionTotals,
  watchlistTiles,
  type WatchlistSort,
} from './watchlistAnalytics';

// `watchlistAnalytics` takes only a type from there, so an empty module is enough and the real one
// isn't loaded.
vi.mock('./joins', () => ({}));

/**
 * Rows share item 1 and list '1' unless told otherwise, so several of them stand for versions of
 * one card.
 */
const row = (fields: Partial<WatchlistAnalyticsRow>): WatchlistAnalyticsRow =>
  ({
    itemId: 1,
    unitUsd: null,
    owned: false,
    grader: null,
    inCatalog: true,
    versionKey: '',
    lists: ['1'],
    ...fields,
  }) as WatchlistAnalyticsRow;

const missing = (...prices: (number | null)[]) => prices.map((unitUsd) => row({ unitUsd }));

test('the cheapest missing versions are bought first, with marks on the way', () => {
  // The owned row at 100 stays out of the curve, and the null price is only counted as unpriced.
  // The rest is 1 to 6, which adds up to 21.
  const curve = cheapestFirst([...missing(6, 1, null, 5, 2, 4, 3), row({ unitUsd: 100, owned: true })]);
  // The mark at 5 costs 1 + 2 + 3 + 4 + 5 = 15; the one at 10 lies beyond the six priced versions.
  expect(curve).toMatchObject({ marks: [{ count: 5, spentUsd: 15 }], totalUsd: 21, unpriced: 1 });
  expect(curve.points.map(({ spentUsd }) => spentUsd)).toEqual([0, 1, 3, 6, 10, 15, 21]);
  // Five versions get no mark at 5, because a mark has to lie before the end of the curve.
  expect(cheapestFirst(missing(1, 1, 1, 1, 1)).marks).toEqual([]);
  expect(cheapestFirst([])).toEqual({
    points: [{ count: 0, spentUsd: 0 }],
    marks: [],
    totalUsd: 0,
    unpriced: 0,
  });
});

test('a version counts on every watchlist that holds it, and watchlists sort by what they need', () => {
  const rows = [
    row({ lists: ['1', '2'], unitUsd: 20, grader: 'psa' }),
    row({ lists: ['2'], unitUsd: 30, owned: true }),
    row({ lists: ['3'], itemId: 2 }),
    row({ lists: ['4'], itemId: 3, unitUsd: 50 }),
  ];
  // The row on two lists counts once here: 20 + 30 + 50 = 100, of which the owned 30 needn't be
  // bought.
  expect(watchlistTiles(rows)).toEqual({
    listValueUsd: 100,
    stillToBuyUsd: 70,
    owned: 1,
    total: 4,
    unpriced: 1,
    notInCatalog: 0,
    slabs: 1,
  });
  // Lists come in the order in which the rows first name them, so index 1 is list '2'. Its two
  // versions are of the same item, hence one card.
  const totals = byWatchlist(rows);
  expect(totals[1]).toEqual({
    listId: '2',
    listValueUsd: 50,
    stillToBuyUsd: 20,
    owned: 1,
    total: 2,
    unpriced: 0,
    cards: 1,
  });
  const names = new Map([
    ['1', 'b'],
    ['2', 'Beta'],
    ['3', 'a'],
    ['4', 'alpha'],
  ]);
  const order = (sort: WatchlistSort) =>
    sortByWatchlist(totals, sort, names)
      .map(({ listId }) => listId)
      .join('');
  // Ties fall back on the name without regard to case. By value, lists 4 and 2 both have 50, and
  // "alpha" precedes "beta"; list 3 has no price and goes last. All have one card, so 'cards'
  // gives the same order as 'name'.
  expect((['value', 'toBuy', 'complete', 'cards', 'name'] as const).map(order)).toEqual([
    '4213',
    '1243',
    '2341',
    '3412',
    '3412',
  ]);
  expect(sortByWatchlist(totals, 'name', new Map([['2', '']]))).toHaveLength(1);
});

test('rows of one item come together where only the item matters', () => {
  const rows = [
    row({ unitUsd: null }),
    row({ unitUsd: 0, versionKey: 'h|' }),
    row({ unitUsd: 9, grader: 'psa', lists: ['1', '2'] }),
    row({ itemId: 2, lists: ['1', '2'] }),
  ];
  // The graded row is passed over although it is the dearest, and a price of 0 beats none at all.
  expect(dedupeMoverRows(rows)).toEqual([rows[1], rows[3]]);
  expect(versionTotals(rows)).toEqual(
    new Map([
      ['1', 9],
      ['2', null],
    ]),
  );
  // Only rows on more than one list remain, with the unpriced one last.
  expect(mergedRows(rows)).toEqual([rows[2], rows[3]]);
});
