/*
 * Runs readRequest over a table of route parameters. Each row holds a name, the raw parameters and
 * just those fields of the result that differ from the defaults.
 */
import { expect, test } from 'vitest';
import { readRequest } from './params';

/**
 * The request that results from no parameters at all. Each expectation is spread over it, so a
 * field that a row doesn't mention must still have its default.
 */
const NOTHING = {
  ...{ kind: null, region: null, product: 'all', grading: 'all', setId: null, setName: null },
  ...{ sort: 'closest', window: '7d', target: 'psa10', watchlists: null },
};

// Several rows hold near misses: '4' is a string and not a set id, an empty watchlist id names no
// watchlist, and 'constructor' exists on every plain object but isn't a kind. The row for buys
// holds while COST_BASIS_SOLD_ENABLED is off.
test.each([
  ['nothing', undefined, {}],
  ['a list that there isn’t', { kind: 'constructor', setId: 4, product: 'cards' }, {}],
  ['sales, in a build without them', { kind: 'buys' }, {}],
  [
    'a list of cards',
    { kind: 'movers', region: 'jp', product: 'sealed', grading: 'graded', setId: 4, window: '3m' },
    { kind: 'movers', region: 'jp', product: 'sealed', grading: 'graded', setId: 4, window: '3m' },
  ],
  [
    'what no list takes',
    { kind: 'movers', region: 'fr', product: 'all', setId: '4', window: '1yr', target: 10, watchlistId: '' },
    { kind: 'movers' },
  ],
  [
    'sets, which are of no set',
    { kind: 'sets', setId: 4, sort: 'cheapest' },
    { kind: 'sets', sort: 'cheapest' },
  ],
  [
    'the missing cards of a set',
    { kind: 'missing', setId: 4, setName: 'Old Harbour', product: 'cards' },
    { kind: 'missing', setId: 4, setName: 'Old Harbour' },
  ],
  [
    'one watchlist rather than all',
    { kind: 'movers', watchlistId: '7', allWatchlists: true },
    { kind: 'movers', watchlists: { id: '7' } },
  ],
  ['all watchlists', { kind: 'movers', allWatchlists: true }, { kind: 'movers', watchlists: { id: null } }],
])('asked for %s', (_, params, request) => {
  expect(readRequest(params)).toEqual({ ...NOTHING, ...request });
});
