/*
 * Runs the catalogue's queries against a test database, from single items to sets, scanner filters
 * and market movers. The tables are filled once before the tests, which all read the same rows, so
 * a changed row can alter the expected lists of several tests. The last test adds its own items
 * under category 85, which keeps them out of the questions about category 3. The platform's SQLite
 * and key-value modules are replaced by test versions.
 */
import '@app/testing/browser';
import { beforeAll, expect, test, vi } from 'vitest';
import { fillCatalog } from '@app/testing/catalog';
import { getWriterDb } from '../db';
import { listMarketSnapshot, listMoversByCategory, type MoverOptions } from '../market/movers';
import {
  fetchItemRows,
  fetchListKeys,
  fetchPokemonItems,
  getDexCollectedSpecies,
  getItemPrices,
  getItemPrintingsByIds,
  getScannableIds,
  getSet,
  getSetItemIds,
  listDistinctJsonValues,
  listSetsByCategory,
} from '.';

// Vitest moves these calls above the imports, so the query modules already load with the
// replacements.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));

/**
 * The extra fields are spread last and so replace the defaults, such as the set or the category.
 */
const card = (id: number, number: string | null, more = {}) => ({
  id,
  category_id: 3,
  set_id: 1,
  name: `Card ${id}`,
  number,
  product_type: 1,
  ...more,
});

beforeAll(async () => {
  // A series with eleven generations of sets below it.
  const chain = Array.from({ length: 12 }, (_, level) => ({
    id: 100 + level,
    category_id: 3,
    name: `Level ${level}`,
    parent_set_id: level ? 99 + level : null,
    set_type: level ? 'expansion' : 'series',
  }));
  // The variant types stand in reverse of their sort_order, and 'x' on card 6 has no type at all,
  // so rows left unsorted would fail the tests.
  await fillCatalog(await getWriterDb(), {
    variant_types: [
      { code: 'rh', name: 'Reverse Holofoil', sort_order: 2 },
      { code: 'n', name: 'Normal', sort_order: 1 },
    ],
    sets: [
      { id: 1, category_id: 3, name: 'Tidepool', release_date: '2001-06-08', languages: ['en', 'fr'] },
      { id: 2, category_id: 3, name: 'Fall Promo Cards' },
      { id: 3, category_id: 3, name: 'Gifts', set_type: 'promo' },
      ...chain,
    ],
    items: [
      card(1, 'TG01'),
      card(2, '10a'),
      card(3, null),
      card(4, '10'),
      card(5, '2', { active: 0 }),
      card(6, '2/102', {
        variants: ['x', 'rh', 'n'],
        dex_number: ['25', '6'],
        types: ['Fire'],
        subtypes: ['Basic'],
      }),
      card(7, '1', { set_id: 2, dex_number: ['225'], types: ['Fire', 'Water'] }),
      card(8, '1', { set_id: 3 }),
      card(9, '1', { set_id: null, category_id: 7 }),
      card(10, '1', { set_id: null }),
      card(20, '1', { category_id: 1001, set_id: null, languages: ['ja'] }),
      card(21, null, { product_type: 2, supertype: 'tin', variants: ['n'] }),
    ],
    values_summary: [
      { item_id: 6, tcgp_market: 12.5, pc_market: 99, tcgp_7d: 0, tcgp_30d: -3.25 },
      { item_id: 20, tcgp_market: 4, pc_market: 8, tcgp_7d: 5, pc_7d: 0, pc_30d: 7 },
    ],
    values_variants: [
      {
        item_id: 6,
        variant_code: 'rh',
        tcgp_market: 20.1,
        tcgp_lp: 15,
        pc_graded: { psa10: 1200.5, '9': 0 },
      },
      { item_id: 6, variant_code: 'n', pc_market: 3 },
    ],
  });
  // Malformed values, which no service should send.
  await (
    await getWriterDb()
  ).run(`UPDATE items SET variants = '["n', types = '{}', dex_number = '[25' WHERE id = 10`);
});

test('an item comes with its set, its prices and its printings in order', async () => {
  // The repeated 6 and the unknown 404 must leave a single item. Its printings come back sorted as
  // n, rh, x, and the graded price of 0 is gone.
  const [item, ...others] = await fetchItemRows([6, 6, 404]);
  expect(others).toEqual([]);
  expect(item).toEqual({
    id: 6,
    categoryId: 3,
    productType: 1,
    name: 'Card 6',
    nameLocal: null,
    number: '2/102',
    printedTotal: '102',
    rarity: null,
    artist: null,
    image: null,
    variants: ['n', 'rh', 'x'],
    types: ['Fire'],
    subtypes: ['Basic'],
    dexIds: ['25', '6'],
    supertype: 'Pokémon',
    sealedType: null,
    active: true,
    setId: 1,
    setName: 'Tidepool',
    setReleaseDate: '2001-06-08',
    setType: null,
    headline: 12.5,
    changes: { '7d': 0, '30d': -3.25, '3m': null, '6m': null },
    prices: { n: null, rh: 20.1 },
    conditionPrices: { rh: { lp: 15, mp: null, hp: null, dmg: null } },
    gradedPrices: { rh: { psa10: 1200.5 } },
    languages: ['en', 'fr'],
  });
  // Key and item must agree in every field of the key. The normal printing has only a pc price of
  // 3, and category 3 is priced from tcgp, so its market is null.
  const [key] = await fetchListKeys([6]);
  expect(item).toMatchObject(key!);
  expect(await getItemPrices('6')).toEqual([
    { variant: 'n', market: null },
    { variant: 'rh', market: 20.1 },
  ]);
});

test('what is missing, odd or broken leaves its place empty', async () => {
  const items = new Map((await fetchItemRows([9, 10, 20, 21])).map((item) => [item.id, item]));
  // Card 9 is stored under category 7 and read as 3; further down, categoryById still gives the
  // stored 7.
  expect(items.get(9)).toMatchObject({ categoryId: 3, setName: null, headline: null, languages: null });
  expect(items.get(10)).toMatchObject({ variants: [], types: [], dexIds: [], prices: {}, gradedPrices: {} });
  // A change of 0 stands for none where PriceCharting prices the category.
  expect(items.get(20)).toMatchObject({ headline: 8, changes: { '7d': null, '30d': 7 }, languages: ['ja'] });
  expect(items.get(21)).toMatchObject({ sealedType: 'tin', languages: ['en', 'fr'] });
  const printings = await getItemPrintingsByIds(['9', '6', 21, 'abc']);
  expect([...printings.conditionIds]).toEqual(['6']);
  expect(printings.categoryById.get('9')).toBe(7);
});

test('sets order their items by number, and find their series up to ten levels above', async () => {
  // '2/102' counts as 2, '10' comes before '10a', TG01 follows the numbers that start with a
  // digit, and the card without a number is last. Card 5 is inactive and 21 sealed, so both are
  // missing.
  expect(await getSetItemIds(1, 1)).toEqual(['6', '4', '2', '1', '3']);
  expect(await getSetItemIds(404, 1)).toEqual([]);
  expect(await getSet(110)).toMatchObject({ seriesId: 100, seriesName: 'Level 0' });
  expect(await getSet(111)).toMatchObject({ seriesId: null });
  expect(await getSet(404)).toBeNull();
  const sets = new Map((await listSetsByCategory(3)).map((set) => [set.id, set.seriesId]));
  expect([sets.get(100), sets.get(101), sets.get(1)]).toEqual([null, 100, null]);
});

test('cards are found by their Pokémon, and their Pokémon by the cards', async () => {
  // Card 7 has '225', which contains '25' and passes the text search; only the comparison of whole
  // values rules it out.
  expect((await fetchPokemonItems('25')).map(({ id }) => id)).toEqual([6]);
  // The broken list of card 10 counts as empty and doesn't fail the statement.
  expect(await getDexCollectedSpecies([6, 7, 10])).toEqual(new Set([25, 6, 225]));
  expect(await listDistinctJsonValues(3, 'types')).toEqual(['Fire', 'Water']);
});

// In the last case card 7 falls out by its set's name and card 8 by its set's type, while card 10
// stays because it has no set.
test.each([
  [{}, ['1', '10', '2', '3', '4', '6', '7', '8']],
  [{ setIds: [] }, []],
  [{ setIds: [2, 3] }, ['7', '8']],
  [{ excludeSetIds: [1], excludePromos: true }, ['10']],
])('the scanner may recognise, with %j, the cards %j', async (filter, ids) => {
  expect([...(await getScannableIds({ categoryId: 3, ...filter }))].sort()).toEqual(ids);
});

test('movers are ranked by percent or by dollars, and narrowed', async () => {
  // The ids count up from 50 in this order. Item 50 at 9.99 dollars and item 51 at 4.9 percent
  // appear in none of the ranked lists below.
  const prices: [price: number, change: number, c3m?: number][] = [
    [9.99, 50],
    [10, 4.9],
    [1100, 10, 1],
    [40, 100],
    [250, 20, 30],
    [60, -100],
    [60, -30],
  ];
  await fillCatalog(await getWriterDb(), {
    items: prices.map((_, at) => card(50 + at, '1', { category_id: 85, rarity: at % 2 ? 'Rare' : 'Common' })),
    values_summary: prices.map(([tcgp_market, tcgp_7d, tcgp_3m = null], at) => ({
      item_id: 50 + at,
      tcgp_market,
      tcgp_7d,
      tcgp_3m,
    })),
  });
  const movers = async (direction: 'gainers' | 'losers', options?: MoverOptions) =>
    (await listMoversByCategory(85, '7d', direction, 1, 200, options)).map(({ itemId }) => itemId);
  expect(await movers('gainers')).toEqual([53, 54, 52]);
  // By dollars 52 leads: 10 percent up to 1100 is a gain of 100, against about 42 for item 54 and
  // 20 for item 53.
  expect(await movers('gainers', { sort: 'value' })).toEqual([52, 54, 53]);
  // Item 54 costs exactly 250 and still belongs to this band.
  expect(await movers('gainers', { band: 'over250', rarityAliases: ['Common'] })).toEqual([54, 52]);
  expect(await movers('gainers', { band: 'under50' })).toEqual([53]);
  expect(await movers('losers')).toEqual([56]);
  // The cast gets a wrong window past the compiler, so that the check at run time is reached.
  await expect(listMoversByCategory(85, '1y' as '1yr', 'gainers')).rejects.toThrow(
    'unknown mover timeframe 1y',
  );
  const market = await listMarketSnapshot(85, '7d', 'all');
  expect(market).toHaveLength(6);
  expect(market[1]).toEqual({ itemId: 52, productType: 1, rarity: 'Common', change: 10, has3m: true });
});
