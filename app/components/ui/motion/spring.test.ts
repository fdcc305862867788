/*
 * Checks `springPath` by its samples: how a path nears its target, and the speed it begins with.
 */
import { expect, test } from 'vitest';
import { FRAME, springPath, type Spring } from './spring';

const SWINGING: Spring = { damping: 10, stiffness: 200 };
/**
 * Decay 20 / (2 * 1) = 10 equals pull √(100 / 1) = 10, so `swing` is 0.
 */
const CRITICAL: Spring = { damping: 20, stiffness: 100 };
const HEAVY: Spring = { damping: 60, stiffness: 200, mass: 2 };

test.each([
  ['swings past its target', SWINGING, true],
  ['stops there when clamped', { ...SWINGING, clamp: true }, false],
  ['creeps up to it when critical', CRITICAL, false],
  ['creeps up to it when heavily damped', HEAVY, false],
])('a spring %s, and ends at rest', (_, spring, passes) => {
  const path = springPath(spring, 0, 100);
  expect([path[0], path.at(-1)]).toEqual([0, 100]);
  expect(Math.abs(path.at(-2)! - 100)).toBeLessThan(spring.clamp ? 10 : 0.1);
  expect(Math.max(...path) > 100.1).toBe(passes);
});

test.each([SWINGING, CRITICAL, HEAVY])('the speed it begins with carries on: %j', (spring) => {
  const [from, next] = springPath(spring, 0, 1, -600);
  // A precision of -2.5 allows about 158 either way, since the spring already changes the speed
  // within the first frame.
  expect((next! - from!) / (FRAME / 1000)).toBeCloseTo(-600, -2.5);
});
