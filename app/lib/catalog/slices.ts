/**
 * Large changes go through the catalogue in slices: the database answers reads, and takes the user's own changes,
 * between two statements. Cutting by the number of rows costs next to nothing; gaps in the ids don't matter.
 */
import type { CategoryId } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';

export const SLICE_ROWS = 1000;

/** Yields the rows of a table as ranges of their row ids, the first end excluded. */
export async function* slices(queries: Queries, table: string): AsyncGenerator<[number, number]> {
  let after = Number.MIN_SAFE_INTEGER;
  for (;;) {
    const slice = await queries.first<{ end: number | null }>(
      `SELECT max(id) AS "end" FROM
         (SELECT rowid AS id FROM ${table} WHERE rowid > ? ORDER BY rowid LIMIT ${SLICE_ROWS})`,
      [after],
    );
    if (slice?.end == null) return;
    yield [after, slice.end];
    after = slice.end;
  }
}

/** Deletes all prices of a category. */
export async function deleteValues(queries: Queries, category: CategoryId): Promise<void> {
  for await (const range of slices(queries, 'items')) {
    const ids = 'SELECT id FROM items WHERE id > ? AND id <= ? AND category_id = ?';
    await queries.run(`DELETE FROM values_variants WHERE item_id IN (${ids})`, [...range, category]);
    await queries.run(`DELETE FROM values_summary WHERE item_id IN (${ids})`, [...range, category]);
  }
}
