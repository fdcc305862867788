/*
 * Checks what completing a set costs, how far the user has come, and how its value and price
 * changes are spread over its cards. The cases build sets with `card` and `cards` and hand them
 * straight to the functions, which need nothing but the rows. Ids follow the order of the cards in
 * `cards`, so the expected lists of ids can be read off the prices. Null prices run through most
 * cases, because they must count as cards without adding to any sum.
 */
import { expect, test } from 'vitest';
import type { SetCardRow } from '@app/lib/userData/joins';
import {
  completionByRarity,
  costCurve,
  isSecretRare,
  masterSetCost,
  missingChase,
  setProgress,
} from './setProgress';
import { chaseShares, ownedSetValueShare, setMovers, setValueOf, topCards, valueByRarity } from './setValue';

const UNMOVED = { '7d': null, '30d': null, '3m': null, '6m': null, '1yr': null };

/** A card at a price, of which the user has the given printings. */
const card = (
  itemId: number,
  headlineUsd: number | null,
  { ownedPrintings = [], ...fields }: Partial<SetCardRow> = {},
): SetCardRow => ({
  ...{ itemId, headlineUsd, ownedPrintings },
  number: null,
  rarityBucket: 'C',
  pct: UNMOVED,
  printings: [{ code: 'n', usd: headlineUsd }],
  owned: ownedPrintings.length > 0,
  watched: false,
  ...fields,
});

/**
 * Matches the code of the default printing in `card`, so such a card counts as owned in the master
 * set too.
 */
const have = { ownedPrintings: ['n'] };
/**
 * Owned cards come first with ids from 1, and the missing ones follow. The owned ones cost 7, a
 * price that must not turn up in the cost of completion.
 */
const cards = (prices: readonly (number | null)[], owned = 0) => [
  ...Array.from({ length: owned }, (_, place) => card(place + 1, 7, have)),
  ...prices.map((price, place) => card(owned + place + 1, price)),
];
const ids = (rows: readonly { itemId: number }[]) => rows.map(({ itemId }) => itemId);

test('the way to the whole set goes from the cheapest card to the dearest', () => {
  // Of 10 cards, 75 % means 8, two more than the 6 owned: 0.5 + 2 = 2.5. The mark for 100 % is
  // absent, since the fourth missing card has no price and the curve ends at 0.9.
  expect(costCurve(cards([2, 0.5, 10, null], 6))).toEqual({
    points: [
      { share: 0.6, spentUsd: 0 },
      { share: 0.7, spentUsd: 0.5 },
      { share: 0.8, spentUsd: 2.5 },
      { share: 0.9, spentUsd: 12.5 },
    ],
    marks: [
      { pct: 75, share: 0.8, spentUsd: 2.5 },
      { pct: 90, share: 0.9, spentUsd: 12.5 },
    ],
    ...{ costUsd: 12.5, missing: 4, unpriced: 1 },
    tail: { count: 1, share: 0.8 },
  });
  // The prices arrive from 12 down to 1, so the curve has to sort them. Of 15 cards, 75 % rounds
  // up to 12, nine more than the 3 owned, and 1 to 9 add up to 45.
  const twelve = costCurve(
    cards(
      Array.from({ length: 12 }, (_, place) => 12 - place),
      3,
    ),
  );
  expect(twelve.marks.map(({ pct, spentUsd }) => [pct, spentUsd])).toEqual([
    [75, 45],
    [90, 66],
    [100, 78],
  ]);
  expect(twelve.tail).toEqual({ count: 2, share: 23 / 78 });
  const whole = { points: [{ share: 1, spentUsd: 0 }], marks: [], costUsd: 0, missing: 0, tail: null };
  expect(costCurve(cards([], 4))).toMatchObject(whole);
  expect(costCurve(cards([3], 3)).tail).toBeNull();
  // An empty set starts at a share of 0, not at the NaN of 0 / 0.
  expect(costCurve([]).points).toEqual([{ share: 0, spentUsd: 0 }]);
});

test('progress counts cards, printings and what is numbered beyond the set', () => {
  const both = [
    { code: 'n', usd: 1 },
    { code: 'h', usd: null },
  ];
  // The code "gone" is in no card's printings, so it adds nothing to the master set, though it
  // still makes card 2 owned in the base count.
  const set = [
    card(1, 1, { number: '1/2', printings: both, ownedPrintings: ['n', 'gone'] }),
    card(2, 1, { number: '2/2', ownedPrintings: ['gone'] }),
    card(3, 5, { number: '3 / 2' }),
  ];
  expect(setProgress(set)).toEqual({
    base: { owned: 2, total: 3 },
    master: { owned: 1, total: 4 },
    secret: { owned: 0, total: 1 },
  });
  expect(setProgress(set.slice(0, 2)).secret).toBeNull();
  expect(masterSetCost(set)).toEqual({ costUsd: 6, missing: 3, unpriced: 1 });
  const printed = ['201/165', '165/165', '001/100', 'TG01/TG30', '12', null];
  expect(printed.map(isSecretRare)).toEqual([true, false, false, false, false, false]);
});

test('rarities that are complete come last, and before them those that nobody can reckon', () => {
  const set = [
    card(1, 1, { ...have, rarityBucket: 'U' }),
    card(2, null, { rarityBucket: 'R' }),
    card(3, 50, { rarityBucket: 'SR' }),
    card(4, 4),
  ];
  // "R" has a cost of 0 only because its missing card has no price; by cost alone it would come
  // first.
  expect(completionByRarity(set).map(({ key, costUsd, complete }) => [key, costUsd, complete])).toEqual([
    ['C', 4, false],
    ['SR', 50, false],
    ['R', 0, false],
    ['U', 0, true],
  ]);
  expect(ids(missingChase(set, 5))).toEqual([3, 4]);
});

test('the value of a set by rarity, and how much of it its dearest cards hold', () => {
  const set = [
    ...cards([1, 3, null, 20, 10]),
    card(9, 0.5, { rarityBucket: 'PR' }),
    card(8, null, { rarityBucket: 'U' }),
  ];
  expect(setValueOf(set)).toEqual({ valueUsd: 34.5, priced: 5, total: 7, bulk: 1 });
  const { rows, unpriced } = valueByRarity(set, ['U', 'C']);
  // The median of 1, 3, 10 and 20 is the mean of the middle two, 6.5. "PR" isn't in the given
  // order, so it follows those that are.
  expect(rows).toMatchObject([
    { key: 'U', valueUsd: 0, share: 0, priced: 0, medianUsd: null, topUsd: null },
    { key: 'C', valueUsd: 34, cards: 5, priced: 4, medianUsd: 6.5, topUsd: 20 },
    { key: 'PR', medianUsd: 0.5 },
  ]);
  expect(unpriced).toBe(2);
  expect(ids(topCards(cards([5, 50, null, 5, 20]), 4))).toEqual([2, 5, 1, 4]);
  // With five prices, the top 10 would be the whole set, so that entry is left out.
  expect(chaseShares(cards([5, 50, 10, 5, 20]))).toEqual([
    { count: 1, share: 50 / 90 },
    { count: 3, share: 80 / 90 },
  ]);
  expect(chaseShares(cards([0, 0]))).toEqual([]);
  expect(ownedSetValueShare(set, new Set([4, 3]))).toBe(20 / 34.5);
  expect(ownedSetValueShare(cards([null]), new Set([1]))).toBeNull();
});

test('movers are cards that are worth something, then and now', () => {
  const moved = (itemId: number, price: number | null, change: number) =>
    card(itemId, price, { pct: { ...UNMOVED, '7d': change } });
  // Card 1 is worth 1.5 now but was about 0.94 before, below the minimum of 1. Card 3 fell by 100
  // %, from which no earlier price can be reckoned. Card 7 would lead, but is excluded until the
  // last check.
  const set = [
    moved(1, 1.5, 60),
    moved(2, 12, 10),
    moved(3, 12, -100),
    moved(4, 12, 4.9),
    moved(5, null, 50),
    moved(6, 3, -20),
    moved(7, 12, 80),
    moved(8, 4, 10),
  ];
  const { gainers, losers } = setMovers(set, '7d', 5, new Set([7]));
  expect([ids(gainers), ids(losers)]).toEqual([[2, 8], [6]]);
  expect(ids(setMovers(set, '7d', 1, null).gainers)).toEqual([7]);
});
