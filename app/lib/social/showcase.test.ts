/*
 * Builds cells once from a map of counts, checks their order and labels, and then which of them a
 * query finds. Printings with a count of 0 give no cell, so card 8 is missing altogether.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { VariantCounts } from '@app/lib/userData/records';
import { filterShowcaseCells, showcaseCells } from './showcase';

// Vitest hoists this call above the imports, so the replacement is in place before the showcase
// module loads.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const cells = showcaseCells(
  new Map<string, VariantCounts>([
    ['10', { n: 1, rh: 2, '': 1 }],
    ['9', { n: 1, rh: 0 }],
    ['8', { n: 0 }],
    ['7', { n: 1 }],
  ]),
);

test('each printing that the user has can be shown, and is named where there are several', () => {
  expect(cells.map(({ itemId, variant, showVariant }) => [itemId, variant, showVariant])).toEqual([
    [7, 'n', false],
    [9, 'n', false],
    [10, 'n', true],
    [10, 'rh', true],
    [10, '', false],
  ]);
});

// The empty query matches every card in the catalogue, which leaves out only 7. '5/' occurs inside
// '25/102' but not at its beginning, so it finds nothing.
test.each([
  ['', [9, 10, 10, 10]],
  [' FLABEBE ', [9]],
  ['ピカ', [10, 10, 10]],
  ['25', [10, 10, 10]],
  ['5/', []],
])('"%s" finds cards by name or by the beginning of their number', (query, found) => {
  const items = {
    9: { name: 'Flabébé', number: '4' },
    10: { name: 'Pikachu', nameLocal: 'ピカチュウ', number: '25/102' },
  };
  const known = new Map(Object.entries(items)) as ReadonlyMap<string, unknown> as ReadonlyMap<
    string,
    CatalogItem
  >;
  expect(filterShowcaseCells(cells, known, query).map(({ itemId }) => itemId)).toEqual(found);
});
