/*
 * Checks where a tap moves the thumbs; in the table, place 3 lies at pixel 90. A tap at 111 is 21
 * pixels off, within the reach of 22, so nothing moves.
 */
import { expect, test } from 'vitest';
import { tapTrack } from './slider';

// Ten steps of 30 pixels.
test.each<[what: string, before: [number, number], x: number, after: [number, number]]>([
  ['brings the nearer thumb', [0, 10], 95, [3, 10]],
  ['brings the low one when both are as far', [2, 8], 150, [5, 8]],
  ['on a thumb does nothing', [3, 10], 111, [3, 10]],
  ['beyond the end brings the high one to it', [0, 5], 400, [0, 10]],
  ['keeps the thumbs apart', [0, 1], 299, [0, 10]],
])('a tap on the track %s', (_, [lo, hi], x, after) => {
  const { lo: low, hi: high } = tapTrack({ lo, hi }, x, 300, 10);
  expect([low, high]).toEqual(after);
});

// At 150 both thumbs are equally far, so the low one is picked, but it can't pass hi - 1 = 0.
test('with two stops there is nothing to tap', () => {
  for (const x of [0, 150, 300]) expect(tapTrack({ lo: 0, hi: 1 }, x, 300, 1)).toEqual({ lo: 0, hi: 1 });
});
