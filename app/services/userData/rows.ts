/**
 * The columns that the app asks for, and the checks of the rows that come. A backend that is newer than the app may
 * send anything: a row without valid ids and times is not taken at all.
 */
import { columns, type Columns } from '@app/lib/supabase/queries';
import { COPY, SALE_TERMS, WATCHED_VERSION } from '@app/lib/userData/details';
import { parseServerTs } from '@app/store/sync/cursor';
import { recordErrorOnce } from '@app/utils/logs';
import {
  count,
  fieldsOf,
  flag,
  INVALID,
  isText,
  nullable,
  numericId,
  object,
  text,
  where,
  type Schema,
} from '@app/utils/validation';
import { UserDataError } from './errors';
import type {
  ItemTable,
  ItemTableRows,
  ServerCollectionRow,
  ServerItemRow,
  ServerSaleRow,
  ServerWatchlistRow,
} from './types';

export const COLLECTION_COLUMNS = columns<'collections'>(
  'id',
  'name',
  'description',
  'image',
  'is_public',
  'created_at',
  'updated_at',
);
export const WATCHLIST_COLUMNS = columns<'watchlists'>(
  'id',
  'name',
  'is_default',
  'is_public',
  'link_key',
  'created_at',
  'updated_at',
);
const ITEM_COLUMNS = ['id', 'client_id', 'item_id', 'created_at', 'updated_at', 'deleted_at'] as const;
export const ITEM_TABLE_COLUMNS: { readonly [Table in ItemTable]: Columns<Table> } = {
  collection_items: columns(...ITEM_COLUMNS, 'collection_id', ...COPY.columns),
  watchlist: columns(...ITEM_COLUMNS, 'watchlist_id', ...WATCHED_VERSION.columns),
  collection_sales: columns(...ITEM_COLUMNS, 'collection_id', ...COPY.columns, ...SALE_TERMS.columns),
};

/** The backend may send numbers as texts. */
const amount = where<string | number>(
  (value) => value !== null && value !== '' && Number.isFinite(Number(value)),
);
const clientId = where<string>(
  (value) => isText(value) && /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/.test(value),
);
const time = where<string>((value) => {
  try {
    return isText(value) && parseServerTs(value).length > 0;
  } catch {
    return false;
  }
});

const TIMES = { created_at: time, updated_at: time };
const VERSION = {
  client_id: clientId,
  item_id: numericId,
  variant: nullable(text),
  deleted_at: nullable(time),
};

const collection = object<ServerCollectionRow>({
  ...TIMES,
  id: numericId,
  name: text,
  description: nullable(text),
  image: nullable(text),
  is_public: flag,
});
const watchlist = object<ServerWatchlistRow>({
  ...TIMES,
  id: numericId,
  name: text,
  is_default: flag,
  is_public: nullable(flag),
  link_key: nullable(text),
});

/** The other columns are details, which are read as far as they can be used: see `lib/userData/details`. */
const ITEM_TABLES: Readonly<Record<ItemTable, Schema<unknown>>> = {
  collection_items: object({
    ...TIMES,
    ...VERSION,
    id: numericId,
    collection_id: numericId,
    quantity: count,
  }),
  watchlist: object({ ...TIMES, ...VERSION, id: numericId, watchlist_id: numericId }),
  collection_sales: object({
    ...TIMES,
    ...VERSION,
    id: numericId,
    collection_id: nullable(numericId),
    quantity: count,
    sold_price: amount,
    sold_price_currency: text,
    sold_date: text,
  }),
};

const malformed = (status: number) =>
  new UserDataError('the answer has an unknown form', 'server', '', status);

export function listOf(data: unknown, status: number): unknown[] {
  if (Array.isArray(data)) return data;
  throw malformed(status);
}

/** The rows that can be used; the others are reported and left out. */
export function itemRows<Table extends ItemTable>(
  table: Table,
  rows: readonly unknown[],
): ItemTableRows[Table][] {
  const good = rows.filter((row) => ITEM_TABLES[table](row) !== INVALID) as ItemTableRows[Table][];
  const left = rows.length - good.length;
  if (left > 0) recordErrorOnce(new Error(`${left} of ${rows.length} rows of ${table} can't be read`));
  return good.map(withoutEmptyRow);
}

/**
 * A row that can't be done without: the backend has just written it, or it is one of the containers, of which a missing
 * one counts as deleted.
 */
function theRow<Row>(data: unknown, status: number, schema: Schema<Row>): Row {
  const row = schema(data);
  if (row === INVALID) throw malformed(status);
  return row;
}

export const theCollectionRow = (data: unknown, status: number) => theRow(data, status, collection);
export const theWatchlistRow = (data: unknown, status: number) => theRow(data, status, watchlist);

/** Procedures answer whole rows: only the columns that the app knows are kept, and an absent one is null. */
function pick<Table extends ItemTable>(table: Table, data: unknown, status: number): ItemTableRows[Table] {
  const given = fieldsOf(data);
  const row = Object.fromEntries(
    ITEM_TABLE_COLUMNS[table].split(', ').map((column) => [column, given[column] ?? null]),
  );
  return withoutEmptyRow(theRow(row, status, ITEM_TABLES[table]) as ItemTableRows[Table]);
}

export const pickCollectionItemRow = (data: unknown, status = -1): ServerItemRow =>
  pick('collection_items', data, status);
export const pickCollectionSaleRow = (data: unknown, status = -1): ServerSaleRow =>
  pick('collection_sales', data, status);

/** Turns a row without copies into a removed one; the device's own database takes no other. */
function withoutEmptyRow<Row extends ItemTableRows[ItemTable]>(row: Row): Row {
  const isEmpty = 'quantity' in row && row.quantity === 0 && row.deleted_at === null;
  return isEmpty ? { ...row, deleted_at: row.updated_at } : row;
}
