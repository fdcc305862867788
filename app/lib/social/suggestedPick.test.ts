/*
 * Takes one choice of suggestions through later calls, each given an earlier result, and checks
 * who stays, who is replaced and when the very same object comes back.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import { pickSuggested } from './suggestedPick';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const pool = Array.from({ length: 30 }, (_, number) => ({ userId: `user ${number}` }));

test('who turns out to be followed already gives their place to others, and later follows change nothing', () => {
  const first = pickSuggested(pool, null, new Set(), false);
  expect(new Set(first.users).size).toBe(20);
  const [known, stays] = [first.users.slice(0, 2), first.users.slice(2)];
  const following = new Set(known.map(({ userId }) => userId));
  const mended = pickSuggested(pool, first, following, true);
  // Those who stay keep their order in front; the two free places are filled from the 10 who
  // weren't chosen at first.
  expect(mended.users.slice(0, 18)).toEqual(stays);
  expect(new Set(mended.users).size).toBe(20);
  expect(mended.users).not.toContain(known[0]);

  const everybody = new Set(pool.map(({ userId }) => userId));
  expect(pickSuggested(pool, mended, everybody, true)).toBe(mended);
  // Pools are compared by identity, so a copy counts as a new one and the follows apply again.
  expect(pickSuggested([...pool], mended, everybody, true).users).toEqual([]);
});
