import { expect, test, vi } from 'vitest';
import '@app/testing/browser';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/store/handle', () => ({
  store: { getState: () => ({ loginReducer: { currency: { code: 'USD' } } }) },
}));

import { formatAmount, isDisplayedLoss, signedMoney, signedUsdText } from './money';

const dollar = { code: 'USD', symbol: '$', name: '', symbol_native: '$', rate: 1 };
const unrated = { ...dollar, rate: undefined };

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

test('an amount of another currency has its own digits', () => {
  expect([
    formatAmount(1000, 'JPY'),
    formatAmount(12, 'EUR'),
    formatAmount(12, 'XTS'),
    formatAmount(1, '?'),
  ]).toEqual(['¥1,000', '€12.00', '12.00 XTS', '1.00 ?']);
});
