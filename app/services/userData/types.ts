/** The rows of the user's collection as the backend answers them, and what its procedures take. */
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

interface GradeColumns {
  grading_company: string | null;
  grade_name: string | null;
  grade_number: number | string | null;
}

interface RowTimes {
  created_at: string;
  updated_at: string;
  /** Null while the row lives. */
  deleted_at: string | null;
}

/** Copies of one version of a card, as lists and sales describe them. */
export interface CopyColumns extends GradeColumns {
  client_id: string;
  item_id: number;
  variant: string | null;
  quantity: number;
  condition: string | null;
  language: string | null;
  cert_number: string | null;
  custom_value: number | string | null;
  custom_value_currency: string | null;
  value_modifier_percent: number | string | null;
  purchase_price: number | string | null;
  purchase_price_currency: string | null;
  purchase_date: string | null;
  notes: string | null;
}

/** A row of `collection_items`: owned copies in a list. */
export interface ServerItemRow extends CopyColumns, RowTimes {
  id: number;
  collection_id: number;
}

/** A row of `watchlist`: one watched version of an item. */
export interface ServerWatchRow extends GradeColumns, RowTimes {
  id: number;
  client_id: string;
  watchlist_id: number;
  item_id: number;
  variant: string | null;
}

/** A row of `collection_sales`. */
export interface ServerSaleRow extends CopyColumns, RowTimes {
  id: number;
  /** The list that the copies were sold from. */
  collection_id: number | null;
  acquired_at: string | null;
  sold_price: number | string;
  sold_price_currency: string;
  fees: number | string | null;
  shipping: number | string | null;
  venue: string | null;
  sold_date: string;
  sold_note: string | null;
}

/** The tables that are read by the time of their changes. */
export interface ItemTableRows {
  collection_items: ServerItemRow;
  watchlist: ServerWatchRow;
  collection_sales: ServerSaleRow;
}
export type ItemTable = keyof ItemTableRows;

/** What a list is created with; an edit sends any of them. */
export interface CollectionFields {
  name: string;
  description: string | null;
  image: string | null;
  is_public: boolean;
}

/** One row for `upsert_collection_items`: what is left out keeps its value, what is null is cleared. */
export interface RowInput {
  client_id: string;
  item_id: number;
  variant: string | null;
  condition: string | null;
  /** 0 removes the row. */
  quantity: number;
  custom_value?: number | null;
  custom_value_currency?: string | null;
  value_modifier_percent?: number | null;
  language?: string | null;
  grade?: Grade | null;
  purchase_price?: number | null;
  purchase_price_currency?: string | null;
  purchase_date?: string | null;
  notes?: string | null;
}

export interface WatchEntryInput extends WatchVersion {
  clientId: string;
  itemId: number;
}

/** A sale for `sell_collection_item`. */
export interface SaleInput {
  client_id: string;
  quantity: number;
  sold_price: number;
  sold_price_currency: string;
  sold_date: string;
  fees: number | null;
  shipping: number | null;
  venue: string | null;
  sold_note: string | null;
}

/** The changed columns of a sale. */
export type SalePatch = Partial<
  Omit<SaleInput, 'client_id'> & {
    purchase_price: number | null;
    purchase_price_currency: string | null;
    purchase_date: string | null;
    notes: string | null;
  }
>;

/** A sale as it stands now, with the row that its copies were taken from or went back to. */
export interface SoldAnswer {
  sale: ServerSaleRow;
  row: ServerItemRow | null;
}
