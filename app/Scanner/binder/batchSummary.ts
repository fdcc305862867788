import { categoryLanguages } from '@app/lib/catalog/categoryLanguages';
import { shownLanguage, type CardLanguage } from '@app/lib/catalog/languages';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { conditionApplies } from '@app/lib/catalog/regions';
import { scanRowQuantity, type ScanRow } from '@app/lib/scanList/scanRow';
import { shownCondition, type Condition } from '@app/lib/userData/fields';

/** Whether several cards agree. */
export type SummaryValue<Value> = { kind: 'none' } | { kind: 'same'; value: Value } | { kind: 'mixed' };

export interface BatchSummary {
  /** Null when none of the cards has a price. */
  totalUsd: number | null;
  condition: SummaryValue<Condition>;
  language: SummaryValue<CardLanguage>;
  qty: SummaryValue<number>;
}

function summarize<Value>(values: readonly Value[]): SummaryValue<Value> {
  if (values.length === 0) return { kind: 'none' };
  return values.every((value) => value === values[0])
    ? { kind: 'same', value: values[0]! }
    : { kind: 'mixed' };
}

export function batchSummary(
  rows: readonly ScanRow[],
  itemOf: (cardId: string) => CatalogItem | undefined,
  valueOf: (row: ScanRow) => number | null,
): BatchSummary {
  const known = rows.flatMap((row) => {
    const item = itemOf(row.cardId);
    return item ? [{ row, item }] : [];
  });
  const worn = known.filter(({ item }) => conditionApplies(item)).map(({ row }) => row);
  const worth = rows.flatMap((row) => {
    const value = valueOf(row);
    return value === null ? [] : [value * scanRowQuantity(row)];
  });
  return {
    totalUsd: worth.length > 0 ? worth.reduce((sum, value) => sum + value) : null,
    // A graded copy has none, and so agrees with nobody.
    condition: worn.some(({ grade }) => grade)
      ? { kind: 'mixed' }
      : summarize(worn.map(({ condition }) => shownCondition(condition))),
    language: summarize(
      known.flatMap(({ row, item }) => shownLanguage(categoryLanguages(item.categoryId), row.language) ?? []),
    ),
    qty: summarize(rows.map(scanRowQuantity)),
  };
}
