/** Rows as SQLite gives them, and what owned copies and the copies of a sale have in common. */
import type { Value } from '@platform/sqlite';
import { isLanguageCode } from '@app/lib/catalog/languages';
import type { CopyColumns } from '@app/services/userData';
import {
  GRADE_COLS,
  gradeBinds,
  gradeOfColumns,
  isCondition,
  PURCHASE_COLS,
  purchaseBinds,
  purchaseOfColumns,
} from './fields';
import type { CollectionRow } from './records';

/** Owned copies, or the copies of a sale. */
interface StoredCopies {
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
  client_id: string;
  id: number | null;
  item_id: number;
  collection_id: number;
  created_at: string | null;
  updated_at: string | null;
}

/** A row of `sales`. */
export interface StoredSale extends StoredCopies {
  client_id: string;
  id: number | null;
  item_id: number;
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
  created_at: string | null;
  updated_at: string | null;
}

/** What a row says of its copies. */
export type Copies = Omit<CollectionRow, 'clientId' | 'listId' | 'itemId' | 'id' | 'createdAt' | 'updatedAt'>;

export const COPIES_COLS = `variant, condition, language, ${GRADE_COLS}, quantity, custom_value, custom_value_currency, value_modifier_percent, ${PURCHASE_COLS}`;

export const copiesOf = (row: StoredCopies): Copies => ({
  variant: row.variant,
  condition: isCondition(row.condition) ? row.condition : null,
  language: isLanguageCode(row.language) ? row.language : null,
  grade: gradeOfColumns(row),
  quantity: row.quantity,
  customValue: row.custom_value,
  customValueCurrency: row.custom_value_currency,
  modifierPercent: row.value_modifier_percent,
  ...purchaseOfColumns(row),
});

/** In the order of the columns. */
export const copiesBinds = (copies: Copies): Value[] => [
  copies.variant,
  copies.condition,
  copies.language,
  ...gradeBinds(copies.grade),
  copies.quantity,
  copies.customValue,
  copies.customValueCurrency,
  copies.modifierPercent,
  ...purchaseBinds(copies),
];

/** The backend's columns as they are stored here: it may send numbers as texts, and what the app can't use. */
export const storedCopies = (row: CopyColumns): StoredCopies => ({
  ...row,
  variant: row.variant ?? '',
  // These two are read together with what belongs to them.
  grade_number: row.grade_number as number | null,
  purchase_price: row.purchase_price as number | null,
  custom_value: numberOf(row.custom_value),
  custom_value_currency: textOf(row.custom_value_currency),
  value_modifier_percent: numberOf(row.value_modifier_percent),
});

export function numberOf(value: unknown): number | null {
  if (value === null || value === undefined || value === '') return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

export const textOf = (value: unknown): string | null => (typeof value === 'string' ? value : null);
