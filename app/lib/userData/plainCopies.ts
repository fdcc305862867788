/**
 * Plain copies, without a price, a note or another detail of their own, are counted and changed by a tap. This tells
 * them from the others.
 */
import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { initialLanguage, storedLanguage, type CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { groupBy } from '@app/utils/groupBy';
import type { Condition } from './fields';
import { plainRowsOf } from './plainRows';
import type { CollectionRow } from './records';

export interface PlainVersion {
  condition: Condition | null;
  language: CardLanguage | null;
}

/** The condition and language that a new copy of the item gets. */
export function plainVersionOf(item: CatalogItem): PlainVersion {
  const languages = categoryLanguages(item.categoryId);
  return {
    condition: conditionApplies(item) ? 'NM' : null,
    language: storedLanguage(languages, initialLanguage(item, languages)),
  };
}

/** Numbers of copies by printing. */
interface StepperCounts {
  plain: ReadonlyMap<VariantCode, number>;
  /** Copies that aren't plain, which a stepper leaves alone. */
  other: ReadonlyMap<VariantCode, number>;
}

export function stepperCounts(
  rows: readonly CollectionRow[],
  listId: string | undefined,
  { condition, language }: PlainVersion,
): StepperCounts {
  const inList = rows.filter((row) => row.listId === listId);
  const steppers = plainRowsOf(inList, condition, language);
  const other = new Map<VariantCode, number>();
  for (const row of inList)
    if (steppers.get(row.variant) !== row)
      other.set(row.variant, (other.get(row.variant) ?? 0) + row.quantity);
  return { plain: new Map([...steppers].map(([variant, { quantity }]) => [variant, quantity])), other };
}

/** In the order in which the lists first occur. */
export function groupRowsByList(
  rows: readonly CollectionRow[],
): { listId: string; rows: readonly CollectionRow[] }[] {
  return [...groupBy(rows, ({ listId }) => listId)].map(([listId, rows]) => ({ listId, rows }));
}
