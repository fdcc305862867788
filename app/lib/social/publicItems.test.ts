/*
 * Checks how a collector's rows are merged and valued card by card. The catalogue here holds card
 * 1 only, so the rows of card 2 show what happens to copies that can't be looked up. The same rows
 * are valued twice, with values shown and with values hidden.
 */
import '@app/testing/browser';
import { expect, test } from 'vitest';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { PublicListItem } from '@app/services/social';
import { valuePublicItems } from './publicItems';

const copies = (itemId: number, quantity: number, fields: Partial<PublicListItem> = {}) =>
  ({ itemId, quantity, variant: 'n', condition: null, customValue: null, ...fields }) as PublicListItem;

const card = {
  categoryId: 3,
  productType: 1,
  active: true,
  variants: ['n', 'h'],
  prices: { n: 2, h: 5 },
  conditionPrices: {},
  gradedPrices: {},
} as unknown as CatalogItem;

const ITEMS = [
  copies(1, 2),
  copies(1, 1, { variant: 'h' }),
  copies(1, 0),
  copies(1, NaN),
  copies(1, 1, { customValue: 10, customValueCurrency: 'XXX' }),
  copies(2, 3, { customValue: 10 }),
];

test("another collector's copies are valued card by card, and only counted where values are hidden", () => {
  const value = (hideValues: boolean) => {
    const toUsd = (amount: number, currency: string | null) => (currency === 'XXX' ? null : amount);
    const { totalUsd, byItem } = valuePublicItems(ITEMS, new Map([['1', card]]), toUsd, hideValues);
    return { totalUsd, ...Object.fromEntries(byItem) };
  };
  // Card 1 comes to 2 × 2 for its 'n' copies plus 5 for the 'h' one. The rows of 0 and NaN are
  // skipped whole, while the copy priced in 'XXX' converts to null and so counts towards the 4 but
  // adds no value.
  expect(value(false)).toEqual({
    totalUsd: 9,
    1: { quantity: 4, valueUsd: 9 },
    2: { quantity: 3, valueUsd: null },
  });
  expect(value(true)).toEqual({
    totalUsd: null,
    1: { quantity: 4, valueUsd: null },
    2: { quantity: 3, valueUsd: null },
  });
});
