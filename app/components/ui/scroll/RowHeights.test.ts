/*
 * Checks how measured heights shift later rows, and which row a distance falls in.
 */
import { expect, test } from 'vitest';
import { RowHeights } from './RowHeights';

test('a row that was measured moves those behind it, and no others', () => {
  const heights = new RowHeights(50);
  // Caches the tops of all rows up to 1000, so each changed height below must discard the outdated
  // ones.
  expect(heights.topOf(1000)).toBe(50_000);
  expect(heights.measure(2, 80)).toBe(30);
  expect(heights.measure(2, 70)).toBe(-10);
  expect(heights.measure(3, 50.01)).toBe(0);
  expect([2, 3, 4, 1000].map((row) => heights.topOf(row))).toEqual([100, 170, 220, 50_020]);
});

test.each([
  [-500, 0],
  [99, 1],
  [100, 2],
  [169, 2],
  [170, 3],
  [9999, 9],
])('at %d pixels lies row %d', (distance, row) => {
  const heights = new RowHeights(50);
  heights.measure(2, 70);
  expect(heights.rowAt(distance, 10)).toBe(row);
});
