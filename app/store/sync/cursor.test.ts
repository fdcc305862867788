/*
 * Checks reading, ordering and paging by server times with literal texts alone; the tests share no
 * state and can run in any order.
 */
import { expect, test } from 'vitest';
import {
  compareServerTs,
  keysetOrFilter,
  maxServerTs,
  minServerTs,
  parseServerTs,
  shouldResyncOnForeground,
  sinceFromCursor,
} from './cursor';

// Digits past the sixth are cut off, not rounded, and a short fraction is padded, so .5 gives
// 500000. 14:30 at +0230 is 12:00 UTC, hence one expected second for every row.
test.each([
  ['2026-12-24T12:00:00.123456+00:00', 123456],
  ['2026-12-24 12:00:00.1234567+00', 123456],
  ['2026-12-24T14:30:00.5+0230', 500000],
  ['2026-12-24T12:00:00Z', 0],
])('%s is read to the microsecond', (text, microseconds) => {
  expect(parseServerTs(text)).toEqual([Date.parse('2026-12-24T12:00:00Z'), microseconds]);
});

test.each(['2026-12-24T12:00:00', '2026-13-24T12:00:00Z', 'yesterday', ''])('"%s" is refused', (text) => {
  expect(() => parseServerTs(text)).toThrow(`bad server timestamp: ${text}`);
});

test('times are ordered by what they mean, and the first of two equal ones wins', () => {
  const early = '2026-12-24T12:00:00.999999+00:00';
  // This is 12:00:01 UTC. Compared as plain text it would come before the early one, because a
  // space sorts before T.
  const late = '2026-12-24 13:00:01+01';
  const same = '2026-12-24T12:00:01.000+00:00';
  expect([compareServerTs(early, late), compareServerTs(late, early), compareServerTs(late, same)]).toEqual([
    -1, 1, 0,
  ]);
  expect([maxServerTs(early, late), minServerTs(early, late)]).toEqual([late, early]);
  expect([maxServerTs(late, same), minServerTs(late, same)]).toEqual([late, late]);
  expect([maxServerTs(null, late), minServerTs(late, null)]).toEqual([late, late]);
});

test('a sync reads on from five minutes before, and not for every glance at the app', () => {
  expect(sinceFromCursor('2026-12-24T12:00:00.987654+00:00')).toBe('2026-12-24T11:55:00.000Z');
  expect(keysetOrFilter({ updatedAt: '2026-12-24T12:00:00+00:00', id: 42 })).toBe(
    'updated_at.gt."2026-12-24T12:00:00+00:00",and(updated_at.eq."2026-12-24T12:00:00+00:00",id.gt.42)',
  );
  // Exactly 60,000 ms since the last sync is not yet enough; one more is.
  expect([null, 0, -1].map((last) => shouldResyncOnForeground(last, 60_000))).toEqual([true, false, true]);
});
