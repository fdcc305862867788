/*
 * Checks values of single cards and of a user's copies against one cached card, a currency with a
 * rate of 2 and a list of rows that tests fill. The mocks' factories run before the imports, so
 * what they use is made in vi.hoisted.
 */
import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

const currency = vi.hoisted(() => ({ code: 'USD', symbol: '$', rate: 2 }));
const rows = vi.hoisted((): unknown[] => []);
const CARD = vi.hoisted(() => ({
  categoryId: 3,
  productType: 1,
  active: true,
  variants: ['n', 'h'],
  headline: 9,
  prices: { n: 1.5, h: 123.6 },
  conditionPrices: {},
  gradedPrices: {},
}));
vi.mock('@app/store/handle', () => ({ store: { getState: () => ({ loginReducer: { currency } }) } }));
// Card 1 is the one item in the cache, under a number or a string; card 2 stands for an unknown
// one.
vi.mock('@app/lib/catalog/itemCache', () => ({
  peekItem: (id: unknown) => (String(id) === '1' ? CARD : undefined),
}));
vi.mock('@app/lib/userData/reads', () => ({ getItemRows: () => rows }));
vi.mock('@app/lib/currency', () => ({ toUsd: (amount: number) => amount }));

import {
  getCollectedValue,
  getValue,
  getValueConvertedWithSymbol,
  getValueForPreferredVariant,
} from './cardValues';

const copy = (quantity: number, customValue: number | null = null) => ({
  quantity,
  customValue,
  variant: 'n',
  condition: null,
  grade: null,
  modifierPercent: null,
  customValueCurrency: null,
});

test('a card is worth what its printing is, in dollars or as the user reads it', () => {
  expect([getValue(1), getValue(1, 'h'), getValue(2)]).toEqual([1.5, 124, null]);
  expect([getValueForPreferredVariant(1, 'h'), getValueForPreferredVariant('2')]).toEqual([124, null]);
  expect(getValueConvertedWithSymbol('1')).toBe('$3.00');
});

test('all copies count, those of an unknown card by what their owner says', () => {
  expect([getCollectedValue(1), getCollectedValue(1, true)]).toEqual(['0', '$0']);
  // For card 1 that is 2 × 1.5 + 10 = 13 dollars, shown as $26. For card 2 the copies without a
  // custom value count as nothing, which leaves 10 dollars, or $20.
  rows.push(copy(2), copy(1, 10));
  expect([getCollectedValue(1, true), getCollectedValue(2, true)]).toEqual(['$26', '$20']);
});
