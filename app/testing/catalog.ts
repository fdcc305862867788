/** Fills the catalogue's tables; columns that a test doesn't care for stay empty. */
import { isJsonColumn, type ContentRow, type ContentTable } from '@formats/catalogSchema';
import type { Queries, Value } from '@platform/sqlite';

export type Content = { [Table in ContentTable]?: readonly Partial<ContentRow<Table>>[] };

export async function fillCatalog(writer: Queries, content: Content): Promise<void> {
  for (const [table, rows] of Object.entries(content))
    for (const row of rows) {
      const columns = Object.keys(row);
      // Keys and entries come in the same order, so each placeholder meets its own value. A row
      // whose key is already there replaces the old one. Null in a JSON column stays an SQL null
      // instead of the text 'null'.
      await writer.run(
        `INSERT OR REPLACE INTO ${table} (${columns.join()}) VALUES (${columns.map(() => '?').join()})`,
        Object.entries(row).map(([column, value]) =>
          isJsonColumn(column) && value !== null ? JSON.stringify(value) : (value as Value),
        ),
      );
    }
}
