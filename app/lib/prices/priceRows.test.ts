/*
 * Checks the rows for printings, played copies and grades on one card with three printings, whose
 * gaps and odd fractions bring out missing prices and rounding. The currency's rate is changed in
 * place to 0 where a test needs prices that can't be converted, and is set back to 1 before each
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';

const currency = vi.hoisted(() => ({ code: 'USD', symbol: '$', rate: 1 }));
vi.mock('@app/store/handle', () => ({ store: { getState: () => ({ loginReducer: { currency } }) } }));

import type { CatalogItem } from '@app/lib/catalog/queries';
import {
  conditionPriceRows,
  conditionPrintingChoices,
  gradedBarLayout,
  gradedPriceRows,
  itemVariantPrices,
  shownConditionPrinting,
  variantPriceRows,
} from './priceRows';

const money = currency as never;
const played = (prices: object) => ({ lp: null, mp: null, hp: null, dmg: null, ...prices });
const CARD = {
  categoryId: 3,
  productType: 1,
  variants: ['n', 'h', 'rh'],
  prices: { n: null, h: 12.345, rh: 250.4 },
  conditionPrices: { h: played({ hp: 3.456, lp: 100.5 }), rh: played({ dmg: 2 }), n: played({}) },
  gradedPrices: { n: { psa10: 100.4, '9': 0.456, bgs10: 300 } },
} as unknown as CatalogItem;

beforeEach(() => void (currency.rate = 1));

const marketsOf = (item: CatalogItem) =>
  variantPriceRows(itemVariantPrices(item), money).map(({ market }) => market);

// Sorting makes the check independent of the order of printings. A hyphen marks a missing price,
// an en dash one that can't be converted.
test('printings have their prices told apart, where there are several', () => {
  expect(marketsOf(CARD).sort()).toEqual(['$12.35', '$250', '-']);
  expect(marketsOf({ ...CARD, prices: { h: 5 } })).toEqual([]);
  currency.rate = 0;
  expect(marketsOf(CARD).sort()).toEqual(['-', '–', '–']);
});

test('played copies have prices in the printing that was chosen, or in the first that is priced', () => {
  const choices = conditionPrintingChoices(CARD);
  expect(choices.map(({ code }) => code)).toEqual(['h', 'rh']);
  expect(shownConditionPrinting(CARD, choices, 'rh')).toBe('rh');
  // Printing n has no played prices and so is no choice. It has no market price either, which
  // makes h the first priced one.
  expect(shownConditionPrinting(CARD, choices, 'n')).toBe('h');
  // The rows run from LP to DMG whatever the order in the item, and conditions without a price are
  // left out.
  expect(conditionPriceRows(CARD, 'h', money)).toEqual([
    { condition: 'LP', price: '$101' },
    { condition: 'HP', price: '$3.46' },
  ]);
  // Each change alone is enough to leave the card without condition prices, although the item
  // still holds them.
  for (const other of [{ categoryId: 1001 }, { productType: 2 }]) {
    const item = { ...CARD, ...other } as CatalogItem;
    expect([conditionPrintingChoices(item), conditionPriceRows(item, 'h', money)]).toEqual([[], []]);
  }
  currency.rate = 0;
  expect(conditionPriceRows(CARD, 'h', money)).toEqual([]);
});

// Values are rounded before they are scaled: 100.4 becomes 100 and 0.456 becomes 0.46, so the
// second bar is 0.46 / 100 = 0.0046. The 300 of bgs10 is kept out of the scale; otherwise psa10
// would fill only a third of it.
test('graded prices stand on one scale, but for the tens of other companies', () => {
  const { bars, tens } = gradedBarLayout(gradedPriceRows(CARD, 'n', money));
  expect(bars).toEqual([
    { tier: 'psa10', price: '$100', value: 100, fraction: 1 },
    { tier: '9', price: '$0.46', value: 0.46, fraction: 0.0046 },
  ]);
  expect(tens.map(({ tier }) => tier)).toEqual(['bgs10']);
});
