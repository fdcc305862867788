/*
 * Checks the hint's geometry in a wide and a narrow window.
 */
import { expect, test } from 'vitest';
import { regionHintLayout } from './regionHintLayout';

test('the bubble stands below the flag, inside the window, and its arrow points at the flag', () => {
  // The centre is 370, so a centred bubble would start at 220; the right margin pushes it back to
  // 384 - 300 = 84.
  const wide = regionHintLayout({ x: 350, y: 40, width: 40, height: 40 }, 400);
  expect(wide.ring).toEqual({ left: 344, top: 34, size: 52 });
  expect(wide.bubble.left).toBe(84);
  expect(wide.bubble.top).toBeCloseTo(101.8);
  expect(wide.arrowCenter).toBe(281);
  // The centre is 300, only 20 from the edge, so the ring shrinks to 40.
  const narrow = regionHintLayout({ x: 280, y: 40, width: 40, height: 40 }, 320);
  expect([narrow.bubble.width, narrow.bubble.left, narrow.arrowCenter]).toEqual([288, 16, 269]);
});
