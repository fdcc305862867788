/*
 * Checks how a stored entry passes through the form and back, and where the menu of grades is
 * placed. Most cases on entries turn a row into form state, change some fields, build a write from
 * it and look at that write or at the row it gives. Seeds taken from the row let the code tell
 * touched fields from untouched ones. The rest covers the validators and the geometry of
 * placeGradeMenu.
 */
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import type { CatalogItem } from '@app/lib/catalog/queries';
import type { CollectionRow } from '@app/lib/userData/records';
import { aRow } from '@app/lib/userData/testing/collection';
import { rowUnitValueUsd } from '@app/lib/userData/valuation';
import { applyRowWrite, sameRow } from '@app/store/sync/collectionRows';
import {
  buildRowWrite,
  initialFormState,
  pickCompany,
  rowPurchaseOf,
  validateFixed,
  validateGrade,
  validateModifier,
  type CollectionEntryForm,
} from './entryForm';
import { placeGradeMenu } from './placeGradeMenu';

// The currency here differs from the one in defaults below. A new value is expected in JPY, which
// shows that the form's display currency is used and not the one in the store.
vi.mock('@app/store/handle', () => ({
  store: { getState: () => ({ loginReducer: { currency: { code: 'EUR' } } }) },
}));

const LANGUAGES = ['en', 'fr', 'de'];
/**
 * Holds just a few fields of a catalogue item, hence the double cast.
 */
const item = {
  categoryId: 3,
  productType: 1,
  variants: ['n', 'h'],
  languages: null,
} as unknown as CatalogItem;
const defaults = { seq: 1, variant: 'n', condition: 'NM', language: null, displayCurrency: 'JPY' } as const;

/**
 * Sends the row through applyRowWrite, so that it has the shape the store would give it and can be
 * compared fairly. There are 3 copies unless a case says otherwise.
 */
const stored = (fields: Partial<CollectionRow>): CollectionRow =>
  applyRowWrite(null, '1', aRow('a', { quantity: 3, ...fields }))!;

/** The write that saves a stored entry after this change. */
function saved(
  row: CollectionRow,
  change: Partial<CollectionEntryForm> = {},
  known: CatalogItem | null = item,
) {
  // The seeds are the values the row had when the form opened. A null for known stands for a card
  // that is no longer in the catalogue, and then isCard is false as well.
  return buildRowWrite(
    { ...initialFormState(row, defaults), ...change },
    {
      ...{ clientId: row.clientId, itemId: row.itemId, isCard: known !== null, item: known },
      ...{ categoryLanguages: LANGUAGES, seededLanguage: row.language, seededGrade: row.grade },
      purchase: { seeded: rowPurchaseOf(row) },
    },
  );
}

/**
 * The leading zeros matter: a certificate treated as a number would come back as 12.
 */
const graded = { company: 'psa', name: 'MINT', number: 9, cert: '0012' };

// Each row has values that are easily damaged on the way through text fields, such as a price with
// three decimals, a leap day, or an amount in a currency other than the displayed one.
test.each<[string, Partial<CollectionRow>]>([
  ['played', { condition: 'LP', language: 'de' }],
  ['graded', { condition: null, grade: graded, quantity: 1 }],
  ['worth a percentage more', { modifierPercent: 12.5 }],
  ['valued in euros', { customValue: 1234.5, customValueCurrency: 'EUR' }],
  [
    'bought',
    { purchasePrice: 1.235, purchasePriceCurrency: 'USD', purchaseDate: '2024-02-29', notes: 'a gift' },
  ],
])('an entry that is %s stays as it is when it is saved untouched', (_, fields) => {
  const row = stored(fields);
  const write = saved(row);
  expect(sameRow(row, applyRowWrite(row, '1', write))).toBe(true);
  // Untouched fields aren't sent, since another device may have changed them meanwhile.
  expect(Object.keys(write)).not.toEqual(expect.arrayContaining(['language']));
  // Looks for the keys and not for their values, because a key with null is a real change that
  // clears the field.
  expect('grade' in write || 'notes' in write || 'purchasePrice' in write).toBe(false);
});

test('a value without a currency keeps its worth, also beside a percentage', () => {
  const row = stored({ customValue: 10, modifierPercent: 50 });
  // The quantity is changed so that there is something to save besides the value.
  const after = applyRowWrite(row, '1', saved(row, { quantity: 4 }))!;
  // An amount without a currency counts as dollars. If saving labelled the 10 as yen without
  // converting it, it would be worth about 0.07 here.
  const toUsd = (amount: number, code: string | null) =>
    code === null || code === 'USD' ? amount : amount / 150;
  const prices = { headline: 1 } as Parameters<typeof rowUnitValueUsd>[1];
  // Both come to 10, so the fixed value wins over the percentage: 50 percent on a market price of
  // 1 would give 1.5.
  expect([after, row].map((copy) => rowUnitValueUsd(copy, prices, toUsd))).toEqual([10, 10]);
});

// The certificate has a leading space and 40 emoji, of which 32 remain: the space is trimmed, and
// whole characters are counted, not the two UTF-16 units that each one takes. The same text 1,234
// means 1234 as an amount in yen but 1.234 as a percentage. A percentage of 0 is stored as null.
test.each<[string, Partial<CollectionRow>, Partial<CollectionEntryForm>, object]>([
  [
    'ungraded',
    { grade: graded, condition: null },
    { graded: false, condition: 'MP' },
    { grade: null, condition: 'MP' },
  ],
  [
    'graded with a certificate',
    {},
    { graded: true, ...pickCompany('bgs'), certText: ` ${'😀'.repeat(40)}` },
    {
      ...{ condition: null, quantity: 1 },
      grade: { company: 'bgs', name: 'Mint', number: 9, cert: '😀'.repeat(32) },
    },
  ],
  ['in the usual language', { language: 'de' }, { language: null }, { language: null }],
  ['valued', {}, { overrideOn: true, fixedText: '1,234' }, { customValue: 1234, customValueCurrency: 'JPY' }],
  [
    'worth more',
    { customValue: 5, customValueCurrency: 'EUR' },
    { kind: 'modifier', modifierText: '1,234' },
    { customValue: null, customValueCurrency: null, modifierPercent: 1.234 },
  ],
  ['worth the market price', { modifierPercent: 5 }, { modifierText: '0' }, { modifierPercent: null }],
  [
    'a gift',
    { purchasePrice: 5, purchasePriceCurrency: 'EUR' },
    { purchaseText: ' ' },
    { purchasePrice: null, purchasePriceCurrency: null },
  ],
])('a changed entry is written as %s', (_, fields, change, expected) => {
  // Only the fields named in a case are compared; a write may hold others.
  expect(saved(stored(fields), change)).toMatchObject(expected);
});

test('an entry whose card the catalogue has lost keeps its grade and language', () => {
  // Without the card there are no variants or languages to check against, and the stored grade and
  // language must not be dropped for that.
  const row = stored({ grade: graded, language: 'de', quantity: 1, condition: null });
  expect(sameRow(row, applyRowWrite(row, '1', saved(row, {}, null)))).toBe(true);
});

test('what is typed is told from what counts', () => {
  // Null means no error, so an empty field is accepted, and so is a decimal comma after a space.
  expect(['', ' 12,5', 'abc', '-1', '1000000000001'].map(validateFixed)).toEqual([
    null,
    null,
    'mustBeNumber',
    'cantBeNegative',
    'tooLarge',
  ]);
  // The lower limit is exclusive: -99.5 passes and -100 doesn't, as it would leave a value of
  // nothing.
  expect(['', '0', '-99.5', '250', '-100', '1 %', '1000001'].map(validateModifier)).toEqual([
    ...[null, null, null, null, 'mustBeAboveMinus100', 'mustBeNumber', 'tooLarge'],
  ]);
  const form = { ...initialFormState(null, defaults), graded: true };
  expect(validateGrade(form)).toBe('chooseGrader');
  // Choosing a company is enough to pass, because pickCompany fills in a grade as well.
  expect(validateGrade({ ...form, ...pickCompany('psa') })).toBeNull();
});

const WINDOW = { width: 400, height: 800 };
const ANCHOR = { x: 200, y: 300, w: 120, h: 32 };
// In the first case the button ends at 300 + 32 = 332, where the menu starts, and its right edge
// at 320 less the width of 280 gives x 40. With the button at 700 the menu goes above: 380 + 312
// leaves 8 before the button. Mirrored, it would start at 200 and run past the window, so it is
// moved back to 111, which leaves 9 at the right.
test.each([
  ['below its button', {}, { point: { x: 40, y: 332 }, origin: { x: 1, y: 0 }, width: 280, listHeight: 312 }],
  ['above, near the end', { anchor: { ...ANCHOR, y: 700 } }, { point: { x: 40, y: 380 }, listHeight: 312 }],
  ['above a keyboard', { keyboard: 300 }, { point: { x: 40, y: 32 }, listHeight: 260 }],
  ['as high as its rows', { options: 4 }, { listHeight: 192 }],
  ['inside the window when mirrored', { mirrored: true }, { point: { x: 111, y: 332 } }],
  [
    'where there is more room',
    { window: { width: 400, height: 500 }, top: 0, anchor: { ...ANCHOR, y: 200 } },
    { point: { x: 40, y: 232 }, listHeight: 251 },
  ],
])('the menu of grades opens %s', (_, changed, expected) => {
  // The changed fields are spread last, so each case overrides only what it names and keeps the
  // other defaults.
  const at = {
    anchor: ANCHOR,
    options: 20,
    window: WINDOW,
    top: 24,
    keyboard: 0,
    mirrored: false,
    ...changed,
  };
  const insets = { top: at.top, bottom: 0 };
  expect(placeGradeMenu(at.anchor, at.options, at.window, insets, at.keyboard, at.mirrored)).toMatchObject(
    expected,
  );
});
