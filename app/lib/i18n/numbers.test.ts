/*
 * Checks how amounts, units and converted prices are written, with the store and the device's
 * locale replaced. The code in the shared `currency` object picks the country whose way of writing
 * applies; the device's French locale counts only for a code that has none of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest';

const currency = vi.hoisted(() => ({ code: 'USD' }));
vi.mock('@platform/locale', () => ({ deviceLocales: () => [{ tag: 'fr-FR', language: 'fr' }] }));
vi.mock('@app/store/handle', () => ({ store: { getState: () => ({ loginReducer: { currency } }) } }));

import {
  convertUsd,
  formatConvertedPrice,
  formatLocaleNumber,
  formatNumber,
  formatUnit,
  getDecimalSeparator,
  usdFromDisplay,
} from './numbers';

/**
 * The cast lets tests pass rates of other types, such as the string "1.5" or null.
 */
const money = (symbol: string, rate?: unknown) =>
  ({ code: '', name: '', symbol_native: '', symbol, rate }) as never;

beforeEach(() => void (currency.code = 'USD'));

// The decimals follow the amount before rounding: 9.999 is below 10 and reads 10.00, while 10
// reads 10. In "1,234.5" the swapped comma gives "1.234.5", which is no number either, so the
// input comes back unchanged.
test.each([
  [0, '0'],
  [0.004, '0.00'],
  [0.5, '0.50'],
  [9.999, '10.00'],
  [10, '10'],
  [12.1, '12.1'],
  [12.25, '12.25'],
  [99.999, '100'],
  [100.4, '100'],
  [1234.5, '1,235'],
  [-3, '-3.00'],
  [-250, '-250.00'],
  ['12,5', '12.5'],
  ['', '0'],
  ['1,234.5', '1,234.5'],
  ['abc', 'abc'],
])('%j reads as %s', (amount, text) => expect(formatNumber(amount)).toBe(text));

test('numbers are written as in the country of the display currency', () => {
  const written = (code: string) => {
    currency.code = code;
    return [formatNumber(5), formatLocaleNumber(1234), getDecimalSeparator()];
  };
  expect(written('EUR')).toEqual(['5,00', '1.234', ',']);
  expect(written('SAR')).toEqual(['5.00', '1,234', '.']);
  // An unknown currency leaves it to the device.
  expect(written('XXX')[0]).toBe('5,00');
});

test('units are named in the language of the texts, and their numbers written as all others', () => {
  currency.code = 'EUR';
  expect(formatUnit(90.5, 'kilogram', 'ru')).toBe('90,5 кг');
  expect(formatUnit(1234.5, 'meter', 'bn')).toBe('1.234,5 মি');
  // Arabic would leave out the numeral for one metre. `formatUnit` takes the unit's place from 0.5
  // instead, so the 1 stays.
  expect(formatUnit(1, 'meter', 'ar')).toBe('1 متر');
});

test('prices are converted, or null where that is impossible', () => {
  expect(formatConvertedPrice(2.5, money('$', 1))).toBe('$2.50');
  expect(formatConvertedPrice(2.5, money('$', 1), false)).toBe('2.50');
  expect(formatConvertedPrice(-3, money('$', 1))).toBe('$-3.00');
  expect(convertUsd(10, money('€', '1.5'))).toBe(15);
  expect(usdFromDisplay(15, money('€', 1.5))).toBe(10);
  for (const rate of [undefined, null, 0, -1, 'x', '', Infinity])
    expect(formatConvertedPrice(1, money('€', rate))).toBeNull();
  // A numeric string passes as a rate, but not as an amount.
  expect(formatConvertedPrice('2' as never, money('$', 1))).toBeNull();
  expect(formatConvertedPrice(1, null)).toBeNull();
});
