/*
 * Pins the menu's arithmetic with plain numbers, without a page: how many rows fit, how far the
 * list is scrolled at the start, and where the menu stands.
 */
import { expect, test } from 'vitest';
import { fittedRows, listHeight, placeMenu, startOffset } from './geometry';

test('the list shows as many rows as fit, the last of them cut in half', () => {
  // At 500, 225 pixels hold 4.69 rows, which gives 4.5; at 200 the minimum of 2.5 steps in.
  expect([800, 500, 300, 200].map((height) => fittedRows(5.5, height))).toEqual([5.5, 4.5, 2.5, 2.5]);
  expect(fittedRows(1.5, 200)).toBe(1.5);
});

test('it opens with the selected row third, or as near as the end of the list lets it', () => {
  const options = Array.from({ length: 12 }, () => ({}));
  const height = listHeight(options, 5.5, 800);
  expect(height).toBe(264);
  // Row 5 leaves three rows above the view, 144; row 10 wants 384 but stops at 576 - 264.
  expect([-1, 2, 5, 10].map((selected) => startOffset(options, selected, height))).toEqual([0, 0, 144, 312]);
  const divided = options.map((_, index) => ({ dividerBefore: index === 3 || index === 11 }));
  expect(startOffset(divided, 5, 264)).toBe(153);
});

test('it stands beneath its anchor, above it near the lower edge, and never outside the window', () => {
  const menu = { width: 200, height: 264 };
  const room = { width: 360, height: 640, mirrored: false };
  const anchor = (top: number, left: number) => ({ top, bottom: top + 32, left, right: left + 90 });
  expect(placeMenu(anchor(100, 20), menu, room)).toEqual({ top: 136, left: 20 });
  expect(placeMenu(anchor(500, 260), menu, room)).toEqual({ top: 232, left: 152 });
  expect(placeMenu(anchor(100, 250), menu, { ...room, mirrored: true })).toEqual({ top: 136, left: 140 });
  // Neither side has room here, so 186 is pulled up to 320 - 264 - 8.
  expect(placeMenu(anchor(150, 20), menu, { ...room, height: 320 })).toEqual({ top: 48, left: 20 });
});
