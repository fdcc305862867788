/*
 * Checks `clearOf` with ranges measured upwards from the window's lower edge.
 */
import { expect, test } from 'vitest';
import { clearOf } from './placement';

test('a notice stands right above the buttons that it would cover, and else where it always stands', () => {
  const bar = { from: 60, to: 112 };
  const skip = { from: 150, to: 190 };
  const dialog = { from: 400, to: 440 };
  expect(clearOf([], 100)).toBe(100);
  expect(clearOf([dialog], 100)).toBe(100);
  expect(clearOf([bar], 100)).toBe(116);
  // Sorted first: `bar` lifts 100 to 116, `skip` then lifts it to 194, and 194 + 56 stays below
  // `dialog`.
  expect(clearOf([dialog, skip, bar], 100)).toBe(194);
});
