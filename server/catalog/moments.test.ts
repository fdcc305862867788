/*
 * Checks the reading and writing of timestamps in both directions, including other spellings of
 * the zone and malformed texts, which give null.
 */
import { expect, test } from 'vitest';
import { momentText, readMoment } from './moments.ts';

const at = Date.parse('2026-03-01T09:30:05Z') * 1000 + 123_456;

test('times keep their microseconds on the way into a text and back', () => {
  expect(momentText(at)).toBe('2026-03-01T09:30:05.123456+00:00');
  expect(readMoment(momentText(at))).toBe(at);
});

// A fraction is padded to six digits: .12 means 120000 microseconds, 3456 fewer than in `at`.
test.each([
  ['2026-03-01 09:30:05.123456+00', at],
  ['2026-03-01T11:30:05.123456+0200', at],
  ['2026-03-01T09:30:05.12Z', at - 3456],
  ['2026-03-01T09:30:05', at - 123_456],
  ['2026-03-01', null],
  ['2026-13-01T09:30:05Z', null],
  ['yesterday', null],
  ['', null],
  [null, null],
])('%s is read as the source writes it', (text, moment) => {
  expect(readMoment(text)).toBe(moment);
});
