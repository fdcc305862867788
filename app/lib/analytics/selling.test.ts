/*
 * Checks the selling, movers, milestone, holdings and grading analyses against small hand-made
 * collections with exact results. Each case builds its rows with `row`, passes them straight to
 * one analysis and compares the plain values that come back, so the cases share no rows. Many of
 * the rows are there to be left out: slabs, sealed products, unpriced copies and prices right at a
 * limit. A changed threshold or tie-break therefore shows up here as a missing, additional or
 * misplaced item.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';
import { analyticsRow as row } from '@app/testing/analyticsRow';

// Vitest hoists this call above the imports, so the analyses imported below already load with the
// test's key-value module.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

import { gradingOffered } from './grading';
import { gradingCandidates } from './gradingCandidates';
import { concentration, topHoldings } from './holdings';
import { itemMilestones, rankOwnedMovers } from './ownedMovers';
import { bulk, duplicates, illiquidShare, runUps } from './selling';

const PSA_10 = { company: 'psa', name: 'GEM-MT', number: 10 };

// Item 1's two raw copies come to 17.5, less the dearest at 10 leaves 7.5; its lone slab forms a
// group of its own without extras. Item 3 has no price, so its spare copy counts in the quantity
// but adds 0. The sealed item 4 is left out.
test('every copy but the most valuable of a printing is a duplicate, whatever its list and condition', () => {
  const rows = [
    row({ itemId: 1, unitUsd: 10 }),
    row({ itemId: 1, unitUsd: 7.5, condition: 'LP', listId: '2' }),
    row({ itemId: 1, unitUsd: 90, grade: PSA_10 }),
    row({ itemId: 2, unitUsd: 2, qty: 3 }),
    row({ itemId: 3, qty: 2 }),
    row({ itemId: 4, unitUsd: 5, qty: 4, productType: 2 }),
  ];
  expect(duplicates(rows)).toEqual({
    extrasQty: 4,
    extrasValueUsd: 11.5,
    items: [
      { itemId: 1, variant: 'n', grade: '', extrasQty: 1, extrasValueUsd: 7.5 },
      { itemId: 2, variant: 'n', grade: '', extrasQty: 2, extrasValueUsd: 4 },
      { itemId: 3, variant: 'n', grade: '', extrasQty: 1, extrasValueUsd: 0 },
    ],
  });
});

test('a dollar is no bulk, and a card without a price isn’t either', () => {
  const rows = [row({ unitUsd: 0.99, qty: 2 }), row({ unitUsd: 1 }), row({})];
  expect(bulk(rows)).toEqual({ qty: 2, valueUsd: 1.98 });
});

// The price before the rise is reckoned back: 12 after 20 % was 10, while 10 after 1000 % was
// about 0.91, below the minimum of 1. One raw copy that follows the market is enough to tell of
// the card, and then the slab's 12 counts in the held value too, hence 24.
test.each([
  ['rose to a price worth selling at', [{ unitUsd: 12, pct: 20 }], [12]],
  ['is still cheap', [{ unitUsd: 9.99, pct: 20 }], []],
  ['cost next to nothing before', [{ unitUsd: 10, pct: 1000 }], []],
  ['fell', [{ unitUsd: 12, pct: -5 }], []],
  ['is in a slab', [{ unitUsd: 12, pct: 20, grade: PSA_10 }], []],
  ['was valued by hand', [{ unitUsd: 12, pct: 20, basis: 'fixed' }], []],
  [
    'is held raw and in a slab',
    [
      { unitUsd: 12, pct: 20, grade: PSA_10 },
      { unitUsd: 12, pct: 20 },
    ],
    [24],
  ],
] as const)('a run-up is worth telling when the card %s', (_, copies, held) => {
  const rows = copies.map(({ pct, ...fields }) => row({ ...fields, pct: { '3m': pct } }));
  expect(runUps(rows, '3m', null).map(({ heldValueUsd }) => heldValueUsd)).toEqual(held);
  expect(runUps(rows, '3m', new Set([1]))).toEqual([]);
});

// Items 1 and 3 rarely sell, but 3 has no price, so the share is 1 of 4. Without any value there
// is nothing to divide by, and the result is null.
test('how much hardly ever sells is told only once that is known', () => {
  const rows = [row({ unitUsd: 1 }), row({ itemId: 2, unitUsd: 3 }), row({ itemId: 3 })];
  expect(illiquidShare(rows, null)).toBeNull();
  expect(illiquidShare(rows, new Set([1, 3]))).toBe(0.25);
  expect(illiquidShare([row({})], new Set([1]))).toBeNull();
});

test('the largest changes come first, and an item counts once, as its raw copies', () => {
  const moved = (itemId: number, unitUsd: number, change: number) =>
    row({ itemId, unitUsd, pct: { '7d': change } });
  // The slab of item 5 stays out despite its rise of 50 %. Item 3 stands before item 2 here, so
  // that their equal changes prove the order by id.
  const rows = [
    row({ itemId: 5, unitUsd: 500, grade: PSA_10, headlineUsd: 20, pct: { '7d': 50 } }),
    moved(3, 20, 10),
    moved(2, 20, 10),
    moved(2, 20, 10),
    moved(1, 10, 900),
    moved(4, 20, 4.9),
    moved(6, 20, -30),
  ];
  const { gainers, losers } = rankOwnedMovers(rows, '7d', 3);
  expect(gainers.map(({ itemId }) => itemId)).toEqual([1, 2, 3]);
  expect(losers.map(({ itemId }) => itemId)).toEqual([6]);
});

// A milestone counts when the week's rise crossed it: 520 after 10 % was about 473. From 400 to
// 1000 both 500 and 1000 are passed, and the higher is told. Landing exactly on 100 is enough, but
// falling through 500 is not told.
test.each([
  [520, 10, 500],
  [1000, 150, 1000],
  [100, 1, 100],
  [99.99, 50, undefined],
  [620, 5, undefined],
  [490, -10, undefined],
])('at $%d after %d %% in a week, the milestone is %s', (unitUsd, change, threshold) =>
  expect(itemMilestones([row({ unitUsd, pct: { '7d': change } })])[0]?.threshold).toBe(threshold),
);

test('raw copies and slabs of a card are holdings of their own', () => {
  const rows = [
    row({ unitUsd: 10, qty: 2 }),
    row({ unitUsd: 80, grade: PSA_10 }),
    row({ itemId: 2, unitUsd: 0 }),
    row({ itemId: 3, unitUsd: 50, productType: 2 }),
  ];
  const held = topHoldings(rows, { product: 'cards', limit: 5 });
  expect(held.map(({ key, qty }) => [key, qty])).toEqual([
    ['1|PSA 10', 1],
    ['1|', 2],
  ]);
});

// Sealed products count in the total but not among the top cards: five cards of 100 beside 600
// make 1100. Half of that is 550, which the cards' 500 can't reach, so `halfCount` is null.
test.each([
  [[50, 20, 10, 10, 5, 5], 0, { top1Share: 0.5, halfCount: 1, itemCount: 6 }],
  [[100, 100, 100, 100, 100], 600, { top1Share: 100 / 1100, top10Share: 500 / 1100, halfCount: null }],
])('cards of $%j beside $%d of sealed products', (prices, sealed, stats) => {
  const rows = prices.map((unitUsd, itemId) => row({ itemId, unitUsd }));
  const boxes = row({ itemId: 99, unitUsd: sealed, productType: 2 });
  expect(concentration([...rows, boxes])).toMatchObject(stats);
  // Four cards are too few for a result, whatever the sealed products are worth.
  expect(concentration([...rows.slice(0, 4), boxes])).toBeNull();
});

test('grading is worth it where the grade’s price beats the dearest raw copy and the fee', () => {
  const tiers = (psa10: number) => JSON.stringify({ psa10 });
  const rows = [
    row({ itemId: 9, unitUsd: 30, gradedTiersJson: tiers(100) }),
    row({ itemId: 9, unitUsd: 40, gradedTiersJson: tiers(100), listId: '2' }),
    row({ itemId: 10, unitUsd: 40, gradedTiersJson: tiers(100) }),
    row({ itemId: 11, unitUsd: 100, gradedTiersJson: tiers(100) }),
    row({ itemId: 12, unitUsd: 5, gradedTiersJson: JSON.stringify({ 9: 50 }) }),
    row({ itemId: 13, unitUsd: 5, gradedTiersJson: tiers(500), condition: 'LP' }),
    row({ itemId: 14, gradedTiersJson: tiers(500) }),
  ];
  const told = (cost: number | null) => {
    const { candidates, withTier, aboveRaw } = gradingCandidates(rows, 'psa10', cost);
    return [candidates.map(({ itemId, qty, upsideUsd }) => [itemId, qty, upsideUsd]), withTier, aboveRaw];
  };
  // Item 9 gains 100 - 40 - 25 = 35, reckoned from its dearer copy. Item 11 has the tier but
  // doesn't beat its raw price of 100, so it counts in `withTier` alone.
  expect(told(25)).toEqual([[[9, 2, 35], [10, 1, 35]], 3, 2]); // prettier-ignore
  expect(told(60)).toEqual([[], 3, 2]);
  expect(told(null)).toEqual(told(-5));
  // The offer is wider than the candidates: these two rows yield none above, yet grading is
  // offered for them.
  expect(gradingOffered(rows.slice(5))).toBe(true);
  expect(gradingOffered([row({ grade: PSA_10 }), row({ productType: 2 })])).toBe(false);
});
