/*
 * Checks how outlines are aligned, smoothed and carried from picture to picture. The tests of the
 * table pass each returned table into the next step, with times given by hand, so no clock is
 * involved.
 */
import { expect, test } from 'vitest';
import type { Quad } from '@platform/vision';
import {
  alignCorners,
  emptyOutlineSlots,
  nextOutlinePruneAt,
  pruneOutlineSlots,
  smoothOutline,
  stepOutlineSlots,
  type OutlineTable,
} from './outlineSlots';

const box = (x: number, y = 0, width = 60): Quad => [
  [x, y],
  [x + width, y],
  [x + width, y + 84],
  [x, y + 84],
];

const show = (slots: OutlineTable, places: number[], now: number) =>
  stepOutlineSlots(
    slots,
    places.map((x) => ({ polygon: box(x), matched: false, seenAt: now })),
    now,
  );
/**
 * Left edges in the order of the places. Free places are left out, but an edge at 0 counts.
 */
const places = (slots: OutlineTable) =>
  slots.map((slot) => slot?.polygon[0][0]).filter((x) => x !== undefined);

test('an outline sits on its pocket at once, and eases into a new shape', () => {
  // The same box begun at its opposite corner, which alignCorners has to turn back by two.
  const turned = [...box(10).slice(2), ...box(10).slice(0, 2)] as unknown as Quad;
  expect(alignCorners(box(0), turned)).toEqual(box(10));
  // The middle moves to 140 at once, while the width goes a quarter of the way from 60 to 80: 65.
  const [[left], [right]] = smoothOutline(box(0), box(100, 0, 80));
  expect([(left + right) / 2, right - left]).toEqual([140, 65]);
});

test('pockets keep their outlines; what is gone fades after half a second', () => {
  let { slots, snapped } = show(emptyOutlineSlots(), [0, 100], 0);
  expect([...snapped]).toEqual([0, 1]);
  ({ slots, snapped } = show(slots, [105, 5], 100));
  expect([places(slots), snapped.size]).toEqual([[5, 105], 0]);
  // The nearest outline, at 105, is 95 away, too far to pair, so 200 takes a free place. The
  // others were last seen at 100 and may go at 100 + 500 + 1.
  ({ slots } = show(slots, [200], 200));
  expect([places(slots), nextOutlinePruneAt(slots)]).toEqual([[5, 105, 200], 601]);
  expect(places(pruneOutlineSlots(slots, 601))).toEqual([200]);
});

test('with no place free, a pocket takes that of the one missing longest', () => {
  const nine = (from: number) => Array.from({ length: 9 }, (_, at) => from + at * 100);
  let { slots } = show(emptyOutlineSlots(), nine(0), 0);
  ({ slots } = show(slots, nine(1000), 100));
  // All 18 places are missing by now. Those seen at 0 are the oldest, and the first of them gives
  // way.
  ({ slots } = show(slots, [5000], 200));
  expect(places(slots)).toHaveLength(18);
  expect(slots[0]!.polygon).toEqual(box(5000));
});
