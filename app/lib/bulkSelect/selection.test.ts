/*
 * Each test drives a fresh selection and mostly reads it back through one triple of count, version
 * and notices, so needless publishing fails a test just as wrong contents do. Rarities go through
 * the real bucket mapping, which counting and selecting share.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { notify } from '@app/lib/notices';
import { countRaritiesForBulk, type BulkKeys } from './rarity';
import { createBulkSelection, type BulkSelection } from './selection';

// Vitest hoists this above the imports, so selection.ts gets the mock as well.
vi.mock('@app/lib/notices', () => ({ notify: vi.fn() }));

const cards = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => `${from + i}`);

let selection: BulkSelection;
beforeEach(() => {
  // The mock outlives a test; its earlier calls would otherwise be counted in the next one.
  vi.mocked(notify).mockClear();
  selection = createBulkSelection();
});

const seen = () => [selection.count, selection.getSelectionVersion(), vi.mocked(notify).mock.calls.length];

test('1000 cards at most, the first ones in order, with one notice for the rest', () => {
  selection.selectAll(cards(0, 1500));
  expect(seen()).toEqual([1000, 1, 1]);
  expect(selection.getSelectedIds()).toEqual(cards(0, 1000));
  // Cards already selected are skipped before the limit is checked, so a full selection gives
  // neither a notice nor a new version.
  selection.selectAll(cards(0, 1000));
  expect(seen()).toEqual([1000, 1, 1]);
  selection.enterSelectModeWithCard('1200');
  expect([selection.mode.value, selection.isSelected('1200')]).toEqual([true, false]);
  expect(seen()).toEqual([1000, 1, 2]);
  selection.toggleCard('5');
  selection.toggleCard('1200');
  expect(seen()).toEqual([1000, 3, 2]);
});

test('leaving select mode empties the selection; emptying it keeps the mode', () => {
  selection.toggleSelectMode();
  selection.toggleSelectMode();
  expect(seen()).toEqual([0, 0, 0]);
  selection.enterSelectModeWithCard('7');
  selection.deselectAll();
  expect(selection.mode.value).toBe(true);
  selection.toggleCard('7');
  selection.clearSelection();
  // Version 4: card 7 added, emptied, added again, and emptied by leaving the mode.
  expect([selection.mode.value, ...seen()]).toEqual([false, 0, 4, 0]);
});

test('rarities select and leave the cards of their class alone', () => {
  const key = (rarity: string | null, productType = 1) => ({ rarity, productType });
  const keys = new Map([
    ['1', key('Promo')],
    ['2', key('Double Rare')],
    ['3', key(null)],
    ['4', key('Common Holo')],
    ['5', key('Common', 2)],
  ]) as BulkKeys;
  const ids = [...keys.keys(), 'not loaded'];
  // The sealed product and the id without a key fall in no bucket, while a rarity of null counts
  // as Rare Holo.
  expect(countRaritiesForBulk(ids, keys)).toEqual({
    ...{ Common: 0, Uncommon: 0, Rare: 0, 'Rare Holo': 3, Promo: 1 },
  });
  selection.selectByRarity('Rare Holo', ids, keys);
  expect(selection.getSelectedIds()).toEqual(['2', '3', '4']);
  expect(selection.isRarityFullySelected('Rare Holo', ids, keys)).toBe(true);
  // No card here is in Common, and an empty group never counts as fully selected.
  expect(selection.isRarityFullySelected('Common', ids, keys)).toBe(false);
  selection.toggleCard('3');
  expect(selection.isRarityFullySelected('Rare Holo', ids, keys)).toBe(false);
  selection.deselectByRarity('Rare Holo', ids, keys);
  expect(selection.getSelectedIds()).toEqual([]);
});
