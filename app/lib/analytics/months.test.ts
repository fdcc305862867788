/*
 * Checks how timestamps are read, how additions are counted by month and how months are named.
 */
import { expect, test } from 'vitest';
import { longMonthName, monthBuckets, parseTimestampMs } from './months';

test.each([
  ['2024-03-31T23:30:00-02:00', '2024-04-01T01:30:00Z'],
  ['2024-03-01 10:00:00', '2024-03-01T10:00:00Z'],
  ['2024-03-01 10:00:00.123456+00', '2024-03-01T10:00:00Z'],
  ['2024-03-01T10:00:00+0530', '2024-03-01T04:30:00Z'],
])('%s is %s', (text, iso) => expect(parseTimestampMs(text)).toBe(Date.parse(iso)));

// Dates that would roll over, an hour of 24 and a date without a time are all refused.
test.each(['2024-02-30 10:00:00', '2024-13-01 10:00:00', '2024-03-01T24:00:00', '2024-03-01', 'soon'])(
  '"%s" is no time',
  (text) => expect(parseTimestampMs(text)).toBeNull(),
);

test('what has no date or one to come is new, and what is older than the window is left out', () => {
  const now = new Date(2024, 2, 15, 12).getTime();
  const entries = [
    { at: null, qty: 1 },
    { at: '2024-02-30 10:00:00', qty: 2 },
    { at: '2024-05-10T12:00:00Z', qty: 4 },
    { at: '2024-01-10T12:00:00Z', qty: 8 },
    { at: '2023-12-10T12:00:00Z', qty: 16 },
  ];
  // March gets 1 + 2 + 4 = 7 from the missing, the impossible and the future date. The 16 of
  // December fall outside the three months.
  expect(monthBuckets(entries, now, '2024-01-20 12:00:00', 3)).toEqual([
    { month: '2024-01', qty: 8, imported: true },
    { month: '2024-02', qty: 0, imported: false },
    { month: '2024-03', qty: 7, imported: false },
  ]);
});

test('a month has its name, or its digits where there is none', () => {
  expect(longMonthName('2024-03', 'en')).toBe('March');
  // Intl throws for a malformed language tag, which must end in digits and not in an error.
  expect(longMonthName('2024-03', 'not a language')).toBe('03');
});
