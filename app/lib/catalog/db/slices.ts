/**
 * Large changes go through the catalogue in slices: the database answers reads, and takes the user's own changes,
 * between two statements. Cutting by the number of rows costs next to nothing; gaps in the ids don't matter.
 */
import type { CategoryId } from '@formats/cardData';
import type { Queries } from '@platform/sqlite';

const SLICE_ROWS = 2000;

/** Row ids between which a slice lies, the first excluded. */
export type Slice = readonly [after: number, upTo: number];

export async function slicesOf(queries: Queries, table: string): Promise<Slice[]> {
  const nextEnd = (where: string) =>
    `(SELECT rowid FROM ${table} ${where} ORDER BY rowid LIMIT 1 OFFSET ${SLICE_ROWS - 1})`;
  const ends = await queries.all<{ id: number }>(
    `WITH RECURSIVE ends (id) AS (
       SELECT ${nextEnd('')} UNION ALL SELECT ${nextEnd('WHERE rowid > ends.id')} FROM ends WHERE id IS NOT NULL
     ) SELECT id FROM ends WHERE id IS NOT NULL`,
  );
  const borders = [Number.MIN_SAFE_INTEGER, ...ends.map(({ id }) => id), Number.MAX_SAFE_INTEGER];
  return borders.slice(1).map((upTo, at) => [borders[at]!, upTo]);
}

/** Deletes all prices of a category. */
export async function deleteValues(queries: Queries, category: CategoryId): Promise<void> {
  const ids = 'SELECT id FROM items WHERE id > ? AND id <= ? AND category_id = ?';
  for (const slice of await slicesOf(queries, 'items')) {
    await queries.run(`DELETE FROM values_variants WHERE item_id IN (${ids})`, [...slice, category]);
    await queries.run(`DELETE FROM values_summary WHERE item_id IN (${ids})`, [...slice, category]);
  }
}

/** Deletes all that a category has, apart from what the categories share. */
export async function deleteCategoryRows(queries: Queries, category: CategoryId): Promise<void> {
  await deleteValues(queries, category);
  for (const slice of await slicesOf(queries, 'items'))
    await queries.run('DELETE FROM items WHERE id > ? AND id <= ? AND category_id = ?', [...slice, category]);
  await queries.run('DELETE FROM sets WHERE category_id = ?', [category]);
}
