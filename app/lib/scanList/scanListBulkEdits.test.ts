/*
 * Checks the bulk edits as plain functions on five fixed rows, with a small catalogue and made-up
 * prices passed in. The expected differences follow from those rows: 7 copies at the start, worth
 * 50 with a grade, 5 as rh and 2 otherwise.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import type { CatalogItem } from '@app/lib/catalog/queries';
import {
  applyConditionMany,
  applyLanguageMany,
  applyQtyMany,
  applyVariantMany,
  getBulkLanguageOptions,
  getBulkVariantOptions,
} from './scanListBulkEdits';
import type { ScanRow, ScanRows } from './scanRow';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));

const item = (variants: string[]) =>
  ({ categoryId: 3, productType: 1, variants, languages: null }) as unknown as CatalogItem;
const ITEMS: Record<string, CatalogItem> = { both: item(['n', 'rh']), plain: item(['n']) };
const itemOf = (id: string) => ITEMS[id];
const valueOf = ({ variant, grade }: ScanRow) => (grade ? 50 : variant === 'rh' ? 5 : 2);

/**
 * Card `lost` is in no catalogue, so edits that need the item skip row 4.
 */
const ROWS: ScanRows = {
  1: { id: 1, cardId: 'both', variant: 'n', qty: 3, language: 'fr' },
  2: { id: 2, cardId: 'plain', variant: 'n' },
  3: { id: 3, cardId: 'both', variant: 'rh', v3Variant: 'mh' },
  4: { id: 4, cardId: 'lost', variant: 'n' },
  5: { id: 5, cardId: 'both', variant: 'n', grade: { company: 'psa', name: 'MINT', number: 9 } },
};
/**
 * Key 6 has no row and counts neither as changed nor as skipped.
 */
const KEYS = [1, 2, 3, 4, 5, 6];

test('a printing is set where the card has it', () => {
  const result = applyVariantMany(ROWS, KEYS, 'rh', itemOf, valueOf);
  // Only row 1 gains: 3 copies go from 2 to 5. Row 3 is rh already, and the graded row 5 keeps its
  // 50.
  expect(result).toMatchObject({ changed: 3, skipped: 2, countDelta: 0, valueDelta: 9 });
  expect(result.data[3]).toEqual({ id: 3, cardId: 'both', variant: 'rh' });
  // A skipped row stays the same object.
  expect(result.data[2]).toBe(ROWS[2]);
  expect(ROWS[1]!.variant).toBe('n');
});

// Quantities are cut to whole numbers from 1 to 99, so 2.7 gives 2 copies in five rows, 10 instead
// of 7.
test.each([
  [0, -2, -4],
  [2.7, 3, 57],
  [150, 488, 5974],
])('quantity %d', (quantity, countDelta, valueDelta) =>
  expect(applyQtyMany(ROWS, KEYS, quantity, valueOf)).toMatchObject({ countDelta, valueDelta }),
);

test('a condition takes the place of a grade, and the usual language needs no mention', () => {
  const played = applyConditionMany(ROWS, KEYS, 'NM', itemOf, valueOf);
  // Row 5 falls from 50 to 2 when it loses its grade.
  expect(played).toMatchObject({ changed: 4, skipped: 1, valueDelta: -48 });
  expect(played.data[5]).toEqual({ id: 5, cardId: 'both', variant: 'n', condition: 'NM' });
  const english = applyLanguageMany(ROWS, KEYS, 'en', itemOf);
  expect(english).toMatchObject({ changed: 4, skipped: 1 });
  // Looks for the key itself, as toEqual would overlook an undefined value.
  expect('language' in english.data[1]!).toBe(false);
});

test('each choice tells how many cards have it', () => {
  expect(getBulkVariantOptions(ROWS, KEYS, itemOf)).toEqual([
    { id: 'n', count: 4 },
    { id: 'rh', count: 3 },
  ]);
  expect(getBulkLanguageOptions(ROWS, KEYS, itemOf)[0]).toEqual({ code: 'en', count: 4 });
});
