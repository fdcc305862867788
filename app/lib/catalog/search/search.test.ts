/*
 * Checks which ids a search finds, and in which order, over a small catalogue that is filled once
 * before the tests. The cases only read it, so none relies on another. The limits of the tokenizer
 * are tested without it.
 */
import '@app/testing/browser';
import { beforeAll, expect, test, vi } from 'vitest';
import { fillCatalog } from '@app/testing/catalog';
import { getWriterDb } from '../db';
import { searchItemIds, tokenizeQuery, type SearchFilters } from '.';
import { numberVariants } from './tokens';

// Vitest moves these calls above the imports, so the catalogue's modules load with the test
// versions.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));

beforeAll(async () => {
  const sets = [
    { id: 1, category_id: 3, name: 'Base Set', code: 'BS' },
    { id: 2, category_id: 3, name: 'Pokémon 151', code: 'MEW' },
    { id: 3, category_id: 3, name: 'Sword & Shield Promos', code: 'SWSH' },
  ];
  const item = (id: number, set_id: number, name: string, number: string | null, more = {}) => ({
    id,
    category_id: 3,
    set_id,
    name,
    number,
    product_type: 1,
    ...more,
  });
  // Items 18 and 19 must stay out of the results for "pika": one is inactive, the other belongs to
  // category 85.
  await fillCatalog(await getWriterDb(), {
    sets,
    items: [
      item(10, 1, 'Pikachu', '58/102', { artist: 'Mitsu', types: ['Lightning'] }),
      item(11, 1, 'Charizard', '4/102', { types: ['Fire'], dex_number: ['6'] }),
      item(12, 2, 'Charizard ex', '006/165', { types: ['Fire'], dex_number: ['6'] }),
      item(13, 3, 'Pikachu', 'SWSH045'),
      item(14, 3, 'Baseline Charizard', '25'),
      item(15, 2, 'Pikachu', '025/165', { name_local: 'ピカチュウ', artist: 'Mitsu' }),
      item(16, 2, 'Mr. Mime', '122/165', { name_local: '100%_バリヤード' }),
      item(17, 1, 'Base Booster', null, { product_type: 2, supertype: 'booster_pack' }),
      item(18, 1, 'Pikachu', '59/102', { active: 0 }),
      item(19, 1, 'Pikachu', '58/102', { category_id: 85 }),
    ],
  });
});

// "base set" leaves out item 14, whose name has "base" but which has "set" neither there nor in
// its set's name. "_リ" finds nothing because the underscore is escaped; as a wildcard of LIKE it
// would match "バリ" in item 16.
test.each<[query: string, found: number[], filters?: Partial<SearchFilters>]>([
  ['', []],
  ['!!! ', []],
  ['', [15, 10], { artist: 'Mitsu' }],
  ['', [11, 12], { types: ['Fire', 'Water'], dexIdsAny: ['6'] }],
  ['', [17], { sealedType: 'booster_pack' }],
  ['pika', [10, 13, 15]],
  ['POKÉMON', []],
  ['mr.mime', [16]],
  ['pikachu 25', [15]],
  ['#25', [14, 15]],
  ['4/102', [11]],
  ['004/102', [11]],
  ['swsh45', [13]],
  // The word in its own name comes before the set of that name.
  ['charizard base', [14, 11]],
  ['charizard 151', [12]],
  // Both words name the set: what has neither in its own name isn't meant.
  ['base set', [17]],
  ['チュウ', [15]],
  ['%_バリ', [16]],
  ['_リ', []],
  ['"pika" OR NEAR(', []],
])('%j finds %j', async (query, found, filters) => {
  expect(await searchItemIds(query, { categoryId: 3, ...filters })).toEqual(found.map(String));
});

test('a query has at most 32 words, and a number at most 64 spellings', () => {
  // Each "a-b" gives two words, so 80 are cut to 32.
  expect(tokenizeQuery('a-b '.repeat(40))).toHaveLength(32);
  // Five runs of digits with three spellings each would make 243.
  expect(numberVariants('1a2b3c4d5')).toHaveLength(64);
  expect(numberVariants('0045')).toEqual(['45', '045']);
  expect(numberVariants('tg5')).toEqual(['tg5', 'tg05', 'tg005']);
});
