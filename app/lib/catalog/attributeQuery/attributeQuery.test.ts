/*
 * Covers the query texts together with two helpers of the filter button and its chips, all taken
 * from the folder's index. The text cases include colons within a term, a second line, and an id
 * that overrules the number.
 */
import { expect, test } from 'vitest';
import { UNKNOWN_RARITY } from '@app/lib/cardFilter';
import { buildAttributeFilter, chipSectionShown, selectedCount } from '.';

test.each([
  ['Artist:  Mika: the first ', undefined, { artist: 'Mika: the first' }],
  ['Type: Water\nArtist: x', undefined, { types: ['Water'] }],
  ['Sealed Type: tin', undefined, { sealedType: 'tin' }],
  ['Sealed Type: barrel', undefined, null],
  ['Pokédex #: 25', undefined, { dexIdsAny: ['25'] }],
  ['Pokédex #: 52 Meowth', '52a', { dexIdsAny: ['52a'] }],
  ['Pokédex #: Meowth', undefined, null],
  ['artist: x', undefined, null],
  ['Artist:', undefined, null],
  [': x', undefined, null],
])('"%s" asks for its items', (text, dexId, filter) =>
  expect(buildAttributeFilter(text, dexId)).toEqual(filter),
);

test('the regional forms of a species are found by its number', () =>
  expect(buildAttributeFilter('Pokédex #: 52')!.dexIdsAny!.length).toBeGreaterThan(1));

// The range gives 1 and Water 1, while Fire is false and gives none, so the five rarity names have
// to come to 3.
test('a price range and all names of a rarity count once each', () =>
  expect(
    selectedCount({
      value: { 'min:1': true, 'max:5': true },
      rarity: { 'Rare Holo V': true, 'Double Rare': true, None: true, [UNKNOWN_RARITY]: true, Odd: true },
      types: { Water: true, Fire: false },
    }),
  ).toBe(5));

// A single chip with 3 of 3 items would leave the list as it is; with 3 of 4 it would narrow it.
test('a choice that changes nothing is not offered, unless it is made', () => {
  const all = [{ value: 'Water', count: 3 }];
  expect(chipSectionShown([], {}, 3)).toBe(false);
  expect(chipSectionShown(all, {}, 3)).toBe(false);
  expect(chipSectionShown(all, {}, 4)).toBe(true);
  expect(chipSectionShown(all, { Water: true }, 3)).toBe(true);
});
