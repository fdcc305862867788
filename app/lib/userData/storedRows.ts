/** The rows of the tables as SQLite returns them. */
import type { ColumnsOf } from './columns';
import type { COPY, SALE_TERMS } from './details';

interface Identified {
  client_id: string;
  id: number | null;
  item_id: number;
  created_at: string | null;
  updated_at: string | null;
}

/** A row of `collection_items`. */
export interface StoredRow extends Identified, ColumnsOf<typeof COPY> {
  collection_id: number;
}

/** A row of `sales`. */
export interface StoredSale extends Identified, ColumnsOf<typeof COPY>, ColumnsOf<typeof SALE_TERMS> {
  local_id: number;
  collection_id: number | null;
}
