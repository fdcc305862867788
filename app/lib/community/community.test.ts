/*
 * Checks the path from a statistics file to what the app says about a card: which rows are
 * accepted, how they are ranked, and which labels the ranks earn. Most tests build an index in
 * memory from short rows and compare exact ranks or label keys. Since the index is dated NOW, a
 * later time passed to a function makes its weekly figures that much older. Many cases sit right
 * at a limit from the constants, so changing one of those means working out the numbers here
 * again.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';
import type { CommunityStatRow } from '@formats/marketFiles';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import { validateCommunityPayload } from './files';
import { cardLabels, pctBucket, setLabel } from './labels';
import { buildCommunityIndex, communityScore, isRareOrAbove, weeklyFresh } from './ranking';

const NOW = Date.parse('2026-05-04T12:00:00Z');
/**
 * Fills in the owners and leaves the other three counts null, so these items are ranked by owners
 * alone.
 */
const row = (id: number, owners: number | null, setId: number | null = 1, type = 1): CommunityStatRow => [
  id,
  setId,
  type,
  owners,
  null,
  null,
  null,
];
const indexOf = (items: CommunityStatRow[], sets: [number, number][] = []) =>
  buildCommunityIndex({ schemaVersion: 1, categoryId: 3, builtAt: new Date(NOW).toISOString(), items, sets });
/**
 * Items with one owner each, in set 2 and with ids from 1000, to bring a category up to a wanted
 * size without disturbing the top.
 */
const crowd = (count: number) => Array.from({ length: count }, (_, at) => row(1000 + at, 1, 2));

test('equal counts share a rank, and every kind of product and every set has ranks of its own', () => {
  const index = indexOf(
    [row(9, 50), row(7, 40), row(3, 40, null), row(1, 30), row(2, null), row(5, 99, 1, 2)],
    [
      [1, 4],
      [8, 6],
    ],
  );
  // Items 3 and 7 both have 40 owners: the lower id is listed first, they share rank 2, and item 1
  // follows at rank 4.
  expect(index.top('owners', { productType: 1, limit: Infinity })).toEqual([9, 3, 7, 1]);
  expect([9, 3, 7, 1].map((id) => index.rankOf(id, 'owners', 'region')?.rank)).toEqual([1, 2, 2, 4]);
  expect(index.rankOf(1, 'owners', 'set')).toEqual({ rank: 3, of: 3 });
  // No rank in a set for an item without a count, one without a set, and one that isn't in the
  // index.
  expect([2, 3, 4].map((id) => index.rankOf(id, 'owners', 'set'))).toEqual([null, null, null]);
  // The filter works before the limit: item 9 is left out and 7 takes the single place.
  expect(index.top('owners', { productType: 1, setId: 1, limit: 1, keep: (id) => id < 9 })).toEqual([7]);
  expect([index.topSets(), index.setRank(1), index.setRank(2)]).toEqual([[8, 1], { rank: 2, of: 2 }, null]);
});

test('a few owned items give no score, and old figures of a week are no news', () => {
  const items = [row(9, 50), row(7, 40)];
  // 2 + 197 = 199 ranked items, one short of the 200 needed. The next index has exactly 200, where
  // the second place scores 1 - 1/200.
  expect(communityScore(indexOf([...items, ...crowd(197)]), 9, 'owners')).toBeNull();
  const ranked = indexOf([...items, ...crowd(198)]);
  expect([9, 7, 404].map((id) => communityScore(ranked, id, 'owners'))).toEqual([1, 1 - 1 / 200, null]);
  const threeDays = 259_200_000;
  expect([threeDays - 1, threeDays].map((age) => weeklyFresh(ranked, NOW + age))).toEqual([true, false]);
});

test('of a file only sound rows count; another category or version is no file', () => {
  const file = {
    schemaVersion: 1,
    categoryId: 3,
    items: [row(1, 5), [1, 2], row(2, 2.5), ['1']],
    sets: [[1, 2], [1]],
  };
  // Dropped are a row with two fields, one with a fraction as its count, one with a single text,
  // and a set without its count.
  expect(validateCommunityPayload(file, 3)).toEqual({
    schemaVersion: 1,
    categoryId: 3,
    builtAt: '',
    items: [row(1, 5)],
    sets: [[1, 2]],
  });
  expect(validateCommunityPayload(file, 85)).toBeNull();
  expect(validateCommunityPayload({ ...file, schemaVersion: 2 }, 3)).toBeNull();
  expect(validateCommunityPayload({ ...file, items: {} }, 3)).toBeNull();
});

// Names the list of common rarities doesn't know count as rare; an empty one does not.
test.each([
  ['Common', false],
  ['Code Card', false],
  ['', false],
  ['Rare', true],
  ['Promo', true],
  ['Some new rarity', true],
])('"%s" is rare or above: %s', (rarity, isRare) => expect(isRareOrAbove(rarity)).toBe(isRare));

test('a card’s place is told in its set, or else among all, and never more than two things', () => {
  // The three counts all fall as the id rises, so a card has the same place in each ranking.
  const own = (id: number, at: number, setId: number): CommunityStatRow => [
    id,
    setId,
    1,
    at,
    500 - id,
    at,
    null,
  ];
  const index = indexOf([
    ...Array.from({ length: 12 }, (_, at) => own(at + 1, 1000 - at, 1)),
    ...Array.from({ length: 400 }, (_, at) => own(at + 100, 900 - at, 2)),
  ]);
  const keys = (id: number, setName: string | null = 'Tidepool', now = NOW) =>
    cardLabels(index, id, setName, now).map(({ key }) => key);
  // Set 1 has 12 cards, whose first quarter ends at rank 3. Card 3 is told its place in the set,
  // while card 4 gets its place among all 412 instead.
  expect(keys(3)).toEqual(['inSetRank', 'trending']);
  expect(keys(4)).toEqual(['trending', 'topCollected']);
  // Without a set name there is no place in the set, and after three days there is no trend, which
  // leaves the two other rankings.
  expect(keys(3, null, NOW + 259_200_000)).toEqual(['topCollected', 'topWatched']);
  expect(keys(450)).toEqual([]);
  expect([pctBucket({ rank: 2, of: 100 }), pctBucket({ rank: 100, of: 100 })]).toEqual([2, null]);
});

test('a set’s rank is told within the first quarter, then its part of all', () => {
  const sets = (count: number) =>
    indexOf(
      crowd(200),
      Array.from({ length: count }, (_, at): [number, number] => [at + 1, 1000 - at]),
    );
  // A quarter of 40 sets is 10, so rank 11 is told neither as a rank nor as a part. Of 100 sets,
  // rank 21 is past the last rank told but still within 25 %.
  expect(setLabel(sets(40), 10)).toEqual({ key: 'setRank', params: { rank: 10 } });
  expect(setLabel(sets(40), 11)).toBeNull();
  expect(setLabel(sets(100), 21)).toEqual({ key: 'setTopPct', params: { pct: 25 } });
});
