/*
 * Runs one small catalogue of four cards and a sealed product through the filter, with one row of
 * the table per rule. The expected ids stand in the order of the input list, since filtering keeps
 * it. Most rows share a membership built from owned and watched items; the grading rows add sets
 * that only a filtered list would have.
 */
import { expect, test } from 'vitest';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import type { OwnedEntry } from '@app/lib/userData/changes';
import {
  buildMembership,
  filterApply,
  listVariantMembership,
  type CardFilter,
  type FilterMembership,
  type PriceOf,
} from '.';

const card = (fields: Partial<CatalogListKey>) =>
  ({
    categoryId: 3,
    productType: 1,
    rarity: null,
    variants: [],
    types: [],
    subtypes: [],
    supertype: 'Pokémon',
    sealedType: null,
    headline: null,
    ...fields,
  }) as CatalogListKey;

/**
 * The two prices near 5 lie on either side of the tolerance: a minimum of 5 lets through 4.999999
 * and more, so 4.9999995 passes and 4.999998 doesn't.
 */
const keys = new Map(
  Object.entries({
    fire: card({ rarity: 'Rare', types: ['Fire '], variants: ['n', 'rh'], headline: 4.9999995 }),
    water: card({ rarity: 'Common', types: ['Water', 'Fire'], variants: ['n'], headline: 4.999998 }),
    plain: card({ categoryId: 85 }),
    odd: card({ rarity: 'Never Heard Of', headline: 30 }),
    box: card({ productType: 2, rarity: 'Rare', sealedType: 'booster_box', headline: 120 }),
  }),
);
/**
 * The first id has no key, so any filter that isn't empty drops it, even one that adds no test.
 */
const ids = ['unknown', ...keys.keys()];

const owned = new Map<string, OwnedEntry>([
  ['fire', { total: 2, variants: { n: 2, rh: 0 } }],
  ['box', { total: 1, variants: { n: 1 } }],
]);
const watched = new Map([['7', new Map([['water', []]])]]);
const mine = buildMembership(owned, watched);
/**
 * The box is in both sets: "graded" lets it through, but "raw" also demands that the item isn't
 * sealed.
 */
const graded = { ...mine, graded: new Set(['fire', 'box']), raw: new Set(['water', 'box']) };

const chosen = (group: string, ...values: string[]): CardFilter => ({
  [group]: Object.fromEntries(values.map((value) => [value, true])),
});

// A row without a membership gets the general one. There fire has rh printed but owns 0 of it, so
// it passes as missing rh, while water fails because rh isn't among its variants. Choosing "in"
// and "out" together shuts out members and others alike.
test.each<[string, CardFilter, string[], FilterMembership?, PriceOf?]>([
  ['one value of a group is enough', chosen('rarity', 'Rare', 'Common'), ['fire', 'water']],
  ['types count without the blanks around them', chosen('types', 'Fire'), ['fire', 'water']],
  ['all groups count', { ...chosen('types', 'Fire'), ...chosen('rarity', 'Common') }, ['water']],
  ['what is missing can be asked for', chosen('types', 'Not Set'), ['plain', 'odd']],
  ['rarities of no bucket are unknown', chosen('rarity', '__unknown__'), ['plain', 'odd']],
  ['a group without a choice lets nothing pass', { types: { Fire: false } }, []],
  ['products', chosen('productType', 'sealed'), ['box']],
  ['regions', chosen('region', 'jp'), ['plain']],
  ['kinds of products', chosen('sealedType', 'booster_box'), ['box']],
  ['what the user has', chosen('collection', 'in'), ['fire', 'box']],
  ['what the user lacks', chosen('collection', 'out'), ['water', 'plain', 'odd']],
  ['both at once is nothing', chosen('collection', 'in', 'out'), []],
  ['what is watched', chosen('wishlist', 'in'), ['water']],
  ['owned printings', chosen('variantOwned', 'n', 'rh'), ['fire']],
  ['missing printings', chosen('variantMissing', 'rh'), ['fire']],
  ['graded', chosen('grading', 'graded'), ['fire', 'box'], graded],
  ['raw, which products never are', chosen('grading', 'raw'), ['water'], graded],
  ['grading outside a list', chosen('grading', 'raw'), [...keys.keys()]],
  ['prices, to a millionth', chosen('value', 'min:5', 'max:30'), ['fire', 'odd']],
  ['prices of one’s own', chosen('value', 'max:1'), ['box'], mine, (id) => (id === 'box' ? 1 : null)],
])('%s', (_, filter, passing, membership = mine, price = undefined) => {
  expect(filterApply(ids, filter, keys, membership, price)).toEqual(passing);
});

test('without a filter the list stays the very same', () => {
  // Identity matters here, not just equal contents; with no keys at all, a filter that ran would
  // return an empty list.
  expect(filterApply(ids, {}, new Map())).toBe(ids);
});

test('inside a list its own rows tell which printings are there', () => {
  // The spread order matters: the list's ownsVariant has to replace the general one. Fire then
  // lacks n, although the user owns two of it.
  const ofList = { ...mine, ...listVariantMembership(new Map([['fire', new Set(['rh'])]])) };
  expect(filterApply(ids, chosen('variantOwned', 'rh'), keys, ofList)).toEqual(['fire']);
  expect(filterApply(ids, chosen('variantMissing', 'n'), keys, ofList)).toEqual(['fire', 'water']);
});
