/*
 * Checks which digits count as changed, and the direction.
 */
import { expect, test } from 'vitest';
import { changedDigits } from './changedDigits';

// Places are indexes in the new text, matched from the ones: in $10.50 the 0 meets the old 9, the
// 1 meets "$".
test.each([
  ['$9.50', '$10.50', '.', [1, 2], true],
  ['€1.234', '€999', ',', [1, 2, 3], false],
  ['€99,50', '€1.234', ',', [1, 3, 4, 5], true],
  ['¥1,200', '¥1,201', '.', [5], true],
  ['7', '7', '.', [], false],
])('from %s to %s', (before, after, separator, places, rises) => {
  expect(changedDigits(before, after, separator)).toEqual({ places, rises });
});
