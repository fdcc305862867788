/*
 * Checks the geometry of the view with random pictures, frames and gestures. One property chains
 * `follow` and `covering` as the dialog does and looks for empty corners; the other tests `follow`
 * alone. Both use `under`, which computes independently which spot of the picture a point of the
 * frame shows.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import type { Pinch, Point } from '@platform/gestures';
import { covering, follow, type View } from './view';

const within = (min: number, max: number) => fc.double({ min, max, noNaN: true });
const point = fc.record({ x: within(-900, 900), y: within(-900, 900) });
const size = fc.record({ width: within(1, 4000), height: within(1, 4000) });
const gesture: fc.Arbitrary<Pinch> = fc.record({
  from: point,
  to: point,
  zoom: within(0.01, 100),
  turn: within(-4, 4),
});

/** The spot of the picture that lies under a point of the frame. */
const under = ({ x, y }: Point, { spot, scale, turn }: View): Point => ({
  x: spot.x + (x * Math.cos(turn) + y * Math.sin(turn)) / scale,
  y: spot.y + (y * Math.cos(turn) - x * Math.sin(turn)) / scale,
});

test('no gesture ever leaves a part of the frame empty', () => {
  fc.assert(
    fc.property(size, size, fc.array(gesture, { maxLength: 6 }), (picture, frame, gestures) => {
      let view = covering({ spot: { x: 0, y: 0 }, scale: 0, turn: 0 }, picture, frame);
      for (const each of gestures) view = covering(follow(view, each), picture, frame);
      // The four corners are enough: a rectangle whose corners lie inside another lies inside it
      // as a whole. The factor of 1.000001 allows for rounding.
      for (const x of [-frame.width / 2, frame.width / 2]) {
        for (const y of [-frame.height / 2, frame.height / 2]) {
          const spot = under({ x, y }, view);
          expect(Math.abs(spot.x)).toBeLessThanOrEqual((picture.width / 2) * 1.000001);
          expect(Math.abs(spot.y)).toBeLessThanOrEqual((picture.height / 2) * 1.000001);
        }
      }
    }),
  );
});

test('what lies under the fingers stays under them', () => {
  fc.assert(
    fc.property(point, within(0.1, 10), within(-4, 4), gesture, (spot, scale, turn, moved) => {
      const view = { spot, scale, turn };
      const before = under(moved.from, view);
      // Without `covering`, which may push the picture away from the fingers to fill the frame. It
      // holds for snapped turns too, since `follow` computes the spot from the snapped angle.
      const after = under(moved.to, follow(view, moved));
      expect(after.x).toBeCloseTo(before.x, 3);
      expect(after.y).toBeCloseTo(before.y, 3);
    }),
  );
});
