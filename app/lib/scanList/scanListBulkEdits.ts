/**
 * Bulk edits of scanned cards: the options that can be chosen, and the rows that a choice results in. Nothing is stored
 * here.
 */
import { categoryLanguages, languageOrder } from '@app/lib/catalog/categoryLanguages';
import { pickerLanguages, type CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { sortVariantCodes, type VariantCode } from '@app/lib/catalog/variantTypes';
import type { Condition } from '@app/lib/userData/fields';
import { withCondition, withLanguage, withQty } from './edits';
import { scanRowQuantity, type ScanRow, type ScanRows } from './scanRow';

/** Looks up a cached item. One that isn't cached has no options. */
type ItemLookup = (cardId: string) => CatalogItem | null | undefined;
/** One copy, in US dollars. */
type UnitValue = (row: ScanRow) => number | null;

export interface ScanListTotals {
  data: ScanRows;
  /** How many more copies the list holds. */
  countDelta: number;
  /** How much more they are worth, in US dollars. */
  valueDelta: number;
}

export interface ScanListBulkResult extends ScanListTotals {
  /** Rows that the change applied to, also where it made no difference. */
  changed: number;
  skipped: number;
}

type Keys = readonly (string | number)[];

const selectedRows = (rows: ScanRows, keys: Keys): [key: string, row: ScanRow][] =>
  keys.flatMap((key) => {
    const row = rows[key];
    return row ? [[String(key), row]] : [];
  });

/** Applies an edit to many rows. The edit returns null for a row that it can't change. */
function editRows(
  rows: ScanRows,
  keys: Keys,
  valueOf: UnitValue,
  edit: (row: ScanRow) => ScanRow | null,
): ScanListBulkResult {
  const result = { data: { ...rows }, countDelta: 0, valueDelta: 0, changed: 0, skipped: 0 };
  for (const [key, row] of selectedRows(rows, keys)) {
    const edited = edit(row);
    result[edited ? 'changed' : 'skipped']++;
    if (!edited || edited === row) continue;
    result.data[key] = edited;
    result.countDelta += scanRowQuantity(edited) - scanRowQuantity(row);
    result.valueDelta +=
      (valueOf(edited) ?? 0) * scanRowQuantity(edited) - (valueOf(row) ?? 0) * scanRowQuantity(row);
  }
  return result;
}

/** How many of the rows offer each choice. */
function countChoices<Choice>(rows: ScanRows, keys: Keys, choicesOf: (row: ScanRow) => readonly Choice[]) {
  const counts = new Map<Choice, number>();
  for (const [, row] of selectedRows(rows, keys))
    for (const choice of new Set(choicesOf(row))) counts.set(choice, (counts.get(choice) ?? 0) + 1);
  return counts;
}

export function getBulkVariantOptions(
  rows: ScanRows,
  keys: Keys,
  itemOf: ItemLookup,
): { id: VariantCode; count: number }[] {
  const counts = countChoices(rows, keys, ({ cardId }) => itemOf(cardId)?.variants ?? []);
  return sortVariantCodes([...counts.keys()]).map((id) => ({ id, count: counts.get(id)! }));
}

export const applyVariantMany = (
  rows: ScanRows,
  keys: Keys,
  variant: VariantCode,
  itemOf: ItemLookup,
  valueOf: UnitValue,
): ScanListBulkResult =>
  editRows(rows, keys, valueOf, (row) => {
    if (!itemOf(row.cardId)?.variants.includes(variant)) return null;
    if (row.variant === variant && row.v3Variant === undefined) return row;
    const { v3Variant: _, ...rest } = row;
    return { ...rest, variant };
  });

export function applyQtyMany(
  rows: ScanRows,
  keys: Keys,
  quantity: number,
  valueOf: UnitValue,
): ScanListTotals {
  const { data, countDelta, valueDelta } = editRows(rows, keys, valueOf, (row) => withQty(row, quantity));
  return { data, countDelta, valueDelta };
}

export const applyConditionMany = (
  rows: ScanRows,
  keys: Keys,
  condition: Condition,
  itemOf: ItemLookup,
  valueOf: UnitValue,
): ScanListBulkResult =>
  editRows(rows, keys, valueOf, (row) => {
    const item = itemOf(row.cardId);
    return item && conditionApplies(item) ? withCondition(row, item, condition) : null;
  });

const offeredLanguages = (item: CatalogItem, { language }: ScanRow): CardLanguage[] =>
  pickerLanguages(item, categoryLanguages(item.categoryId), language);

export function getBulkLanguageOptions(
  rows: ScanRows,
  keys: Keys,
  itemOf: ItemLookup,
): { code: CardLanguage; count: number }[] {
  const counts = countChoices(rows, keys, (row) => {
    const item = itemOf(row.cardId);
    return item ? offeredLanguages(item, row) : [];
  });
  return languageOrder([...counts.keys()]).map((code) => ({ code, count: counts.get(code)! }));
}

/** A card is worth the same in every language. */
export const applyLanguageMany = (
  rows: ScanRows,
  keys: Keys,
  code: CardLanguage,
  itemOf: ItemLookup,
): ScanListBulkResult =>
  editRows(
    rows,
    keys,
    () => null,
    (row) => {
      const item = itemOf(row.cardId);
      return item && offeredLanguages(item, row).includes(code) ? withLanguage(row, item, code) : null;
    },
  );

export const pickScanRows = (rows: ScanRows, keys: Keys): ScanRows =>
  Object.fromEntries(selectedRows(rows, keys));
