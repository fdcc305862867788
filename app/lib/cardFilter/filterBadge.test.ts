/*
 * Checks the number on the filter button and when a section of chips is worth showing.
 */
import { expect, test } from 'vitest';
import { UNKNOWN_RARITY } from '.';
import { chipSectionShown, selectedCount } from './filterBadge';

// The price range gives 1, the rarities 3 (two names of one rarity, None with the unknown ones,
// and Odd), and Water 1.
test('a price range and all names of a rarity count once each', () =>
  expect(
    selectedCount({
      value: { 'min:1': true, 'max:5': true },
      rarity: { 'Rare Holo V': true, 'Double Rare': true, None: true, [UNKNOWN_RARITY]: true, Odd: true },
      types: { Water: true, Fire: false },
    }),
  ).toBe(5));

test('a choice that changes nothing is not offered, unless it is made', () => {
  const all = [{ value: 'Water', count: 3 }];
  expect(chipSectionShown([], {}, 3)).toBe(false);
  expect(chipSectionShown(all, {}, 3)).toBe(false);
  expect(chipSectionShown(all, {}, 4)).toBe(true);
  expect(chipSectionShown(all, { Water: true }, 3)).toBe(true);
});
