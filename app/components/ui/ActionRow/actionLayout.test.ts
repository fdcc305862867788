/*
 * Pins the widths at which a row changes its layout.
 */
import { expect, test } from 'vitest';
import { chooseActionLayout } from './actionLayout';

// Two buttons have 276 + 0.5 - 8 = 268.5 to share: 70 + 198.5 just fits, 70 + 199 doesn't.
test.each([
  [[70, 80], 276, 'equal'],
  [[70, 190], 276, 'grow'],
  [[70, 198.5], 276, 'grow'],
  [[70, 199], 276, 'stack'],
  [[90, 90, 90], 276, 'stack'],
  [[300], 276, 'stack'],
])('buttons %j wide in a row of %i stand %s', (widths, available, layout) =>
  expect(chooseActionLayout(widths, available)).toBe(layout),
);
