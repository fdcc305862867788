/** Checks the answers of the service: one that isn't a whole page of this category is refused. */
import type {
  CatalogDeltaPage,
  CategoryId,
  PrintingRow,
  SummaryRow,
  ValuesDeltaPage,
} from '@formats/cardData';
import { toItemId } from '../../regions';

type Members = Record<string, unknown>;

const list = (value: unknown, isRow: (row: Members) => boolean): boolean =>
  Array.isArray(value) && value.every((row) => typeof row === 'object' && row !== null && isRow(row));
const isId = (value: unknown) => typeof value === 'number' && toItemId(value) !== null;
const isText = (value: unknown) => typeof value === 'string' && value !== '';

function demand(valid: boolean, what: string): void {
  if (!valid) throw new Error(`[sync] the answer is no page of ${what}`);
}

export function readCatalogPage(answer: unknown, category: CategoryId): CatalogDeltaPage {
  const page = (answer ?? {}) as Members;
  const isOurs = (row: Members) => isId(row.id) && row.category_id === category;
  const deletedItems = page.deletedItems ?? [];
  demand(
    list(page.sets, isOurs) &&
      list(page.items, isOurs) &&
      list(page.variantTypes, ({ code }) => isText(code)) &&
      Array.isArray(deletedItems) &&
      deletedItems.every(isId),
    `catalogue changes of ${category}`,
  );
  return { ...(page as unknown as CatalogDeltaPage), deletedItems: deletedItems as number[] };
}

export function readValuesPage(answer: unknown): ValuesDeltaPage {
  const page = (answer ?? {}) as Members;
  demand(areSummaries(page.valuesSummary) && arePrintings(page.valuesVariants), 'price changes');
  return page as unknown as ValuesDeltaPage;
}

export const areSummaries = (value: unknown): value is SummaryRow[] =>
  list(value, ({ item_id }) => isId(item_id));

export const arePrintings = (value: unknown): value is PrintingRow[] =>
  list(value, ({ item_id, variant_code }) => isId(item_id) && isText(variant_code));
