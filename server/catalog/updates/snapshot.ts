/** A category's whole catalogue with its prices as one SQLite file. */
import load, { type PreparedStatement } from '@sqlite.org/sqlite-wasm';
import {
  CATALOG_SCHEMA_VERSION,
  columnsOf,
  CONTENT_TABLES,
  createTable,
  isJsonColumn,
  type ContentRow,
  type ContentTable,
} from '@formats/catalogSchema';
import type { Pace } from '../pace.ts';

export type TableRow = { [Table in ContentTable]: [Table, Partial<ContentRow<Table>>] }[ContentTable];

/** Takes the rows one by one and in any order: all of them together would fill the memory. */
export async function makeSnapshot(rows: Iterable<TableRow>, pace: Pace): Promise<Uint8Array> {
  const sqlite = await load();
  const database = new sqlite.oo1.DB(':memory:');
  const inserts = new Map<ContentTable, { columns: string[]; statement: PreparedStatement }>();
  try {
    database.exec(`PRAGMA user_version = ${CATALOG_SCHEMA_VERSION}; BEGIN;`);
    for (const table of CONTENT_TABLES) {
      const columns: string[] = columnsOf(table);
      database.exec(createTable(table));
      const places = columns.map(() => '?').join(', ');
      inserts.set(table, { columns, statement: database.prepare(`INSERT INTO ${table} VALUES (${places})`) });
    }
    for (const [table, row] of rows as Iterable<[ContentTable, Record<string, unknown>]>) {
      const { columns, statement } = inserts.get(table)!;
      statement.bind(columns.map((column) => stored(column, row[column]))).stepReset();
      if (pace.due) await pace.rest();
    }
    database.exec('COMMIT');
    return sqlite.capi.sqlite3_js_db_export(database);
  } finally {
    for (const { statement } of inserts.values()) statement.finalize();
    database.close();
  }
}

const stored = (column: string, value: unknown): string | number | null =>
  value == null ? null : isJsonColumn(column) ? JSON.stringify(value) : (value as string | number);
