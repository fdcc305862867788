/*
 * Tests the functions behind the sale sheets without rendering anything: the correction made from
 * an edited form, the data of a new sale, the faults of a form and its summary. Most cases build a
 * form from a record or row, patch a few fields and compare the result.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import type { SaleRecord } from '@app/lib/userData/salesTable';
import {
  buildSaleChanges,
  buildSellData,
  initialEditForm,
  initialSellForm,
  saleFormErrors,
  saleSummary,
} from './saleForm';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
// Stands in for the whole store and offers just the currency code, so code under test that reads
// other state would find undefined.
vi.mock('@app/store/handle', () => ({
  store: { getState: () => ({ loginReducer: { currency: { code: 'EUR' } } }) },
}));

const grade = { company: 'psa', name: 'MINT', number: 9, cert: '77' };
/**
 * Holds values that a form could easily distort: a quantity above the sheet's limit of 999, a
 * price with three decimals and a venue in free text. The first expectation below shows that they
 * survive an untouched form.
 */
const SALE = {
  quantity: 1200,
  soldPrice: 12.5,
  soldPriceCurrency: 'USD',
  soldDate: '2026-03-01',
  fees: null,
  shipping: 3,
  venue: 'A fair',
  soldNote: null,
  purchasePrice: 1.235,
  purchasePriceCurrency: 'USD',
  purchaseDate: null,
  notes: null,
  grade: null,
} as SaleRecord;

test('a correction holds what the user has changed, and nothing else', () => {
  const form = initialEditForm(SALE, 'EUR');
  const changes = (patch: object) => buildSaleChanges({ ...form, ...patch }, SALE);
  expect(changes({})).toEqual({});
  expect(changes({ venue: 'ebay' })).toEqual({ venue: 'ebay' });
  expect(changes({ quantity: 999 })).toEqual({ quantity: 999 });
  // The point is read as a thousands separator and the comma as the decimal sign, which gives
  // 1250. A note of blanks counts as no note, equals the stored null and so is left out.
  expect(changes({ feesText: '1.250,00', noteText: '  ' })).toEqual({ fees: 1250 });
  // Amount and currency travel as a pair: emptying the amount clears both, and changing just the
  // currency sends the amount along.
  expect(changes({ purchaseText: ' ' })).toEqual({ purchasePrice: null, purchasePriceCurrency: null });
  expect(changes({ purchaseCurrency: 'EUR' })).toEqual({
    purchasePrice: 1.235,
    purchasePriceCurrency: 'EUR',
  });
});

test('all copies of an entry are sold, or the one that has a certificate', () => {
  const row = { clientId: 'a', quantity: 5, grade: null } as never;
  const today = { displayCurrency: 'EUR', today: '2026-03-01' };
  const form = { ...initialSellForm(row, today), priceText: '10' };
  expect(buildSellData(form, row)).toMatchObject({ quantity: 5, soldPrice: 10, soldPriceCurrency: 'EUR' });
  // The row has the last word: 4 copies are asked for, 2 are left, 2 are sold.
  expect(buildSellData({ ...form, quantity: 4 }, { ...(row as object), quantity: 2 } as never).quantity).toBe(
    2,
  );
  const slab = { clientId: 'a', quantity: 3, grade } as never;
  expect(initialSellForm(slab, today).quantity).toBe(1);
});

test('a sale needs a price, and profit is told only with one', () => {
  const form = initialEditForm(SALE, 'EUR');
  // Each field is wrong in its own way: no price, negative fees, a day that the calendar doesn't
  // have, and letters for the purchase price.
  const wrong = { ...form, priceText: '', feesText: '-1', soldDate: '2026-02-30', purchaseText: 'x' };
  const errors = { price: 'priceRequired', fees: 'cantBeNegative', invalid: true };
  expect(saleFormErrors(wrong, { purchase: true })).toMatchObject({ ...errors, purchase: 'mustBeNumber' });
  // The same bad purchase text goes unreported when the purchase isn't part of the form.
  expect(saleFormErrors(wrong, { purchase: false })).toMatchObject({ ...errors, purchase: null });
  const toUsd = (amount: number) => amount;
  const paid = { purchasePrice: 2, purchasePriceCurrency: 'USD' };
  // Net is 12.5 less 3 for shipping, with the missing fees counting as nothing. Cost is 3 copies
  // at 2, and 9.5 less 6 leaves 3.5.
  expect(saleSummary(form, 3, paid, toUsd)).toEqual({ costUsd: 6, netUsd: 9.5, profitUsd: 3.5 });
  // Cost doesn't depend on the sale price, so it is still known when net and profit are not.
  expect(saleSummary(wrong, 3, paid, toUsd)).toEqual({ costUsd: 6, netUsd: null, profitUsd: null });
});
