/** Checks the answers of the service: one that isn't a whole page of this category is refused. */
import type {
  CatalogDeltaPage,
  CategoryId,
  PrintingRow,
  SummaryRow,
  ValuesDeltaPage,
} from '@formats/cardData';
import { filledText, INVALID, listOf, numericId, object, where, type Schema } from '@app/utils/validation';

/** The schemas name what a row is known by. Its other columns are converted when they are stored. */
const summaries = listOf(object({ item_id: numericId }));
const printings = listOf(object({ item_id: numericId, variant_code: filledText }));
const valuesPage = object({ valuesSummary: summaries, valuesVariants: printings });

function catalogPage(category: CategoryId) {
  const ours = listOf(object({ id: numericId, category_id: where((value) => value === category) }));
  return object({
    sets: ours,
    items: ours,
    variantTypes: listOf(object({ code: filledText })),
    deletedItems: (value) => listOf(numericId)(value ?? []),
  });
}

function read<Page>(answer: unknown, schema: Schema<unknown>, what: string): Page {
  const page = schema(answer);
  if (page === INVALID) throw new Error(`[sync] the answer is no page of ${what}`);
  return page as Page;
}

export const readCatalogPage = (answer: unknown, category: CategoryId): CatalogDeltaPage =>
  read(answer, catalogPage(category), `catalogue changes of ${category}`);

export const readValuesPage = (answer: unknown): ValuesDeltaPage => read(answer, valuesPage, 'price changes');

export const areSummaries = (value: unknown): value is SummaryRow[] => summaries(value) !== INVALID;

export const arePrintings = (value: unknown): value is PrintingRow[] => printings(value) !== INVALID;
