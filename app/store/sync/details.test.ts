// Whatever a user enters goes over the real backend to another device, and not one detail is lost on the way.
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestBackend, type TestBackend } from '../../../server/backend/testing';
import type { SellData } from '@app/actions/collectionActions';
import { typed, type Client } from '@app/lib/supabase/queries';
import { COPY, SALE_TERMS, type Copies } from '@app/lib/userData/details';
import type { WatchVersion } from '@app/lib/userData/fields';
import { getEntry, getRow, getSale } from '@app/lib/userData/reads';
import { aList, anEntry, aWatchlist } from '@app/lib/userData/testing/collection';
import {
  applyRestoreBatch,
  clearList,
  createList,
  createWatchlist,
  recordCollectionRows,
  setEntries,
  setSyncUser,
  wipe,
  writeRows,
} from '@app/lib/userData/writes';
import type { ItemTable } from '@app/services/userData';
import { insertCollection, upsertCollectionItems } from '@app/services/userData/lists';
import { fetchItemPage } from '@app/services/userData/reads';
import { returnCollectionSale, sellCollectionItem, updateCollectionSale } from '@app/services/userData/sales';
import { createWatchlistRpc, insertWatchlistItems } from '@app/services/userData/watchlists';
import { applySaleChanges, saleFromRow, saleInputOf, salePatchOf } from '../workers/saleRecords';
import { rowChange, rowInputs } from './collectionRows';
import { mergeItemPage } from './merge';

// Vitest hoists these calls above the imports, so the modules imported at the top already load
// with the replaced platform parts.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@platform/reports', () => import('@app/lib/userData/testing/reports'));

let backend: TestBackend;
let client: Client;
let userId: string;
let listId: string;
let watchlistId: string;

// One backend, user, list and watchlist serve the whole file, and rows of earlier tests stay on
// the backend. Tests therefore make fresh client ids and look up their own row by them. The
// backend's ids are numbers and the device's are strings, hence the conversion.
beforeAll(async () => {
  backend = await openTestBackend();
  const ann = await backend.signedIn('ann');
  client = typed(ann.client);
  userId = ann.id;
  const fields = { name: 'Binder', description: null, image: null, is_public: false };
  listId = String((await insertCollection(client, userId, fields)).id);
  watchlistId = String((await createWatchlistRpc(client, 'Wanted', false)).id);
});
afterAll(() => backend.close());
beforeEach(newDevice);

/**
 * Runs before each test and again in the middle of one, where it plays the second device: after
 * the wipe, details can come back only from the backend. The list and the watchlist are put in by
 * hand because the sync below reads item tables alone.
 */
function newDevice(): void {
  wipe();
  setSyncUser(userId, null);
  createList(aList(listId));
  createWatchlist(aWatchlist(watchlistId), false);
}

/**
 * Fetches and merges a single page without asking for a next one, so the rows of a test have to
 * fit into it.
 */
async function sync(table: ItemTable): Promise<void> {
  mergeItemPage(userId, table, await fetchItemPage(client, table, userId, null, null));
}

/**
 * The values are picked to expose losses: two different currencies would show swapped columns, and
 * fractions, a negative percentage, a leap day and quotes with a comma would show careless
 * conversion.
 */
const RAW: Copies = {
  variant: 'h',
  condition: 'LP',
  language: 'de',
  grade: null,
  quantity: 3,
  customValue: 12.5,
  customValueCurrency: 'EUR',
  modifierPercent: -15,
  purchasePrice: 4.25,
  purchasePriceCurrency: 'GBP',
  purchaseDate: '2024-02-29',
  notes: 'from Ann, "mint"',
};
/**
 * The counterpart of the raw copy: condition is empty and the grade is filled, so that together
 * they cover both forms.
 */
const SLAB: Copies = {
  ...RAW,
  condition: null,
  grade: { company: 'psa', name: 'GEM-MT', number: 10, cert: '42' },
};

/**
 * Takes a new copy the whole way: the change is worked out, written on the device, sent, and the
 * backend's answer recorded. The change has to be worked out before the write, since it reads the
 * device's present row through getRow.
 */
async function entered(copies: Copies) {
  const clientId = crypto.randomUUID();
  const { writes, before } = rowChange(listId, [{ ...copies, clientId, itemId: '100' }], getRow);
  writeRows(listId, writes);
  // Without recording the answer, the device would go on treating the row as one that the backend
  // may lack, and would send it whole the next time.
  recordCollectionRows(await upsertCollectionItems(client, listId, rowInputs(writes, before)));
  return getRow(clientId)!;
}

test('every column of a copy is filled by one of the two', () => {
  const [raw, slab] = [COPY.values(RAW), COPY.values(SLAB)];
  // Lists the columns that are null in both copies. A new column without a value in either fails
  // here; otherwise the round trips below would merely compare null with null.
  expect(COPY.columns.filter((_, place) => (raw[place] ?? slab[place]) === null)).toEqual([]);
});

test.each([
  { kind: 'raw', copies: RAW },
  { kind: 'graded', copies: SLAB },
])('a $kind copy is on the next device as it was entered, and after an undo too', async ({ copies }) => {
  const row = await entered(copies);
  expect(row).toMatchObject(copies);

  // The undo is played by emptying the list and restoring the saved row. The comparison is exact,
  // so times and ids have to survive as well as the entered details.
  clearList(listId, 1);
  applyRestoreBatch([{ kind: 'restoreRows', deletes: [], upserts: [row] }]);
  expect(getRow(row.clientId)).toEqual(row);

  newDevice();
  await sync('collection_items');
  expect(getRow(row.clientId)).toEqual(row);
});

test('a row that the backend may not have yet is sent whole with its next change', async () => {
  const clientId = crypto.randomUUID();
  // Written on the device only: nothing is sent or recorded, so the backend's first news of this
  // row is the change below.
  writeRows(listId, [{ ...RAW, clientId, itemId: '100' }]);
  // Names just three details, of which only the quantity differs, 4 instead of 3. Prices,
  // language, date and notes have to be filled in from the device's row.
  const more = { clientId, itemId: '100', variant: 'h', condition: 'LP' as const, quantity: 4 };
  const { writes, before } = rowChange(listId, [more], getRow);
  await upsertCollectionItems(client, listId, rowInputs(writes, before));
  newDevice();
  await sync('collection_items');
  expect(getRow(clientId)).toMatchObject({ ...RAW, quantity: 4 });
});

test('what another device has changed in the same row stays when this one changes something else', async () => {
  const { clientId } = await entered(RAW);
  // Sent straight to the backend, so this device still holds LP, 3 and 12.5.
  const theirs = { condition: 'MP', quantity: 9, custom_value: 7 };
  await upsertCollectionItems(client, listId, [{ client_id: clientId, item_id: 100, ...theirs }]);
  // Passes all details again, though only the variant differs from the device's row. If the
  // unchanged ones were sent too, the old LP, 3 and 12.5 would overwrite the other device's MP, 9
  // and 7.
  const { writes, before } = rowChange(listId, [{ ...RAW, clientId, itemId: '100', variant: 'n' }], getRow);
  await upsertCollectionItems(client, listId, rowInputs(writes, before));
  newDevice();
  await sync('collection_items');
  expect(getRow(clientId)).toMatchObject({
    ...{ ...RAW, variant: 'n' },
    ...{ condition: 'MP', quantity: 9, customValue: 7 },
  });
});

test('a sale keeps what was known of its copies, also when it is corrected or taken back', async () => {
  // Required makes the compiler ask for a value here as soon as SellData gains another optional
  // term.
  const terms: Required<Omit<SellData, 'rowClientId' | 'saleClientId' | 'quantity'>> = {
    soldPrice: 99.5,
    soldPriceCurrency: 'USD',
    soldDate: '2026-12-24',
    fees: 1.5,
    shipping: 2.5,
    venue: 'Fair',
    soldNote: 'to Ben',
  };
  const row = await entered(SLAB);
  const data = { ...terms, rowClientId: row.clientId, quantity: 3 };
  const sale = saleFromRow(row, row.createdAt, data, crypto.randomUUID(), 3);
  // A term that was null here could get lost later without any comparison noticing.
  expect(Object.values(SALE_TERMS.toColumns(sale))).not.toContain(null);
  await sellCollectionItem(client, row.clientId, saleInputOf(sale));
  // The sale was not written on the device, so what is read next has come from the backend.
  await sync('collection_sales');
  const sold = getSale(sale.clientId)!;
  expect(sold).toMatchObject({ ...SLAB, ...terms, acquiredAt: row.createdAt });

  // Fees go from 1.5 to null to show that a correction can also clear a value, not just replace
  // one.
  const changes = { ...terms, soldPrice: 80, fees: null, purchasePriceCurrency: 'USD', notes: 'from Cy' };
  const edited = applySaleChanges(sold, changes)!;
  await updateCollectionSale(client, sold.clientId, salePatchOf(sold, edited));
  newDevice();
  await sync('collection_sales');
  // The time of the change is the one field not compared by value; all others must equal what the
  // device worked out itself.
  expect(getSale(sold.clientId)).toEqual({ ...edited, updatedAt: expect.any(String) });

  const returned = crypto.randomUUID();
  await returnCollectionSale(client, sold.clientId, listId, returned);
  await sync('collection_items');
  // The returned copy carries the corrected currency and notes, so it is built from the sale as
  // edited and not from the row first sold.
  expect(getRow(returned)).toMatchObject({ ...SLAB, purchasePriceCurrency: 'USD', notes: 'from Cy' });
});

test('a watched version is the same on the next device', async () => {
  const version: WatchVersion = { variant: 'h', grade: { company: 'psa', name: 'GEM-MT', number: 10 } };
  const entry = anEntry(crypto.randomUUID(), version);
  setEntries(watchlistId, { [entry.clientId]: entry });
  expect(getEntry(entry.clientId)).toMatchObject(version);
  const { clientId } = entry;
  // The item id goes out as a number and has to come back as the text '100'.
  await insertWatchlistItems(client, userId, watchlistId, [{ ...version, clientId, itemId: 100 }]);
  newDevice();
  await sync('watchlist');
  expect(getEntry(clientId)).toMatchObject({ ...version, itemId: '100', watchlistId });
});
