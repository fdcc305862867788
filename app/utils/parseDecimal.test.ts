/*
 * Lists typed texts with the amounts that `parseDecimal` must read from them; `toBe` compares by
 * `Object.is`, so the rows with NaN can match.
 */
import { expect, test } from 'vitest';
import { parseDecimal } from './parseDecimal';

test.each([
  ['12.50', 12.5],
  ['12,50', 12.5],
  ['1,500', 1500],
  ['1.500', 1.5],
  ['1.234,5', 1234.5],
  ['1,234.5', 1234.5],
  ['1,000,000', 1_000_000],
  ['-1,000', -1000],
  ['1,23,456', 123_456],
  ['0,125', 0.125],
  ['1\u00a0000,5', 1000.5],
  ["1'000.25", 1000.25],
  ['12,3456', 12.3456],
  ['.5', 0.5],
  ['1.5,', 15],
  ['١٬٢٣٤٫٥', 1234.5],
  ['۱۲،۵', 12.5],
  ['২০', 20],
  ['१,५००', 1500],
  ['-๑๒.๕๐', -12.5],
  ['１２．５', 12.5],
  ['1,5,0', NaN],
  ['abc', NaN],
  [' ', NaN],
])('%j is %d', (typed, amount) => expect(parseDecimal(typed)).toBe(amount));

// The table above reads the same text as 1500, because grouping is on by default.
test('a percent has no thousands', () => expect(parseDecimal('1,500', { grouping: false })).toBe(1.5));
