/*
 * Checks both orders of the list of sets on one collection, in which ties, a missing price and a
 * complete set each decide a place.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';
import type { SetCompletionRow } from '@app/lib/userData/joins';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import { sortSets } from './setCompletion';

const set = (
  setId: number,
  owned: number,
  missing: number,
  costToCompleteUsd: number,
  missingUnpriced = 0,
): SetCompletionRow => ({
  ...{ setId, owned, missing, costToCompleteUsd, missingUnpriced },
  categoryId: 3,
  total: owned + missing,
});

test('complete sets come last, and a price that nobody knows after all that are known', () => {
  const sets = [
    set(1, 10, 0, 0),
    set(2, 5, 5, 40),
    set(3, 5, 5, 30),
    set(4, 9, 1, 2, 1),
    set(5, 1, 9, 20),
    set(6, 5, 5, 30),
  ];
  // Sets 3 and 6 tie in share and cost, so their ids decide. Set 4 leads by share, but its
  // unpriced card sends it behind set 2.
  const order = (sort: 'closest' | 'cheapest') => sortSets(sets, sort).map(({ setId }) => setId);
  expect(order('closest')).toEqual([4, 3, 6, 2, 5, 1]);
  expect(order('cheapest')).toEqual([5, 3, 6, 2, 4, 1]);
});
