// The plans of bulk commands and of edits of a sale, before anything is written.
import '@app/testing/browser';
import { expect, test, vi } from 'vitest';
import type { SaleChanges, ScannedCard } from '@app/actions/collectionActions';
import { saleOfServerRow } from '@app/lib/userData/salesTable';
import { aServerSale } from '@app/lib/userData/testing/collection';
import { buildBulkAddCards } from './bulkAddCards';
import { applySaleChanges, salePatchOf } from './saleRecords';
import { scanListAdds } from './scanListAdds';

// Replaces the platform's key-value storage, so that the imports below it can run in a test.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
// Knows two items only: a card with two printings, and a box that has none. Any other id gives
// undefined, like an item that has not been loaded.
vi.mock('@app/lib/catalog/itemCache', () => {
  const items: Record<string, object> = {
    card: { categoryId: 3, productType: 1, variants: ['h', 'rh'] },
    box: { categoryId: 3, productType: 2, variants: [] },
  };
  return { peekItem: (id: string) => items[id] };
});

// The first case shows that a quantity of 0 becomes 1, the second that 150 is cut to 99. An item
// without the chosen printings still gets copies under "n", and an item missing from the printings
// gets no entry at all.
test.each([
  { chosen: ['primary'], quantity: 0, plan: { card: { h: 1 }, plain: { n: 1 }, box: { n: 1 } } },
  { chosen: ['h', 'rh'], quantity: 150, plan: { card: { h: 99, rh: 99 }, box: { n: 99 } } },
])('$quantity copies of $chosen go to the cards that have them', ({ chosen, quantity, plan }) => {
  // "plain" is listed here but not in the mocked cache, and "unknown" is in neither.
  const printings = new Map(Object.entries({ card: ['h', 'rh'], plain: ['n'], box: [] }));
  const found = buildBulkAddCards(['card', 'plain', 'box', 'unknown'], chosen, printings, quantity);
  expect(Object.fromEntries(found)).toEqual(plan);
});

/**
 * Valid for a scan as it stands. A case below changes the number to 10.3 to get a grade that is
 * refused.
 */
const MINT = { company: 'psa', name: 'MINT', number: 9 };

// A case without add expects the scan to be left out. Both of those have a qty of 2, so that the
// count of 2 proves that copies are counted and not scans.
test.each<{ name: string; card: ScannedCard; add?: object }>([
  { name: 'that says nothing', card: { cardId: 'card' }, add: { variant: 'h', condition: 'NM', add: 1 } },
  {
    name: 'that says everything',
    card: { cardId: 'card', variant: 'rh', condition: 'LP', language: 'fr', qty: 120 },
    add: { variant: 'rh', condition: 'LP', language: 'fr', add: 99 },
  },
  { name: 'of a printing that isn’t made', card: { cardId: 'card', variant: 'n' }, add: { variant: 'h' } },
  {
    name: 'that the older app named the printing of',
    card: { cardId: 'card', v3Variant: 'rh' },
    add: { variant: 'rh' },
  },
  { name: 'of a graded card', card: { cardId: 'card', grade: MINT }, add: { grade: MINT, condition: null } },
  { name: 'of a graded box', card: { cardId: 'box', grade: MINT }, add: { grade: null, condition: null } },
  { name: 'of a grade that there isn’t', card: { cardId: 'card', qty: 2, grade: { ...MINT, number: 10.3 } } },
  { name: 'of an unknown card', card: { cardId: 'unknown', qty: 2 } },
])('a scan $name', ({ card, add }) => {
  // Compares only the fields that a case names, so each case can leave the rest of the copy open.
  expect(scanListAdds([card], 'primary')).toMatchObject(
    add ? { adds: [add], skipped: 0 } : { adds: [], added: 0, skipped: 2 },
  );
});

/**
 * Gives the sale a certificate number, which holds its quantity at 1 even when 4 is asked for.
 */
const CERTIFIED = { grading_company: 'psa', grade_name: 'MINT', cert_number: '1' };
/**
 * A stored price with its currency. Changing the currency alone must then send the price as well.
 */
const BOUGHT = { purchase_price: 4, purchase_price_currency: 'USD' };

// An empty patch means a valid edit that changes nothing, null one that is refused. A purchase
// price of 5 sends nothing here, because the stored sale has no currency to go with it.
test.each<{ changes: SaleChanges; stored?: object; patch: object | null }>([
  { changes: { quantity: 2.7, venue: ' Fair ', fees: -1 }, patch: { quantity: 2, venue: 'Fair' } },
  { changes: { quantity: 4, soldPrice: -1 }, stored: CERTIFIED, patch: {} },
  { changes: { purchasePrice: 5 }, patch: {} },
  {
    changes: { purchasePriceCurrency: 'EUR' },
    stored: BOUGHT,
    patch: { purchase_price: 4, purchase_price_currency: 'EUR' },
  },
  { changes: { soldPriceCurrency: 'usd' }, patch: null },
  { changes: { soldDate: '2026-02-30' }, patch: null },
])('a sale edited with $changes sends $patch', ({ changes, stored, patch }) => {
  const sale = saleOfServerRow(aServerSale('a', 1, stored))!;
  const edited = applySaleChanges(sale, changes);
  // A refused edit is null and passes through as null, without salePatchOf being called.
  expect(edited && salePatchOf(sale, edited)).toEqual(patch);
});
