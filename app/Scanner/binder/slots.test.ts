/*
 * Checks the steps from a picture's outlines to the cards that one press takes: measuring pockets
 * against each other, dropping odd sizes, holding names and places over time, and reading a page
 * in order. The tests build pages from plain boxes and give the times by hand, so each limit can
 * be hit exactly.
 */
import { expect, test } from 'vitest';
import type { Quad } from '@platform/vision';
import {
  commitBinder,
  dropOddSizes,
  pocketDistance,
  readingOrder,
  updateBinder,
  type BinderState,
} from './slots';

const box = (x: number, y: number, width = 60, height = 84): Quad => [
  [x, y],
  [x + width, y],
  [x + width, y + height],
  [x, y + height],
];

/** Three rows of three, each row lower at its end. */
const page = (tilt = 0, x = 0, y = 0): Quad[] =>
  Array.from({ length: 9 }, (_, at) => {
    const column = at % 3;
    // Neighbours are 10 apart both ways. A tilt of 18 lowers the second column by 18 and the third
    // by 36.
    return box(x + column * 70, y + Math.floor(at / 3) * 94 + column * tilt);
  });

/**
 * The best card of each slot in the state's own order, with a dash where no name is held.
 */
const names = ({ slots }: BinderState) => slots.map(({ ids }) => ids?.[0] ?? '-').join('');

// Half the short side of 60 is 30, and the distance must stay below it. At six tenths of the
// height the middle rises from 42 to 25.2, which is 16.8 apart.
test.each([
  ['the same size, closer than half its short side', box(29, 0), 29],
  ['half its short side away', box(30, 0), Infinity],
  ['six tenths of its area', box(0, 0, 60, 84 * 0.6), 16.8],
  ['less than that', box(0, 0, 60, 84 * 0.59), Infinity],
])('a pocket and one of %s', (_, other, apart) => {
  expect(pocketDistance(box(0, 0), other)).toBeCloseTo(apart);
  // Swapping the two must give the same result.
  expect(pocketDistance(other, box(0, 0))).toBeCloseTo(apart);
});

test('outlines of odd sizes go, unless a card was found in them', () => {
  const polygons = [box(0, 0, 10, 10), box(100, 0), box(200, 0)];
  const left = (cardIds?: (string[] | null)[], of = polygons) =>
    dropOddSizes({ polygons: of, cardIds, gen: 1 }).polygons.length;
  // The small box has an area of 100 against a median of 5040, so it goes unless it has a match.
  // With only two outlines nothing is dropped.
  expect([left(), left([['7'], null, null]), left(undefined, polygons.slice(0, 2))]).toEqual([2, 3, 2]);
});

test('a pocket keeps its card for 300 ms and its place for 500, and moves with the page', () => {
  const ids = [...'abcdefghi'].map((id) => [id]);
  let state = updateBinder(null, { polygons: page(), cardIds: ids, gen: 1 }, 0);
  const moved = page(0, 8, 5);
  state = updateBinder(state, { polygons: moved.slice(1), gen: 1 }, 250);
  // The eight seen pockets come first; the one that isn't seen follows, moved by the median shift
  // of 8 and 5.
  expect(names(state)).toBe('bcdefghia');
  expect(state.slots[8]!.polygon).toEqual(moved[0]);
  // At 350 the names from time 0 are over 300 ms old, but the unseen pocket's place is still
  // within its 500.
  state = updateBinder(state, { polygons: moved.slice(1), gen: 1 }, 350);
  expect(names(state)).toBe('---------');
  // Only the pocket last seen at 0 goes. The eight seen at 350 last until 850.
  state = updateBinder(state, { polygons: [], gen: 1 }, 501);
  expect(state.slots).toHaveLength(8);
  expect(updateBinder(state, { polygons: [], gen: 1 }, 851).slots).toEqual([]);
});

test('with little room, pockets with a card stay', () => {
  const before = updateBinder(
    null,
    { polygons: [0, 1, 2, 3].map((at) => box(at * 100, 500)), cardIds: [null, ['x'], null, ['y']], gen: 1 },
    0,
  );
  // Seven new outlines leave room for two of the four old pockets, so both with a card stay. Nine
  // leave none.
  expect(names(updateBinder(before, { polygons: page().slice(0, 7), gen: 1 }, 100))).toBe('-------xy');
  expect(updateBinder(before, { polygons: page(), gen: 1 }, 100).slots).toHaveLength(9);
});

test('a press takes a tilted page row by row, and tells the pockets without a card', () => {
  const order = [4, 0, 8, 2, 6, 1, 7, 3, 5];
  const tilted = page(18);
  const polygons = order.map((at) => tilted[at]!);
  // The result holds places in the shuffled list; order turns them back into page numbers, which
  // must then run from 0 to 8.
  expect(readingOrder(polygons).map((at) => order[at])).toEqual([...order.keys()]);
  const cardIds = order.map((at) => (at === 4 ? null : [String(at), 'other']));
  const commit = commitBinder(updateBinder(null, { polygons, cardIds, gen: 1 }, 0));
  // Pocket 4 has no match and so no group; its outline is told separately.
  expect(commit.groups.map(([best]) => best!.id).join('')).toBe('01235678');
  expect(commit.unmatched).toEqual([tilted[4]]);
});
