/*
 * Checks how signed amounts are written and that typed amounts are read back as the same number.
 * Writing and reading both follow the display currency in the mocked store, whose code the tests
 * change in place, so it is set back to USD before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '@app/testing/browser';

const currency = vi.hoisted(() => ({ code: 'USD' }));
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/store/handle', () => ({ store: { getState: () => ({ loginReducer: { currency } }) } }));

import { SUPPORTED_CURRENCIES } from '@app/lib/currency';
import { formatLocaleNumber, formatNumber } from '@app/lib/i18n';
import { amountText, formatAmount, isDisplayedLoss, parseAmount, signedMoney, signedUsdText } from './money';

beforeEach(() => void (currency.code = 'USD'));

const dollar = { code: 'USD', symbol: '$', name: '', symbol_native: '$', rate: 1 };
const unrated = { ...dollar, rate: undefined };

// The columns are the amount in dollars, signedMoney, signedUsdText and isDisplayedLoss. The sign
// depends on the rounded cents: 0.004 gives 0.4, which rounds to 0 and has none, while 0.005 gives
// 0.5, which rounds to 1.
test.each([
  [0.004, '$0.00', '$0.00', false],
  [-0.004, '$0.00', '$0.00', false],
  [0.005, '+$0.01', '$0.01', false],
  [-0.006, '-$0.01', '-$0.01', true],
  [2, '+$2.00', '$2.00', false],
  [-3, '-$3.00', '-$3.00', true],
  [null, null, '—', false],
])('%d', (usd, signed, marked, loss) => {
  expect(signedMoney(usd, dollar)).toBe(signed);
  expect(signedUsdText(usd, dollar)).toBe(marked);
  expect(isDisplayedLoss(usd, dollar)).toBe(loss);
});

test('without a rate nothing can be told', () => {
  expect([signedMoney(-3, unrated), signedUsdText(-3, unrated), isDisplayedLoss(-3, unrated)]).toEqual([
    null,
    '—',
    false,
  ]);
});

// XTS is a valid code without an entry in the app, so the code follows the figure. "?" makes
// Intl.NumberFormat throw, and two digits are used.
test('an amount of another currency has its own digits', () => {
  expect([
    formatAmount(1000, 'JPY'),
    formatAmount(12, 'EUR'),
    formatAmount(12, 'XTS'),
    formatAmount(1, '?'),
  ]).toEqual(['¥1,000', '€12.00', '12.00 XTS', '1.00 ?']);
});

test.each(SUPPORTED_CURRENCIES)('amounts in %s are read as they are written', (code) => {
  currency.code = code;
  for (const amount of [0.5, 9.99, 12.5, 1235, 12_345, 123_456, 1_234_567]) {
    expect(parseAmount(formatNumber(amount))).toBe(amount);
    expect(parseAmount(formatLocaleNumber(amount + 0.25))).toBe(amount + 0.25);
  }
  // Where points group thousands, "1.235" would be read as 1235, so amountText adds a zero and
  // writes "1.2350".
  for (const amount of [0.125, 1.235, 12.5, 123.456, 1235, 1234.567])
    expect(parseAmount(amountText(amount))).toBe(amount);
});

test('a point alone separates thousands only where the app writes it so', () => {
  const read = () => ['1.235', '1.5', '12.50', '0.125', '1.234.567'].map(parseAmount);
  expect(read()).toEqual([1.235, 1.5, 12.5, 0.125, NaN]);
  // In euros a million is written with points, so a point followed by three digits now groups,
  // though 0.125 stays a fraction.
  currency.code = 'EUR';
  expect(read()).toEqual([1235, 1.5, 12.5, 0.125, 1_234_567]);
});
