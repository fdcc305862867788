/** Rows as SQLite gives them. */

/** Owned copies, or the copies of a sale. */
export interface StoredCopies {
  client_id: string;
  id: number | null;
  item_id: number;
  variant: string;
  condition: string | null;
  language: string | null;
  grading_company: string | null;
  grade_name: string | null;
  grade_number: number | null;
  cert_number: string | null;
  quantity: number;
  custom_value: number | null;
  custom_value_currency: string | null;
  value_modifier_percent: number | null;
  purchase_price: number | null;
  purchase_price_currency: string | null;
  purchase_date: string | null;
  notes: string | null;
}

/** A row of `collection_items`. */
export interface StoredRow extends StoredCopies {
  collection_id: number;
  created_at: string | null;
  updated_at: string | null;
}

/** A row of `sales`. */
export interface StoredSale extends StoredCopies {
  local_id: number;
  collection_id: number | null;
  acquired_at: string | null;
  sold_price: number;
  sold_price_currency: string;
  fees: number | null;
  shipping: number | null;
  venue: string | null;
  sold_date: string;
  sold_note: string | null;
}
