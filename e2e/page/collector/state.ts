// The user's data as plain columns, here and on the backend, so that the two can be compared to the letter.
import { writerDb } from '@app/lib/userData/db';
import { COPY, SALE_TERMS, WATCHED_VERSION } from '@app/lib/userData/details';
import { fetchContainers, fetchItemPage, type ItemTable } from '@app/services/userData';
import { lastPosition, parseServerTs, type KeysetPosition } from '@app/store/sync/cursor';

type Columns = Record<string, unknown>;

/** The columns of each unit (a list, a watchlist, a row, an entry or a sale), by its kind and id, such as "list 5". */
export type State = Record<string, Columns>;

/**
 * Shared by rows and sales: a sale has the same columns as a copy, and its terms besides.
 */
const COPIES = ['client_id', 'collection_id', 'item_id', ...COPY.columns, 'created_at'];

/**
 * `table` names the table on the device; the backend's are named in `backendState`. A column that
 * isn't listed here is left out of every comparison.
 */
const KINDS = {
  list: { table: 'collections', columns: ['id', 'name', 'description', 'image', 'is_public', 'created_at'] },
  watchlist: {
    table: 'watchlists',
    columns: ['id', 'name', 'is_default', 'is_public', 'link_key', 'created_at'],
  },
  row: { table: 'collection_items', columns: COPIES },
  entry: {
    table: 'watchlist_items',
    columns: ['client_id', 'watchlist_id', 'item_id', ...WATCHED_VERSION.columns, 'created_at'],
  },
  sale: { table: 'sales', columns: [...COPIES, ...SALE_TERMS.columns] },
};
type Kind = keyof typeof KINDS;
const ALL_KINDS = Object.keys(KINDS) as Kind[];

/** Dates that the device stores in milliseconds only. */
const DATES: Partial<Record<Kind, string>> = {
  list: 'created_at_ms',
  watchlist: 'created_at_ms',
  entry: 'added_at',
};

/**
 * Synchronous, so a command's effect can be caught by calling it right before and right after the
 * dispatch.
 */
export const localState = (): State =>
  stateOf((kind) => writerDb().all<Columns>(`SELECT * FROM ${KINDS[kind].table}`));

/**
 * The requests run one after another, so this is no snapshot of a single moment: a write in
 * between may show in one kind and not in another.
 */
export async function backendState(userId: string): Promise<State> {
  const { collections, watchlists } = await fetchContainers(userId);
  const rows = {
    list: collections,
    watchlist: watchlists,
    row: await livingRows('collection_items', userId),
    entry: await livingRows('watchlist', userId),
    sale: await livingRows('collection_sales', userId),
  };
  return stateOf((kind) => rows[kind] as object[] as Columns[]);
}

/**
 * Columns come out in the order of `KINDS` on both sides, so that equal units also give equal
 * JSON.
 */
const stateOf = (rowsOf: (kind: Kind) => Columns[]): State =>
  Object.fromEntries(
    ALL_KINDS.flatMap((kind) =>
      rowsOf(kind).map((row) => [
        `${kind} ${row.client_id ?? row.id}`,
        Object.fromEntries(KINDS[kind].columns.map((column) => [column, comparable(kind, column, row)])),
      ]),
    ),
  );

function comparable(kind: Kind, column: string, row: Columns): unknown {
  // The final null turns a missing column into an explicit one, as JSON would drop undefined.
  const value = row[column] ?? (column === 'created_at' ? row[DATES[kind] ?? ''] : null) ?? null;
  // Makes 0 and 1 equal to false and true; null counts as false.
  if (column.startsWith('is_')) return Boolean(value);
  if (!column.endsWith('_at') || typeof value !== 'string') return value === '' ? null : value;
  // Kinds in `DATES` become a number of milliseconds: "1970-01-01T00:00:01.5Z" gives 1500.
  return DATES[kind] ? Date.parse(value) : parseServerTs(value).join(' ');
}

async function livingRows(table: ItemTable, userId: string): Promise<object[]> {
  const living: object[] = [];
  for (let position: KeysetPosition | null = null; ;) {
    const page = await fetchItemPage(table, userId, null, position);
    // Tested before the deleted rows are filtered out, so a page of nothing but deleted rows
    // doesn't end the loop.
    if (page.length === 0) return living;
    living.push(...page.filter(({ deleted_at }) => deleted_at === null));
    // Taken from the whole page, so that deleted rows at its end aren't fetched again.
    position = lastPosition(page);
  }
}
