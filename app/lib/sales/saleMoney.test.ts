/*
 * Checks the sums of a sale and the days its copies were held, above all where a missing value
 * must give null and not a wrong number.
 */
import { expect, test } from 'vitest';
import { holdDaysOf, saleMoney, type SaleMoneyInput } from './saleMoney';

/**
 * The price is for the whole sale, the purchase price for one copy: 50 − 5 − 3 = 42 net, 2 × 10 =
 * 20 cost, 22 profit.
 */
const SALE: SaleMoneyInput = {
  quantity: 2,
  soldPrice: 50,
  soldPriceCurrency: 'USD',
  fees: 5,
  shipping: 3,
  purchasePrice: 10,
  purchasePriceCurrency: 'USD',
  purchaseDate: '2026-02-27',
  acquiredAt: null,
  soldDate: '2026-03-02',
};
const toUsd = (amount: number, currency: string | null) => (currency === 'USD' ? amount : null);

test.each([
  ['all known', {}, { revenueUsd: 50, netUsd: 42, costUsd: 20, profitUsd: 22, holdDays: 3 }],
  ['without costs', { fees: null, shipping: null }, { feesUsd: 0, shippingUsd: 0, netUsd: 50 }],
  [
    'sold for a currency without a rate',
    { soldPriceCurrency: 'XYZ' },
    { netUsd: null, costUsd: 20, profitUsd: null },
  ],
  ['never paid for', { purchasePrice: null }, { netUsd: 42, costUsd: null, profitUsd: null }],
] as const)('the money of a sale, %s', (_, sale, money) => {
  expect(saleMoney({ ...SALE, ...sale }, toUsd)).toMatchObject(money);
});

test('copies are held from their purchase on, or else from the day they came into the collection', () => {
  expect(holdDaysOf('2026-03-02', '2026-03-02', null)).toBe(0);
  expect(holdDaysOf('2026-03-02', '2026-03-03', null)).toBeNull();
  // 30 February doesn't exist, and a purchase date that is given, even an impossible one, keeps
  // `acquiredAt` from being used.
  expect(holdDaysOf('2026-03-02', '2026-02-30', '2026-03-01T12:00:00Z')).toBeNull();
  // Month 1 is February. The time is local, so the day stays the 28th even where UTC has already
  // reached 1 March.
  expect(holdDaysOf('2026-03-02', null, new Date(2026, 1, 28, 23, 30).toISOString())).toBe(2);
  expect(holdDaysOf('2026-03-02', null, null)).toBeNull();
});
