/**
 * The columns that the app asks for, and the checks of the rows that come. A backend that is newer than the app may
 * send anything: a row without valid ids and times is not taken at all.
 */
import { COPY, SALE_TERMS, WATCHED_VERSION } from '@app/lib/userData/details';
import { parseServerTs } from '@app/store/sync/cursor';
import { recordErrorOnce } from '@app/utils/logs';
import { UserDataError } from './errors';
import type {
  ItemTable,
  ItemTableRows,
  ServerCollectionRow,
  ServerItemRow,
  ServerSaleRow,
  ServerWatchlistRow,
} from './types';

const asked = (...columns: (string | readonly string[])[]) =>
  ['id', 'client_id', 'item_id', ...columns, 'created_at', 'updated_at', 'deleted_at'].flat().join(', ');

export const COLLECTION_COLUMNS = 'id, name, description, image, is_public, created_at, updated_at';
export const WATCHLIST_COLUMNS = 'id, name, is_default, is_public, link_key, created_at, updated_at';
export const ITEM_TABLE_COLUMNS: Readonly<Record<ItemTable, string>> = {
  collection_items: asked('collection_id', COPY.columns),
  watchlist: asked('watchlist_id', WATCHED_VERSION.columns),
  collection_sales: asked('collection_id', COPY.columns, SALE_TERMS.columns),
};

type Check = (value: unknown) => boolean;
type Checks = Readonly<Record<string, Check>>;

const isId: Check = (value) => Number.isSafeInteger(value) && (value as number) > 0;
const isCount: Check = (value) => Number.isSafeInteger(value) && (value as number) >= 0;
const isText: Check = (value) => typeof value === 'string';
const isFlag: Check = (value) => typeof value === 'boolean';
const isAmount: Check = (value) => value !== null && value !== '' && Number.isFinite(Number(value));
const isClientId: Check = (value) =>
  isText(value) && /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/.test(value as string);
const isTime: Check = (value) => {
  try {
    return isText(value) && parseServerTs(value as string).length > 0;
  } catch {
    return false;
  }
};
const orNull =
  (check: Check): Check =>
  (value) =>
    value === null || check(value);

const TIMES = { created_at: isTime, updated_at: isTime };
const VERSION = { client_id: isClientId, item_id: isId, variant: orNull(isText), deleted_at: orNull(isTime) };

const COLLECTION: Checks = {
  ...TIMES,
  id: isId,
  name: isText,
  description: orNull(isText),
  image: orNull(isText),
  is_public: isFlag,
};
const WATCHLIST: Checks = {
  ...TIMES,
  id: isId,
  name: isText,
  is_default: isFlag,
  is_public: orNull(isFlag),
  link_key: orNull(isText),
};
const ITEM_TABLES: Readonly<Record<ItemTable, Checks>> = {
  collection_items: { ...TIMES, ...VERSION, id: isId, collection_id: isId, quantity: isCount },
  watchlist: { ...TIMES, ...VERSION, id: isId, watchlist_id: isId },
  collection_sales: {
    ...TIMES,
    ...VERSION,
    id: isId,
    collection_id: orNull(isId),
    quantity: isCount,
    sold_price: isAmount,
    sold_price_currency: isText,
    sold_date: isText,
  },
};

const fits = (row: unknown, checks: Checks): boolean =>
  row instanceof Object &&
  Object.entries(checks).every(([column, check]) => check((row as Record<string, unknown>)[column]));

/** The rows that can be used; the others are reported and left out. */
function usable<Row>(table: string, rows: readonly unknown[], checks: Checks): Row[] {
  const good = rows.filter((row) => fits(row, checks));
  const left = rows.length - good.length;
  if (left > 0) recordErrorOnce(new Error(`${left} of ${rows.length} rows of ${table} can't be read`));
  return good as Row[];
}

const malformed = (status: number) =>
  new UserDataError('the answer has an unknown form', 'server', '', status);

export function listOf(data: unknown, status: number): unknown[] {
  if (Array.isArray(data)) return data;
  throw malformed(status);
}

export const itemRows = <Table extends ItemTable>(table: Table, rows: readonly unknown[]) =>
  usable<ItemTableRows[Table]>(table, rows, ITEM_TABLES[table]).map(withoutEmptyRow);

/**
 * A row that can't be done without: the backend has just written it, or it is one of the containers, of which a missing
 * one counts as deleted.
 */
function theRow<Row>(data: unknown, status: number, checks: Checks): Row {
  if (fits(data, checks)) return data as Row;
  throw malformed(status);
}

export const theCollectionRow = (data: unknown, status: number) =>
  theRow<ServerCollectionRow>(data, status, COLLECTION);
export const theWatchlistRow = (data: unknown, status: number) =>
  theRow<ServerWatchlistRow>(data, status, WATCHLIST);

/** Procedures answer whole rows: only the columns that the app knows are kept, and an absent one is null. */
function pick<Table extends ItemTable>(table: Table, data: unknown, status: number): ItemTableRows[Table] {
  const given = (data instanceof Object ? data : {}) as Record<string, unknown>;
  const row = Object.fromEntries(
    ITEM_TABLE_COLUMNS[table].split(', ').map((column) => [column, given[column] ?? null]),
  );
  return withoutEmptyRow(theRow<ItemTableRows[Table]>(row, status, ITEM_TABLES[table]));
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
