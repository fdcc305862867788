/** The corrections of a single row. When an edit makes no difference or isn't possible, the same row is returned. */
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { gradeApplies, isScanGrade, sameGradeKey } from '@app/lib/catalog/grading';
import {
  availableLanguages,
  isLanguageCode,
  pickerLanguages,
  preferredLanguage,
  sameLanguage,
  shownLanguage,
  storedLanguage,
  type CardLanguage,
} from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { getNextVariant, resolveDefaultVariant } from '@app/lib/catalog/variantTypes';
import { shownCondition, type Condition, type WatchGrade } from '@app/lib/userData/fields';
import { stickyLanguageOf } from './defaults';
import { MAX_SCAN_QUANTITY, scanRowQuantity, type ScanRow } from './scanRow';

/** Tapping the quantity counts up to this many copies, and then starts at one again. */
export const MOST_BY_TAPS = 5;

/** Undefined fields are left out. */
function withFields(row: ScanRow, fields: Partial<ScanRow>): ScanRow {
  // The spread copies undefined values as keys of their own, so they are deleted afterwards: {
  // condition, grade: undefined } sets the condition and removes the grade. The result is always a
  // new object, so callers must first rule out edits that make no difference.
  const changed = { ...row, ...fields };
  for (const name of Object.keys(fields) as (keyof ScanRow)[])
    if (fields[name] === undefined) delete changed[name];
  return changed;
}

/**
 * Fractions are cut off and the result is kept between 1 and MAX_SCAN_QUANTITY, so 2.7 becomes 2
 * and 0 becomes 1. A row is never removed this way.
 */
export function withQty(row: ScanRow, quantity: number): ScanRow {
  const qty = Math.max(1, Math.min(MAX_SCAN_QUANTITY, Math.floor(quantity)));
  return qty === scanRowQuantity(row) ? row : { ...row, qty };
}

/**
 * From 4 it goes to 5, and from 5 to 1. A larger quantity that was set directly, such as 8, also
 * goes to 1.
 */
export function withNextQty(row: ScanRow): ScanRow {
  const qty = scanRowQuantity(row);
  return withQty(row, qty >= MOST_BY_TAPS ? 1 : qty + 1);
}

export function withNextVariant(row: ScanRow, item: CatalogItem): ScanRow {
  const variant = getNextVariant(item, row.variant ?? null);
  if (variant === null || variant === row.variant) return row;
  // Rows combine only if their v3Variant matches too, so one left over from the earlier variant
  // would keep this row apart from others of its new version.
  return withFields(row, { variant, v3Variant: undefined });
}

export function withCondition(row: ScanRow, item: CatalogItem, condition: Condition): ScanRow {
  // A graded row never counts as the same, even if its condition matches, because choosing a
  // condition also takes the grade away. withGrade does the reverse, so an edit leaves a row with
  // one or the other.
  const isSame = !row.grade && shownCondition(row.condition) === condition;
  return isSame || !conditionApplies(item) ? row : withFields(row, { condition, grade: undefined });
}

export function withGrade(row: ScanRow, item: CatalogItem, { company, name, number }: WatchGrade): ScanRow {
  // Only these three fields enter the row, whatever else the given object carries.
  const grade = { company, name, number };
  if (!gradeApplies(item) || !isScanGrade(grade) || sameGradeKey(row.grade, grade)) return row;
  return withFields(row, { grade, condition: undefined });
}

/** Null for the category's own language. */
export function withLanguage(row: ScanRow, item: CatalogItem, code: CardLanguage | null): ScanRow {
  if (code !== null && !isLanguageCode(code)) return row;
  const languages = categoryLanguages(item.categoryId);
  const shown = shownLanguage(languages, code);
  // The row's present language is passed along with the card, and a language that the picker
  // wouldn't list for them is refused.
  if (shown !== null && !pickerLanguages(item, languages, row.language).includes(shown)) return row;
  const stored = storedLanguage(languages, code);
  // Null is stored as a missing field, so going back to the category's own language removes the
  // field from the row.
  return sameLanguage(stored, row.language) ? row : withFields(row, { language: stored ?? undefined });
}

/** Another card in the same row. What was said of the old one stays as far as the new one can have it. */
export function withCard(
  row: ScanRow,
  item: CatalogItem,
  { old, defaultVariant }: { old: CatalogItem | undefined; defaultVariant: string },
): ScanRow {
  const languages = categoryLanguages(item.categoryId);
  // A stored language has its meaning within a category, as null stands for that category's own.
  // It is therefore first resolved with the old card's category, and only then compared with what
  // the new card offers and stored in the new category's terms.
  const shown = shownLanguage(old && categoryLanguages(old.categoryId), row.language);
  const isOffered = shown !== null && availableLanguages(item, languages).includes(shown);
  const language = isOffered
    ? storedLanguage(languages, shown)
    : preferredLanguage(item, languages, stickyLanguageOf(item.categoryId));
  // Id and quantity carry over through the copied row. The variant is chosen afresh for the new
  // card, while condition and grade stay only where they apply to it.
  return withFields(row, {
    cardId: String(item.id),
    variant: resolveDefaultVariant(item, defaultVariant) ?? undefined,
    condition: conditionApplies(item) ? row.condition : undefined,
    grade: gradeApplies(item) ? row.grade : undefined,
    language: language ?? undefined,
    v3Variant: undefined,
  });
}
