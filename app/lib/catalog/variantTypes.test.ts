/*
 * Checks how printings are named, ordered and chosen by default. The types are state of the
 * module, so `beforeEach` sets the same four again, also after a test that emptied them. Cards are
 * reduced to their list of variants, which is what these functions need.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import {
  collectionVariantCodes,
  getNextVariant,
  getVariantLabel,
  getVariantShortLabel,
  pickerVariantCodes,
  resolveDefaultVariant,
  setVariantTypes,
  sortVariantCodes,
  subscribeVariantTypes,
} from './variantTypes';

const type = (code: string, sortOrder: number | null) => ({
  code,
  name: `${code}!`,
  sortOrder,
  categoryIds: null,
});
const card = (...variants: string[]) => ({ variants });

// Given out of order on purpose, and `zz` has no place in the order.
beforeEach(() => setVariantTypes([type('rh', 3), type('n', 1), type('h', 2), type('zz', null)]));

test('the catalogue names printings and puts them in order, those it lacks last', () => {
  // `n`, `h` and `rh` follow their numbers 1 to 3. The unknown `a` and `b` and the unnumbered `zz`
  // come after them by the alphabet.
  expect(sortVariantCodes(['zz', 'b', 'a', 'rh', 'h', 'n'])).toEqual(['n', 'h', 'rh', 'a', 'b', 'zz']);
  expect([getVariantLabel('h'), getVariantLabel('x')]).toEqual(['h!', 'x']);
  // `h` has no short label of its own, so its name is used.
  expect([getVariantShortLabel('rh'), getVariantShortLabel('h')]).toEqual(['Reverse', 'h!']);
  expect(pickerVariantCodes().slice(0, 2)).toEqual(['primary', 'rh']);
});

test('listeners hear of new names until they leave', () => {
  const listener = vi.fn();
  const leave = subscribeVariantTypes(listener);
  setVariantTypes([]);
  // The change after this must go unheard, so one call in all is expected.
  leave();
  setVariantTypes([]);
  expect(listener).toHaveBeenCalledOnce();
});

// `primary` gives `h` though the card lists `rh` first, as the order of the types decides. `fi` is
// satisfied by `fih`; without a match the choice falls back to `n`. No printings or no card give
// null.
test.each([
  [card('rh', 'h'), 'primary', 'h'],
  [card('rh'), 'primary', 'rh'],
  [card('n', 'rh'), 'rh', 'rh'],
  [card('n', 'fih'), 'fi', 'fih'],
  [card('n', 'h'), 'fi', 'n'],
  [card(), 'primary', null],
  [null, 'rh', null],
])('%j with the preference %s', (item, preference, code) =>
  expect(resolveDefaultVariant(item, preference)).toBe(code),
);

test('printings go round', () => {
  const item = card('n', 'h', 'rh');
  // After the last printing comes the first; an unknown code or none starts there too.
  expect(['n', 'rh', 'x', null].map((code) => getNextVariant(item, code))).toEqual(['h', 'n', 'n', 'n']);
  expect(getNextVariant(card(), 'n')).toBeNull();
  // A card without printings is still collected as `n`, but a missing card offers nothing.
  expect([collectionVariantCodes(card()), collectionVariantCodes(null)]).toEqual([['n'], []]);
});
