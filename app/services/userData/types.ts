/** The rows of the user's collection as the backend answers them, and what its procedures take. */
import type { ColumnsOf } from '@app/lib/userData/columns';
import type { COPY, SALE_TERMS, WATCHED_VERSION } from '@app/lib/userData/details';
import type { Grade, WatchVersion } from '@app/lib/userData/fields';

/** A row of `collections`: one list. */
export interface ServerCollectionRow {
  id: number;
  name: string;
  description: string | null;
  image: string | null;
  is_public: boolean;
  created_at: string;
  updated_at: string;
}

/** A row of `watchlists`. */
export interface ServerWatchlistRow {
  id: number;
  name: string;
  is_default: boolean;
  /** Null from a backend that doesn't tell. */
  is_public: boolean | null;
  /** Opens a private watchlist to whoever has the link. */
  link_key: string | null;
  created_at: string;
  updated_at: string;
}

/** The columns that rows of copies, entries and sales share. */
interface ServerRow {
  id: number;
  client_id: string;
  item_id: number;
  created_at: string;
  updated_at: string;
  /** Null while the row lives. */
  deleted_at: string | null;
}

/** A row of `collection_items`: owned copies in a list. */
export interface ServerItemRow extends ServerRow, ColumnsOf<typeof COPY> {
  collection_id: number;
}

/** A row of `watchlist`: one watched version of an item. */
export interface ServerWatchRow extends ServerRow, ColumnsOf<typeof WATCHED_VERSION> {
  watchlist_id: number;
}

/** A row of `collection_sales`. */
export interface ServerSaleRow extends ServerRow, ColumnsOf<typeof COPY>, ColumnsOf<typeof SALE_TERMS> {
  /** The list that the copies were sold from. */
  collection_id: number | null;
}

/** The tables that are read by the time of their changes. */
export interface ItemTableRows {
  collection_items: ServerItemRow;
  watchlist: ServerWatchRow;
  collection_sales: ServerSaleRow;
}
export type ItemTable = keyof ItemTableRows;

/** The fields with which a list is created; an edit sends any of them. */
export interface CollectionFields {
  name: string;
  description: string | null;
  image: string | null;
  is_public: boolean;
}

/**
 * One row for `upsert_collection_items`: what is left out keeps its value, what is null is cleared, and a quantity of 0
 * removes the row.
 */
export interface RowInput extends Partial<ColumnsOf<typeof COPY>> {
  client_id: string;
  item_id: number;
  /** The count that the quantity was made from: a row with another one by now isn't written. */
  former_quantity?: number;
  /** The whole grade, sent instead of its single columns. */
  grade?: Grade | null;
}

export interface WatchEntryInput extends WatchVersion {
  clientId: string;
  itemId: number;
}

/** A sale for `sell_collection_item`. */
export interface SaleInput extends Omit<ColumnsOf<typeof SALE_TERMS>, 'acquired_at'> {
  client_id: string;
  quantity: number;
}

/** The changed columns of a sale. */
export type SalePatch = Partial<ColumnsOf<typeof COPY> & ColumnsOf<typeof SALE_TERMS>>;

/** A sale as it stands now, with the row that its copies were taken from or went back to. */
export interface SoldAnswer {
  sale: ServerSaleRow;
  row: ServerItemRow | null;
}
