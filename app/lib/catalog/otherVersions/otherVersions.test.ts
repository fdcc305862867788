/*
 * Takes hash files through reconcilePrintingHashes into the database and asks findOtherVersions
 * what they yield, then checks the matching rules by themselves. The first two tests share one
 * catalogue and one state of the hash tables, so their order counts: the second needs the hashes
 * of card 1 that the first leaves behind. A stored file changes no answer until the next
 * reconcile.
 */
import '@app/testing/browser';
import { beforeAll, expect, test, vi } from 'vitest';

// Vitest moves these calls above the imports, so the modules below already get the replacements.
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

import type { CategoryId } from '@formats/cardData';
import { fillCatalog } from '@app/testing/catalog';
import { recordErrorOnce } from '@app/utils/logs';
import { getWriterDb } from '../db';
import { clearHash, writeHashJson } from '../scanner/hashSnapshotStorage';
import { bumpHashVersion } from '../status';
import { findOtherVersions } from '.';
import { getPrintingHashVersion, reconcilePrintingHashes } from './printingHashes';
import {
  baseName,
  hamming,
  isPromoStyleNumber,
  matchPrintings,
  type PrintingCandidate,
} from './printingMatch';

const PICTURE = '0'.repeat(64);
/** A hash that differs from the other in so many bits. */
const apart = (hash: string, bits: number) =>
  'f'.repeat(Math.floor(bits / 4)) + hash.slice(Math.floor(bits / 4));
/**
 * At most 12 bits differ in the short hash, the strict limit for it. Its upper case is lowered
 * when the file is taken in.
 */
const card = (id: number, bits = 0) => ({
  id,
  hash64: apart(PICTURE.slice(0, 16), Math.min(bits, 12)).toUpperCase(),
  hash256: apart(PICTURE, bits),
});

/**
 * A string is written as it stands, which allows for broken files.
 */
function store(category: CategoryId, label: string, cards: object[] | string) {
  writeHashJson(category, typeof cards === 'string' ? cards : JSON.stringify({ cards }), label);
  bumpHashVersion(category);
}

beforeAll(async () => {
  const item = (id: number, category_id: number, name: string, more = {}) => ({
    id,
    category_id,
    name,
    set_id: category_id,
    product_type: 1,
    active: 1,
    ...more,
  });
  // Items 4 and 5 get the same picture as item 1, so only the longer name and the inactive state
  // keep them out.
  await fillCatalog(await getWriterDb(), {
    sets: [3, 85].map((id) => ({ id, category_id: id, name: `Set ${id}`, release_date: '2020-01-01' })),
    items: [
      item(1, 3, 'Poké Ball (Staff)'),
      item(2, 3, 'Poke Ball'),
      item(3, 85, 'poké ball - 12/20'),
      item(4, 85, 'Poké Ball Guard'),
      item(5, 3, 'Poké Ball', { active: 0 }),
    ],
    values_summary: [{ item_id: 3, tcgp_market: 7 }],
  });
});

test('other printings are found once the hash files are taken in, across catalogues, the dearest first', async () => {
  store(3, 'a', [card(1), card(2, 8), card(5)]);
  // Card 9 has no hash256, so takeIn skips it.
  store(85, 'a', [card(3, 4), card(4), { id: 9, hash64: '00' }]);
  expect(await findOtherVersions(1)).toEqual([]);
  await reconcilePrintingHashes();
  // Item 3 has a price and item 2 has none, which puts it last.
  expect(await findOtherVersions(1)).toEqual(['3', '2']);

  const version = getPrintingHashVersion();
  await reconcilePrintingHashes();
  expect(getPrintingHashVersion()).toBe(version);
  store(3, 'b', [card(1)]);
  await reconcilePrintingHashes();
  // The new file replaces all rows of its category, so card 2 is gone, and the version rises once.
  expect([await findOtherVersions(1), getPrintingHashVersion()]).toEqual([['3'], version + 1]);
});

test('a broken file empties its category, and is not tried again until it is stored anew', async () => {
  store(85, 'b', '{"cards": [');
  await reconcilePrintingHashes();
  // The second run finds the file among the failures and returns before reading it, hence a single
  // error.
  await reconcilePrintingHashes();
  expect(recordErrorOnce).toHaveBeenCalledTimes(1);
  expect(await findOtherVersions(1)).toEqual([]);
  // The label is the same, but the bumped hash version makes it another file, so it is tried
  // again.
  store(85, 'b', [card(3)]);
  await reconcilePrintingHashes();
  expect(await findOtherVersions(1)).toEqual(['3']);
  clearHash(85);
  await reconcilePrintingHashes();
  expect(await findOtherVersions(1)).toEqual([]);
});

test('the same artist lets pictures differ more, and promos of one set have to be nearly the same', () => {
  const printing = (fields: Partial<PrintingCandidate> = {}): PrintingCandidate => ({
    id: 1,
    categoryId: 3,
    value: null,
    setId: 1,
    name: 'Pikachu',
    artist: null,
    number: null,
    supertype: null,
    releaseDate: null,
    hash64: PICTURE.slice(0, 16),
    hash256: PICTURE,
    ...fields,
  });
  const matches = (d64: number, d256: number, fields: Partial<PrintingCandidate>, base = fields) =>
    matchPrintings(printing(base), [
      printing({ ...fields, id: 2, hash64: apart(PICTURE.slice(0, 16), d64), hash256: apart(PICTURE, d256) }),
    ]).length > 0;
  expect([matches(12, 64, {}), matches(12, 96, {}), matches(16, 60, {})]).toEqual([true, false, false]);
  expect([
    matches(12, 96, { artist: 'Ada' }),
    matches(16, 60, { artist: ' ada ' }, { artist: 'Ada' }),
  ]).toEqual([true, true]);
  const promos = (d64: number, d256: number) => matches(d64, d256, { number: 'SM2' }, { number: 'SM1' });
  // Distances of 8 and 48 would pass the strict limits, but promos with different numbers in one
  // set may differ by 6 and 40 at most.
  expect([promos(8, 48), promos(4, 40)]).toEqual([false, true]);
  expect(matches(0, 0, { name: 'Basic Fire Energy' })).toBe(false);
  expect(['SM1', '4/102', '12', 'TG1/TG30', null].map(isPromoStyleNumber)).toEqual([
    true,
    false,
    false,
    true,
    false,
  ]);
  // The brackets stay because they are cut only at the end of the name, before the number is
  // removed.
  expect(baseName(' Pikachu (Staff) (Holo) - 58/102')).toBe('Pikachu (Staff) (Holo)');
  expect([hamming('0f', 'f0'), hamming('0', '00'), hamming('0g', '00')]).toEqual([8, Infinity, Infinity]);
});
