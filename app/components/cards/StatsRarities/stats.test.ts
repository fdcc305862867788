/*
 * Checks the pure functions behind the header: counting, sharing cells out among rows, and turning
 * a rarity into a filter and back. Nothing is rendered; hand-made keys and copies go straight into
 * the functions.
 */
import { expect, test } from 'vitest';
import { getRarityData } from '@app/lib/catalog/rarity';
import type { CatalogListKey } from '@app/lib/catalog/queries';
import { getCollectedStats } from './counts';
import { filterOfRarity, rarityOfFilter } from './rarityFilter';
import { estimateRarityCellWidth, splitRarityRows } from './rows';

/**
 * Only the fields that counting reads are filled in, hence the cast. Product type 2 makes a sealed
 * product.
 */
const key = (rarity: string | null, variants: string[], productType = 1) =>
  ({ rarity, variants, productType }) as unknown as CatalogListKey;

test('no count of owned cards exceeds the number of cards there are', () => {
  const keys = new Map([
    ['1', key('Common', ['n', 'rh'])],
    ['2', key(null, [])],
    ['3', key('Common', [], 2)],
  ]);
  const copies = (...variants: string[]) => ({
    total: variants.length,
    variants: Object.fromEntries(variants.map((variant) => [variant, 1])),
  });
  // A printing that the card no longer has, a card without printings, a sealed product, and a card still to be loaded.
  const owned = new Map([
    ['1', copies('n', 'h')],
    ['2', copies('n')],
    ['3', copies('n')],
    ['4', copies('n')],
  ]);
  // Card 3 is sealed and drops out, which leaves 1, 2, 4 and 5, of which 5 isn't owned. Cards 4
  // and 5 have no key, so they enter the plain counts but neither rarities nor printings.
  const stats = getCollectedStats(['1', '2', '3', '4', '5'], owned, keys);
  expect(stats).toMatchObject({
    countsTotal: 4,
    countsCollected: 3,
    rarityCountsTotal: { C: 1, NA: 1, U: 0 },
    rarityCountsCollected: { C: 1, NA: 1, U: 0 },
    variantCountsTotal: { n: 1, rh: 1 },
  });
  // Compared exactly, so that the owned "h", which card 1 doesn't list, can't slip in.
  expect(stats.variantCountsCollected).toEqual({ n: 1 });
});

// Two cells of 50 and a gap of 4 need 104 pixels: at 100 each cell gets its own row, at 104 the
// lower row takes two.
test.each([
  [[50, 50, 50], 100, [1, 1, 1]],
  [[50, 50, 50], 104, [1, 2]],
  [Array(7).fill(50), 220, [3, 4]],
  [Array(7).fill(50), 400, [7]],
  [[], 100, []],
])('cells of %j in %d pixels stand in rows of %j', (widths, available, rows) =>
  expect(splitRarityRows(widths, available)).toEqual(rows),
);

// Six characters of 7 pixels make 42, plus 12 and 3 is 57; at double size 84 + 12 + 3 is 99. The
// short "0/4" is raised to the minimum of 46, plus 3.
test.each([
  ['0/4', 1, 49],
  ['12/134', 1, 57],
  ['12/134', 2, 99],
])('a cell for "%s" in texts of %d times their size takes %d pixels', (count, textScale, width) =>
  expect(estimateRarityCellWidth(count, 16, textScale)).toBe(width),
);

test('a rarity is filtered by all of its names, and known again by any', () => {
  const { rarity } = filterOfRarity('RR');
  expect(Object.keys(rarity!).every((name) => getRarityData(name).id === 'RR')).toBe(true);
  expect(rarityOfFilter({ rarity: { 'Rare Holo V': true } })).toBe('RR');
  expect(rarityOfFilter(filterOfRarity('NA'))).toBe('NA');
  expect(rarityOfFilter({ types: { Water: true } })).toBeNull();
});
