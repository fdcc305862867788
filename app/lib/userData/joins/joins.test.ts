/*
 * Runs the joins against a small made-up catalogue and three lists, and checks the answers by
 * exact numbers. The catalogue and the lists are set up once, and the tests share that database.
 * They therefore depend on their order: the watchlists written in one test are what a later one
 * finds as watched cards. Expected sums are written as products of quantity and price, so that
 * each term can be traced to a copy.
 */
import '@app/testing/browser';
import { beforeAll, expect, test, vi } from 'vitest';
import { setVariantTypes } from '@app/lib/catalog/variantTypes';
import { write } from '../db';
import { putSaleTx, saleOfServerRow } from '../salesTable';
import { makeCatalogue, setCatalogState } from '../testing/catalogue';
import { aList, anEntry, aRow, aServerSale, aWatchlist } from '../testing/collection';
import { createList, createWatchlist, removeItems, setEntries, writeRows } from '../writes';
import {
  ALL_LISTS,
  fetchAllWatchlistAnalyticsRows,
  fetchAnalyticsRows,
  fetchDexCollectedSpecies,
  fetchListedCopies,
  fetchMissingCards,
  fetchMonthlyAdditions,
  fetchSaleRows,
  fetchSetCards,
  fetchSetCollectedCounts,
  fetchSetCompletion,
  fetchUserListValues,
  fetchWatchlistAnalyticsRows,
} from './index';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('../testing/sqlite'));
vi.mock('@platform/reports', () => import('../testing/reports'));
vi.mock('@app/lib/catalog/db', () => import('../testing/catalogue'));

/**
 * The printings are listed as `rh`, `n`, against their sort order, so that a test fails when codes
 * aren't sorted.
 */
const card = { category_id: 3, set_id: 10, product_type: 1, name: 'Card', variants: ['rh', 'n'] };
/**
 * Named for the case that each item stands for; the ids are strings here, as in the lists, and
 * numbers in the catalogue.
 */
const [PRINTED, CHINESE, BOX, DELISTED, BARE, CHEAP] = ['1', '2', '3', '4', '5', '6'];

// Runs once for all tests, so a test that changes the lists has to put them back or leave what
// later tests expect.
beforeAll(() => {
  setVariantTypes(
    ['n', 'h', 'rh'].map((code, sortOrder) => ({ code, name: code, sortOrder, categoryIds: null })),
  );
  // Item 2 has prices from both sources, 99 and 12, to show that its category takes the second.
  // Item 4 is inactive yet still priced at 50, a price that must not be used. Item 5 has neither
  // printings nor prices.
  makeCatalogue({
    sets: [
      { id: 10, category_id: 3, name: 'First' },
      { id: 20, category_id: 1001, name: 'Second' },
    ],
    items: [
      { ...card, id: 1, rarity: 'Common', dex_number: ['25', '26'] },
      { ...card, id: 2, category_id: 1001, set_id: 20, variants: ['n'] },
      { ...card, id: 3, product_type: 2, variants: null },
      { ...card, id: 4, active: 0 },
      { ...card, id: 5, variants: [] },
      { ...card, id: 6 },
    ],
    values_summary: [
      { item_id: 1, tcgp_market: 4, tcgp_7d: 0 },
      { item_id: 2, tcgp_market: 99, pc_market: 12, pc_7d: 0, pc_30d: 5 },
      { item_id: 3, tcgp_market: 120.4 },
      { item_id: 4, tcgp_market: 50 },
      { item_id: 6, tcgp_market: 2 },
    ],
    values_variants: [
      { item_id: 1, variant_code: 'n', tcgp_market: 4, tcgp_lp: 3, pc_graded: { psa10: 40 } },
      { item_id: 1, variant_code: 'rh', tcgp_market: null, tcgp_lp: 7 },
      { item_id: 2, variant_code: 'n', pc_market: 12 },
      { item_id: 4, variant_code: 'n', tcgp_market: 50 },
    ],
  });

  // `a` and `b` are worth the same but only `b` has a purchase price, which splits them in
  // analyses but not in the value of the list.
  createList(aList('1'), [
    aRow('a', { itemId: PRINTED, quantity: 2 }),
    aRow('b', { itemId: PRINTED, language: 'de', purchasePrice: 1, purchasePriceCurrency: 'USD' }),
    aRow('c', { itemId: PRINTED, variant: 'rh', condition: 'LP' }),
    aRow('d', { itemId: BOX, quantity: 3, condition: null }),
  ]);
  // `f` and `g` are copies of the same delisted item; the custom value of `g` is what still gives
  // it a worth.
  createList(aList('2'), [
    aRow('e', { itemId: CHINESE, condition: 'LP' }),
    aRow('f', { itemId: DELISTED, quantity: 4 }),
    aRow('g', { itemId: DELISTED, customValue: 5 }),
    aRow('h', { itemId: PRINTED, grade: { company: 'psa', name: 'GEM-MT', number: 10, cert: null } }),
  ]);
  // Left empty, to show that a list without copies gets zeros and not a gap.
  createList(aList('3'));
});

// Within a list the order is by item id, so the graded copy `h`, added last to list 2, comes first
// there.
test('copies come whole, by their lists and items, with the names of the lists', async () => {
  const copies = (await fetchListedCopies(null))!;
  expect(copies.map(({ listName, itemId }) => [listName, itemId])).toEqual([
    ...[PRINTED, PRINTED, PRINTED, BOX].map((id) => ['List 1', id]),
    ...[PRINTED, CHINESE, DELISTED, DELISTED].map((id) => ['List 2', id]),
  ]);
  expect(copies[4]).toMatchObject({ grade: { company: 'psa', number: 10 }, condition: null, quantity: 1 });
  expect(await fetchListedCopies('1')).toEqual(copies.slice(0, 4));
  expect(copies[1]).toMatchObject({ language: 'de', purchasePrice: 1, purchasePriceCurrency: 'USD' });
});

test('lists are worth what their copies are, and unpriced ones are counted apart', async () => {
  // List 1: three copies at 4, the `rh` at its LP price of 7, and three boxes whose 120.4 counts
  // as 120, which makes 379. List 2: 12 × 0.75 for an LP copy without an LP price, the custom 5
  // and the graded 40, which makes 54. The four copies of `f` have no price and are counted by
  // quantity.
  const values = await fetchUserListValues(['1', '2', '3']);
  const told = [...values].map(([id, value]) => [id, value.totalValue, value.countMissingValue]);
  expect(told).toEqual([
    ['1', 3 * 4 + 7 + 3 * 120, 0],
    ['2', 12 * 0.75 + 5 + 40, 4],
    ['3', 0, 0],
  ]);
  // The four cards are `a` twice, `b` and `c`. The three boxes go to the sealed count and to no
  // rarity bucket, not even `NA`.
  expect(values.get('1')).toMatchObject({ rarityCounts: { C: 4, NA: 0 }, sealedCount: 3, sealedUniques: 1 });

  const all = (await fetchUserListValues('all')).get(ALL_LISTS)!;
  expect([all.totalValue, all.countMissingValue]).toEqual([379 + 54, 4]);
  expect(await fetchUserListValues([])).toEqual(new Map());
});

// Here cost separates groups too, so copies of equal worth can fill more than one row.
test('analyses get a row for each group of copies that are worth and cost the same', async () => {
  const rows = (await fetchAnalyticsRows('1'))!;
  // Null joins as an empty text, so the gaps in the expected lines are missing costs and near-mint
  // prices.
  const found = rows.map(({ itemId, variant, qty, unitUsd, costUsd, nmUnitUsd, basis }) =>
    [itemId, variant, qty, unitUsd, costUsd, nmUnitUsd, basis].join(' '),
  );
  expect(found.sort()).toEqual([
    '1 n 1 4 1  market',
    '1 n 2 4   market',
    '1 rh 1 7   condition',
    '3 n 3 120   market',
  ]);
  expect(rows.find(({ itemId }) => itemId === 1)).toMatchObject({
    gradedTiersJson: '{"psa10":40}',
    setId: 10,
    species: [25, 26],
    supertype: 'Pokémon',
    pct: { '7d': 0, '30d': null },
  });

  // The LP copy is worth 9, but its near-mint price stays 12. Its 7d change is 0 from the `pc`
  // source and so reads as unknown, whereas the 0 of item 1 above is a real one.
  const others = (await fetchAnalyticsRows('2'))!;
  expect(others.find(({ itemId }) => itemId === 2)).toMatchObject({
    nmUnitUsd: 12,
    pct: { '7d': null, '30d': 5 },
  });
  // Both rows are of the delisted item: without a custom value the basis is `none` and the value
  // 0, with one it is `fixed`.
  expect(others.filter(({ itemId }) => itemId === 4)).toMatchObject([
    { inCatalog: false, categoryId: null, supertype: 'Not Set', basis: 'none', valueUsd: 0 },
    { inCatalog: false, basis: 'fixed', valueUsd: 5 },
  ]);
  expect((await fetchAnalyticsRows(null, { setId: 20 }))!.map(({ itemId }) => itemId)).toEqual([2]);
});

test('a watched version is worth one near-mint copy of its printing, or its grade', async () => {
  const grade = { company: 'psa', name: 'GEM-MT', number: 10 };
  createWatchlist(aWatchlist('7'), false);
  createWatchlist(aWatchlist('3'), false);
  // `any` names no printing and gets `n`, the first in sort order. `bare` falls back to `n` as
  // well, though its item has no printings. `holo` names a printing that nobody owns or prices, so
  // owning another printing of the card doesn't count.
  setEntries('7', {
    any: anEntry('any', { itemId: PRINTED, addedAt: 5 }),
    graded: anEntry('graded', { itemId: PRINTED, grade }),
    bare: anEntry('bare', { itemId: BARE }),
    holo: anEntry('holo', { itemId: PRINTED, variant: 'h' }),
  });
  setEntries('3', { earlier: anEntry('earlier', { itemId: PRINTED, addedAt: 4 }) });

  const rows = (await fetchWatchlistAnalyticsRows('7'))!;
  expect(rows).toMatchObject([
    { clientId: 'any', listId: 'w:7', variant: 'n', named: { variant: null }, unitUsd: 4, owned: true },
    { clientId: 'graded', unitUsd: 40, owned: true, named: { grade }, lists: ['7'] },
    { clientId: 'bare', variant: 'n', unitUsd: null, owned: false },
    { clientId: 'holo', variant: 'h', unitUsd: null, owned: false },
  ]);
  // Lists 3 and 7 both watch the card without naming a version, so they merge into one row, which
  // takes the id and time of the earlier entry, 4 before 5.
  expect((await fetchAllWatchlistAnalyticsRows())![0]).toMatchObject({
    listId: 'w:*',
    clientId: 'earlier',
    addedAt: 4,
    lists: ['3', '7'],
  });
});

// The watched marks expected below come from the entries that the test before has written.
test('sets tell what is owned, what is missing and what that costs', async () => {
  // Set 10 counts items 1, 5 and 6, since the box is sealed and item 4 inactive. Item 1 is owned;
  // item 6 costs 2 and item 5 has no price.
  expect(await fetchSetCompletion(null, null)).toEqual([
    { setId: 10, categoryId: 3, owned: 1, total: 3, missing: 2, costToCompleteUsd: 2, missingUnpriced: 1 },
    { setId: 20, categoryId: 1001, owned: 1, total: 1, missing: 0, costToCompleteUsd: 0, missingUnpriced: 0 },
  ]);
  // Sets in which the list holds nothing are left out, so an empty list gives no rows.
  expect(await fetchSetCompletion('3', null)).toEqual([]);
  expect(await fetchMissingCards(10, null)).toEqual([CHEAP, BARE]);
  expect(await fetchMissingCards(20, '1')).toEqual([CHINESE]);
  // The `rh` of item 1 has an LP price but no market price, so it shows null. Item 5 has no
  // printings and gets a single `n` at the headline price, here null.
  expect(await fetchSetCards(10)).toMatchObject([
    {
      itemId: 1,
      printings: [
        { code: 'n', usd: 4 },
        { code: 'rh', usd: null },
      ],
      owned: true,
      watched: true,
    },
    { itemId: 5, printings: [{ code: 'n', usd: null }], ownedPrintings: [], owned: false, watched: true },
    { itemId: 6, owned: false, watched: false },
  ]);
  expect(await fetchSetCollectedCounts(3)).toEqual(new Map([[10, 1]]));
  expect(await fetchDexCollectedSpecies()).toEqual(new Set([25, 26]));
  // 1 + 4 + 1 + 1 copies of list 2, gathered under null as they carry no date of addition.
  expect(await fetchMonthlyAdditions('2')).toEqual([{ at: null, qty: 7 }]);
});

test('sales keep what the catalogue knows of their cards', async () => {
  // Each sale belongs to the list with its own id, which is why asking for list 1 below finds one
  // of the two.
  write((...tx) => {
    for (const [client, id, item] of [
      ['known', 1, 2],
      ['unknown', 2, 77],
    ] as const)
      putSaleTx(...tx, saleOfServerRow(aServerSale(client, id, { item_id: item, collection_id: id }))!);
  });
  expect(await fetchSaleRows(null)).toMatchObject([
    { sale: { clientId: 'unknown' }, catalog: null },
    { sale: { clientId: 'known' }, catalog: { setName: 'Second', categoryId: 1001 } },
  ]);
  expect(await fetchSaleRows('1')).toHaveLength(1);
});

test('an answer holds the write before it, and without a catalogue there is none', async () => {
  // The question follows the write at once, so it passes only if runJoin waits until its reader
  // has caught up.
  writeRows('3', [aRow('new', { itemId: CHEAP })]);
  expect(await fetchMissingCards(10, '3')).not.toContain(CHEAP);
  // Empties list 3 again, as the setup left it.
  removeItems('3', [CHEAP!]);

  // While the catalogue resets, rows come back as null but values as zeros, because each question
  // brings its own fallback.
  setCatalogState({ resetting: true });
  expect(await fetchAnalyticsRows(null)).toBeNull();
  expect((await fetchUserListValues(['1'])).get('1')).toMatchObject({ totalValue: 0, sealedCount: 0 });
  setCatalogState({ resetting: false });
});
