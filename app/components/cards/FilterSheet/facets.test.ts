/*
 * Checks the counts that getFilterItems makes from a small map of catalogue keys. The first test
 * runs a mixed list through it and compares the whole result, so a facet too many fails as well as
 * a wrong count. The second covers the facets that are left out.
 */
import { expect, test } from 'vitest';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { getFilterItems } from './facets';

/**
 * Later spreads win, so a test names just the fields in which its card differs from the usual one.
 */
const card = (id: number, more: Partial<CatalogListKey>) => {
  const usual = {
    categoryId: 3,
    productType: 1,
    supertype: 'Pokémon',
    types: [],
    subtypes: [],
    variants: ['n'],
  };
  return [String(id), { id, ...usual, ...more } as unknown as CatalogListKey] as const;
};
/**
 * Card 1 has a type with a leading space, which is trimmed, and one that is no energy type, which
 * is dropped. Card 4 is sealed, so its Fire and its rarity stay out of the counts: Fire comes to
 * 1, not 2.
 */
const keys = new Map([
  card(1, { types: [' Water', 'Item'], subtypes: ['Basic'], rarity: 'Moonlit' }),
  card(2, { types: ['Fire'], subtypes: ['Basic', 'ex'], variants: ['n', 'rh'], rarity: 'Rare' }),
  card(3, { categoryId: 85, types: ['Water'], rarity: null }),
  card(4, { productType: 2, sealedType: 'tin', types: ['Fire'], rarity: 'Promo' }),
]);

test('a list offers what its items have, and how many of them', () => {
  // The id 9 has no key and is skipped, which leaves four items.
  const facets = getFilterItems(['1', '9', '2', '3', '4'], keys, {
    owned: new Set(['2']),
    wishlist: new Set(),
    ownsVariant: (id, code) => id === '2' && code === 'rh',
    graded: new Set(['2', '4']),
    raw: new Set(['2', '4']),
  });
  expect(facets).toEqual({
    types: [
      ['Fire', 1],
      ['Water', 2],
    ],
    supertype: [['Pokémon', 3]],
    subtypes: [
      ['Basic', 2],
      ['ex', 1],
      ['Not Set', 1],
    ],
    // Names that have no rank follow as they came.
    rarity: [
      ['Rare', 1],
      ['Moonlit', 1],
      ['Not Set', 1],
    ],
    sealedType: [['tin', 1]],
    productType: [
      ['card', 3],
      ['sealed', 1],
    ],
    region: [
      ['en', 3],
      ['jp', 1],
    ],
    collection: { in: 1, out: 3 },
    wishlist: { out: 4 },
    variants: [
      { code: 'n', printed: 3, owned: 0, missing: 3 },
      { code: 'rh', printed: 1, owned: 1, missing: 0 },
    ],
    grading: { graded: 2, raw: 1 },
  });
});

test('what all items share is no choice, and an empty list has none', () => {
  const membership = { owned: new Set(['1']), wishlist: new Set(['1']) };
  const { productType, region, variants, grading } = getFilterItems(['1'], keys, membership);
  // Grading is missing for another reason than the rest: the membership has no graded and raw
  // sets.
  expect([productType, region, variants, grading]).toEqual([undefined, undefined, undefined, undefined]);
  expect(getFilterItems(['9'], keys, membership)).toEqual({});
});
