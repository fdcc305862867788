/** For tests: what the user might have, with all that a test doesn't care for filled in. */
import type { ServerItemRow, ServerSaleRow, ServerWatchRow } from '@app/services/userData';
import { COPY } from '../details';
import type { ListRecord, RowWrite, WatchlistEntry, WatchlistRecord } from '../records';

export const aList = (id: string, name = `List ${id}`): ListRecord => ({
  id,
  name,
  description: '',
  image: '',
  isPrivate: true,
  createdAt: 1,
  updatedAt: 1,
});

/**
 * Fields left out here, such as the grade or the price, mean "keep what is stored" to a write, not
 * "clear it"; a test that wants them cleared has to pass null.
 */
export const aRow = (clientId: string, fields: Partial<RowWrite> = {}): RowWrite => ({
  clientId,
  itemId: '100',
  variant: 'n',
  condition: 'NM',
  quantity: 1,
  ...fields,
});

export const aWatchlist = (id: string, fields: Partial<WatchlistRecord> = {}): WatchlistRecord => ({
  id,
  name: `Watchlist ${id}`,
  isDefault: false,
  isPrivate: null,
  linkKey: null,
  createdAt: 1,
  updatedAt: 1,
  ...fields,
});

/**
 * With an empty `rowId` the entry counts as not yet confirmed, and `putEntryTx` stores null as its
 * id.
 */
export const anEntry = (clientId: string, fields: Partial<WatchlistEntry> = {}): WatchlistEntry => ({
  clientId,
  itemId: '100',
  rowId: '',
  addedAt: 1,
  variant: null,
  grade: null,
  ...fields,
});

/**
 * Reading an empty object and turning it back into columns yields the columns of a copy without
 * listing them here. The named fields have to come after that spread, or its blanks would replace
 * them.
 */
const COPIES = {
  ...COPY.toColumns(COPY.read({})),
  item_id: 100,
  variant: 'n',
  quantity: 1,
  created_at: '2026-01-01T00:00:00.000001Z',
  updated_at: '2026-01-02T00:00:00.000002Z',
  deleted_at: null,
};

export const aServerRow = (
  client_id: string,
  id: number,
  fields: Partial<ServerItemRow> = {},
): ServerItemRow => ({
  ...COPIES,
  client_id,
  id,
  collection_id: 1,
  ...fields,
});

/**
 * By default the sale belongs to no list. Its price of 10, its date and its quantity of 1 meet
 * what `saleOfServerRow` asks of them, so a test of a refused row need only spoil one field, for
 * example with a quantity of 0.
 */
export const aServerSale = (
  client_id: string,
  id: number,
  fields: Partial<ServerSaleRow> = {},
): ServerSaleRow => ({
  ...COPIES,
  client_id,
  id,
  collection_id: null,
  acquired_at: null,
  sold_price: 10,
  sold_price_currency: 'USD',
  fees: null,
  shipping: null,
  venue: null,
  sold_date: '2026-03-01',
  sold_note: null,
  ...fields,
});

/**
 * Doesn't build on `COPIES`, because a watched version has no quantity or purchase. With
 * `deleted_at` null, `recordWatchlistRowsTx` takes the row into account.
 */
export const aServerWatchRow = (
  client_id: string,
  id: number,
  fields: Partial<ServerWatchRow> = {},
): ServerWatchRow => ({
  client_id,
  id,
  watchlist_id: 1,
  item_id: 100,
  variant: null,
  grading_company: null,
  grade_name: null,
  grade_number: null,
  created_at: '2026-01-01T00:00:00.000001Z',
  updated_at: '2026-01-02T00:00:00.000002Z',
  deleted_at: null,
  ...fields,
});
