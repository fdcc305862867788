/*
 * Checks how loose row values turn into grades, purchases, dates and conditions, and how watched
 * versions turn into keys. The values are written out as a server or a database row might hold
 * them, so numbers also come as text. What can't be read is expected to become null or be filtered
 * out, not to throw.
 */
import { expect, test } from 'vitest';
import {
  applyPurchaseKeys,
  BARE_VERSION,
  gradeOfColumns,
  isCondition,
  isIsoCalendarDate,
  NO_PURCHASE,
  purchaseOfColumns,
  sameGrade,
  watchVersionKey,
} from './fields';

const columns = (
  grading_company: unknown,
  grade_name: unknown,
  grade_number: unknown,
  cert_number?: unknown,
) => ({
  grading_company,
  grade_name,
  grade_number,
  cert_number,
});

test('a grade is read as the backend and the database hold it', () => {
  const psa = { company: 'psa', name: 'MINT', number: 9.5, cert: '7' };
  expect(gradeOfColumns(columns('psa', 'MINT', '9.5', '7'))).toEqual(psa);
  expect(gradeOfColumns(columns('psa', 'Authentic', null, ''))).toEqual({
    company: 'psa',
    name: 'Authentic',
    number: null,
    cert: null,
  });
  // The first five rows each break one rule: company in upper case, company too short, empty name,
  // blank number, number that is no number. A null number is fine, as "Authentic" shows above, but
  // a blank one isn't. The last row is a raw copy.
  const wrong = [
    columns('PSA', 'MINT', 9),
    columns('p', 'MINT', 9),
    columns('psa', '', 9),
    columns('psa', 'MINT', ' '),
    columns('psa', 'MINT', 'x'),
    columns(null, null, null),
  ];
  expect(wrong.map(gradeOfColumns)).toEqual(wrong.map(() => null));
  expect([sameGrade(psa, { ...psa, cert: null }), sameGrade(null, null)]).toEqual([false, true]);
});

test('keys of watched versions stay as they are stored', () => {
  const mint = { company: 'psa', name: 'GEM-MT', number: 10 };
  const authentic = { company: 'psa', name: 'Authentic', number: null };
  // The bare version gives '' and not '|'. A grade without a number keeps its last colon.
  expect([
    watchVersionKey(BARE_VERSION),
    watchVersionKey({ variant: 'h', grade: null }),
    watchVersionKey({ variant: null, grade: mint }),
    watchVersionKey({ variant: 'rh', grade: authentic }),
  ]).toEqual(['', 'h|', '|psa:GEM-MT:10', 'rh|psa:Authentic:']);
});

// Each case names only what differs from NO_PURCHASE. A blank price must not read as 0, while '0'
// is a real price. Notes of one space stay, since only empty text becomes null.
test.each([
  [{ purchase_price: 12.5, purchase_price_currency: 'usd' }, {}],
  [{ purchase_price: -1, purchase_price_currency: 'USD' }, {}],
  [{ purchase_price: ' ', purchase_price_currency: 'USD' }, {}],
  [{ purchase_price_currency: 'USD' }, {}],
  [
    { purchase_price: '0', purchase_price_currency: 'EUR' },
    { purchasePrice: 0, purchasePriceCurrency: 'EUR' },
  ],
  [
    { purchase_date: '2024-02-29T10:00:00Z', notes: ' ' },
    { purchaseDate: '2024-02-29', notes: ' ' },
  ],
  [{ purchase_date: 'today', notes: '' }, {}],
])('the purchase %j', (row, fields) => expect(purchaseOfColumns(row)).toEqual({ ...NO_PURCHASE, ...fields }));

test('price and currency change together, everything else by itself', () => {
  const bought = { purchasePrice: 5, purchasePriceCurrency: 'USD', purchaseDate: '2024-01-01', notes: 'x' };
  expect(applyPurchaseKeys(bought, { notes: null })).toEqual({ ...bought, notes: null });
  // The patch brings a price without a currency, so both become null; 10 is not paired with the
  // old USD.
  expect(applyPurchaseKeys(bought, { purchasePrice: 10 })).toEqual({
    ...bought,
    purchasePrice: null,
    purchasePriceCurrency: null,
  });
});

test('dates and conditions are checked', () => {
  const days = ['2024-02-29', '2023-02-29', '2024-02-30', '2024-13-01', '2024-2-9', 20240229];
  expect(days.filter(isIsoCalendarDate)).toEqual(['2024-02-29']);
  expect(['NM', 'nm', '', null, 'EX'].filter(isCondition)).toEqual(['NM']);
});
