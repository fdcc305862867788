/*
 * Pins down what a single copy is worth in dollars and how market prices are rounded. Each case
 * lays its few differences over a plain ungraded copy and a card priced at 10, then passes both to
 * `rowUnitValueUsd` together with a fixed currency conversion. A null result means that no value
 * can be told, which is not the same as a worth of 0.
 */
import { expect, test, vi } from 'vitest';
import { roundMarket, rowUnitValueUsd, type ItemPriceInput, type RowValueInput } from './valuation';

vi.mock('@platform/reports', () => import('./testing/reports'));

const COPY: RowValueInput = {
  condition: null,
  customValue: null,
  customValueCurrency: null,
  modifierPercent: null,
  grade: null,
};
/**
 * The prices all differ, so that a result shows which one was used: 99 can only be the headline
 * and 10 the price of the printing.
 */
const CARD: ItemPriceInput = {
  categoryId: 3,
  productType: 1,
  hasPrintings: true,
  headline: 99,
  variantPrice: 10,
  variantConditions: null,
  variantGraded: { psa10: 100.4, bgs10b: 900, cgc10p: 500, '9': 40, '9.5': 70 },
};
/**
 * Without any market price only a custom value can still count. The case that uses this expects 5
 * and not 7.5, so the modifier of 50 leaves a custom value alone.
 */
const UNLISTED = { ...CARD, headline: null, variantPrice: null, variantGraded: null };
/**
 * Only LP has its own price, and 8.123 is rounded to 8.12. MP then falls back on a share of the
 * near-mint price, not of this one: 10 × 0.525 = 5.25.
 */
const PLAYED = { lp: 8.123, mp: null, hp: null, dmg: null };
/**
 * The name matters as well as the number: two tens below are told apart from a plain one by
 * "Pristine" and "Black Label".
 */
const graded = (company: string, number: number | null, name = 'Gem Mint') => ({
  grade: { company, number, name },
});

/** Two euros are a dollar here, and nothing is known of yen. */
const toUsd = (amount: number, currency: string | null) =>
  currency === 'JPY' ? null : currency === 'EUR' ? amount / 2 : amount;

/**
 * Derived values stay unrounded: 12.34 × 0.525 = 6.4785, and 12.35 euros are 6.175 dollars. A
 * modifier replaces the condition's share, so HP with +10 gives 10 × 1.1 = 11.
 */
const CASES: [
  what: string,
  worth: number | null,
  copy: Partial<RowValueInput>,
  item?: Partial<ItemPriceInput>,
][] = [
  ['a near-mint card', 10, { condition: 'NM' }],
  ['one that says nothing of its condition', 10, {}],
  ['an unknown condition', 10, { condition: 'EX' }],
  ['a card without printings', 99, { condition: 'LP' }, { hasPrintings: false }],
  ['a card without a price', null, {}, { variantPrice: null }],

  ['a custom value in its own currency', 6.175, { customValue: 12.35, customValueCurrency: 'EUR' }],
  ['a custom value of nothing', 0, { customValue: 0 }],
  ['a custom value without a known rate', null, { customValue: 5, customValueCurrency: 'JPY' }],
  ['a custom value of a card that is no longer listed', 5, { customValue: 5, modifierPercent: 50 }, UNLISTED],

  ['played, without a price of its own', 7.5, { condition: 'LP' }],
  ['played, with a price of its own', 8.12, { condition: 'LP' }, { variantConditions: PLAYED }],
  ['played worse than what is priced', 5.25, { condition: 'MP' }, { variantConditions: PLAYED }],
  ['played, in Chinese', 6.4785, { condition: 'MP' }, { categoryId: 1001, variantPrice: 12.34 }],
  ['a dented sealed product', 10, { condition: 'LP' }, { productType: 2 }],
  ['a modifier, which takes the place of the condition', 11, { condition: 'HP', modifierPercent: 10 }],
  ['a modifier that takes everything', 0, { modifierPercent: -100 }],

  ['a graded copy with a modifier', 120, { ...graded('psa', 10), modifierPercent: 20 }],
  ['a Black Label', 900, graded('bgs', 10, 'Pristine (Black Label)')],
  ['a Pristine', 500, graded('cgc', 10, 'Pristine')],
  ['a nine, whoever says so', 40, graded('tag', 9)],
  ['a ten of a company without prices', null, graded('ags', 10)],
  ['a grade between the priced ones', null, graded('psa', 8.5)],
  ['a copy that is only authentic', null, graded('psa', null)],
];

test.each(CASES)('%s is worth %s', (_, worth, copy, item) => {
  const value = rowUnitValueUsd({ ...COPY, ...copy }, { ...CARD, ...item }, toUsd);
  // Ten digits forgive floating-point noise but not a value rounded to the cent, such as 6.48 for
  // 6.4785.
  expect(value).toEqual(worth === null ? null : expect.closeTo(worth, 10));
});

test('prices are rounded to the cent, and from a hundred on to the dollar', () => {
  // 1.005 and 2.675 have no exact binary form and lie just below the half cent, so they go down,
  // while 0.125 is exact and goes up. 99.999 is still rounded by the cent, and 100.5 by the
  // dollar.
  const prices = [0.125, 0.994, 1.005, 2.675, 8.123, 99.999, 100.5, 150.49];
  expect(prices.map(roundMarket)).toEqual([0.13, 0.99, 1, 2.67, 8.12, 100, 101, 150]);
});
