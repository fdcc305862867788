/**
 * The fields of owned copies, sales and watched versions. Each is declared here once: the tables, types, queries, the
 * merge and the backend's requests all follow from it. A new one also needs a migration on the device and on the
 * backend: CONTRIBUTING.md has the steps.
 */
import { isLanguageCode } from '@app/lib/catalog/languages';
import { column, declareDetails, type Detail, type RecordOf } from './columns';
import {
  dayOf,
  gradeBinds,
  gradeOfColumns,
  gradeOfWatchColumns,
  isCondition,
  numberOf,
  paidOf,
  textOf,
  watchGradeBinds,
  type Condition,
  type Grade,
  type WatchGrade,
} from './fields';

const WATCH_GRADE_COLUMNS = { grading_company: 'TEXT', grade_name: 'TEXT', grade_number: 'REAL' };

const GRADE: Detail<Grade | null, keyof typeof WATCH_GRADE_COLUMNS | 'cert_number'> = {
  columns: { ...WATCH_GRADE_COLUMNS, cert_number: 'TEXT' },
  read: gradeOfColumns,
  values: gradeBinds,
};

const WATCH_GRADE: Detail<WatchGrade | null, keyof typeof WATCH_GRADE_COLUMNS> = {
  columns: WATCH_GRADE_COLUMNS,
  read: gradeOfWatchColumns,
  values: watchGradeBinds,
};

/** Copies of one version of a card, owned or sold. */
export const COPY = declareDetails({
  /** A printing's code; empty when none was given. */
  variant: column('variant', "TEXT NOT NULL DEFAULT ''", (value) => textOf(value) ?? ''),
  /** A graded copy has none. */
  condition: column('condition', 'TEXT', (value, row): Condition | null =>
    isCondition(value) && !gradeOfColumns(row) ? value : null,
  ),
  language: column('language', 'TEXT', (value) => (isLanguageCode(value) ? value : null)),
  grade: GRADE,
  quantity: column('quantity', 'INTEGER NOT NULL CHECK (quantity > 0)', (value) => numberOf(value) ?? 0),
  customValue: column('custom_value', 'REAL', numberOf),
  customValueCurrency: column('custom_value_currency', 'TEXT', textOf),
  modifierPercent: column('value_modifier_percent', 'REAL', numberOf),
  purchasePrice: column('purchase_price', 'REAL', (_, row) => paidOf(row).purchasePrice),
  /** Null exactly when there is no price. */
  purchasePriceCurrency: column(
    'purchase_price_currency',
    'TEXT',
    (_, row) => paidOf(row).purchasePriceCurrency,
  ),
  /** Such as "2024-02-29". */
  purchaseDate: column('purchase_date', 'TEXT', dayOf),
  notes: column('notes', 'TEXT', (value) => textOf(value) || null),
});

export type Copies = RecordOf<typeof COPY>;

/** The fields that a sale adds to its copies. */
export const SALE_TERMS = declareDetails({
  /** The backend's time of the row that the copies came from. */
  acquiredAt: column('acquired_at', 'TEXT', textOf),
  /** For the whole sale. */
  soldPrice: column('sold_price', 'REAL NOT NULL', (value) => numberOf(value) ?? NaN),
  /** The currency of the price, the fees and the shipping. */
  soldPriceCurrency: column('sold_price_currency', 'TEXT NOT NULL', (value) => textOf(value) ?? ''),
  fees: column('fees', 'REAL', numberOf),
  shipping: column('shipping', 'REAL', numberOf),
  venue: column('venue', 'TEXT', (value) => textOf(value) || null),
  /** The day, as in 2026-12-24. */
  soldDate: column('sold_date', 'TEXT NOT NULL', (value) => dayOf(value) ?? ''),
  soldNote: column('sold_note', 'TEXT', (value) => textOf(value) || null),
});

export type SaleTerms = RecordOf<typeof SALE_TERMS>;

export const WATCHED_VERSION = declareDetails({
  /** Null is any printing. */
  variant: column('variant', 'TEXT', textOf),
  grade: WATCH_GRADE,
});
