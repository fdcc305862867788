/** Writes the rows that the service sends into the catalogue's tables. */
import type { PrintingRow, SummaryRow } from '@formats/cardData';
import { columnsOf, isJsonColumn, type ContentRow, type ContentTable } from '@formats/catalogSchema';
import type { Queries, Value } from '@platform/sqlite';

/** Rows per database write. Reads and the user's own changes have their turn in between. */
const SLICE_ROWS = 500;

const FLAGS = ['has_sealed', 'active'];
const COUNTS = ['item_count_cards', 'item_count_sealed'];

function stored(column: string, value: unknown): Value {
  if (isJsonColumn(column)) return value ? JSON.stringify(value) : null;
  if (FLAGS.includes(column))
    return typeof value === 'boolean' || typeof value === 'number' ? Number(value) : null;
  if (COUNTS.includes(column)) return (value ?? 0) as Value;
  return (value ?? null) as Value;
}

export async function upsertRows<Table extends ContentTable>(
  queries: Queries,
  table: Table,
  rows: readonly Partial<ContentRow<Table>>[],
): Promise<void> {
  const columns = columnsOf(table);
  const values = columns.map((_, place) => `value ->> ${place}`).join(', ');
  // As one text, since values that are bound one by one take twice as long.
  const sql = `INSERT OR REPLACE INTO ${table} (${columns.join(', ')}) SELECT ${values} FROM json_each(?)`;
  for (let at = 0; at < rows.length; at += SLICE_ROWS) {
    const slice = rows.slice(at, at + SLICE_ROWS);
    await queries.run(sql, [
      JSON.stringify(slice.map((row) => columns.map((column) => stored(column, row[column])))),
    ]);
  }
}

export const upsertValuesSummary = (queries: Queries, rows: readonly SummaryRow[]): Promise<void> =>
  upsertRows(queries, 'values_summary', rows);

export const upsertValuesVariants = (queries: Queries, rows: readonly PrintingRow[]): Promise<void> =>
  upsertRows(queries, 'values_variants', rows);

type VariantTypeRow = Partial<ContentRow<'variant_types'>>;
/** The row as it is stored, with the list as a JSON text. */
export type StoredVariantType = Omit<ContentRow<'variant_types'>, 'category_ids'> & {
  category_ids: string | null;
};

const COMPARED = ['name', 'tcgp_key', 'cm_key', 'sort_order', 'category_ids'] as const;

/** Whether the service's printing types say anything that the table doesn't. */
export function variantTypesDiffer(
  known: readonly StoredVariantType[],
  sent: readonly VariantTypeRow[],
): boolean {
  const byCode = new Map(known.map((row) => [row.code, row]));
  return sent.some((row) => {
    const old = byCode.get(row.code!);
    return !old || COMPARED.some((column) => old[column] !== stored(column, row[column]));
  });
}
