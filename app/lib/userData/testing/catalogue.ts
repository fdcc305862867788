/** For tests, in the place of `@app/lib/catalog/db`: a small catalogue, attached to the one database that tests have. */
import { createTable, type ContentRow, type ContentTable } from '@formats/catalogSchema';
import type { Value } from '@platform/sqlite';
import { writerDb } from '../db';

export const DB_NAME = 'catalog.db';

/**
 * Each change replaces the whole object, and the getters below read it only when called, so a new
 * value shows at once. It outlasts a single test: one that sets `resetting` has to set it back for
 * the next.
 */
let state = { generation: 0, resetting: false };

export const setCatalogState = (change: Partial<typeof state>): void =>
  void (state = { ...state, ...change });

export const getCatalogGeneration = () => state.generation;
export const isCatalogResetting = () => state.resetting;
export const getReaderDb = async () => {};
export const onBeforeCatalogClose = () => {};
export const recoverCorruptCatalog = async () => {};

/**
 * Works once per connection, since a second ATTACH under the name `cat` fails. Tables without
 * content are still created, so that joins find them.
 */
export function makeCatalogue(content: { [Table in ContentTable]?: Partial<ContentRow<Table>>[] }): void {
  const database = writerDb();
  database.run("ATTACH ':memory:' AS cat");
  for (const table of ['sets', 'items', 'values_summary', 'values_variants'] as const) {
    // A text pattern replaces only its first occurrence, which has to be the table's name in the
    // statement.
    database.script(createTable(table).replace(table, `cat.${table}`));
    for (const row of content[table] ?? []) {
      const columns = Object.keys(row);
      // `Object(value) === value` holds for objects and arrays alone, so these are stored as JSON
      // text, while null, numbers and strings are bound as they are.
      database.run(
        `INSERT INTO cat.${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
        Object.values(row).map((value) =>
          Object(value) === value ? JSON.stringify(value) : (value as Value),
        ),
      );
    }
  }
}
