/*
 * Checks that sealed products are taken off both counts, as in 5 - 3 = 2, and that 1 - 3 ends at
 * 0.
 */
import { expect, test } from 'vitest';
import { splitCounts } from './splitCounts';

test('sealed products that are known before the copies make no count negative', () => {
  const sealed = { sealedCount: 3, sealedUniques: 2 };
  expect(splitCounts({ totalCount: 5, uniques: 4 }, sealed)).toEqual({ cards: 2, uniqueCards: 2, sealed: 3 });
  expect(splitCounts({ totalCount: 1, uniques: 1 }, sealed)).toEqual({ cards: 0, uniqueCards: 0, sealed: 3 });
});
