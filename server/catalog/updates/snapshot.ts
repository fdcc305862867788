/** A category's whole catalogue with its prices as one SQLite file. */
import load, { type Database, type PreparedStatement } from '@sqlite.org/sqlite-wasm';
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

/** How many rows are inserted at once, as one JSON text. Binding their values one by one takes twice as long. */
const BATCH = 500;

/** Takes the rows one by one and in any order: all of them together would fill the memory. */
export async function makeSnapshot(rows: Iterable<TableRow>, pace: Pace): Promise<Uint8Array> {
  const sqlite = await load();
  const database = new sqlite.oo1.DB(':memory:');
  try {
    database.exec(`PRAGMA user_version = ${CATALOG_SCHEMA_VERSION}; BEGIN;`);
    const inserts = new Map(CONTENT_TABLES.map((table) => [table, new Insert(database, table)]));
    for (const [table, row] of rows) {
      inserts.get(table)!.add(row);
      if (pace.due) await pace.rest();
    }
    for (const insert of inserts.values()) insert.finish();
    database.exec('COMMIT');
    return sqlite.capi.sqlite3_js_db_export(database);
  } finally {
    database.close();
  }
}

class Insert {
  readonly #columns: string[];
  readonly #statement: PreparedStatement;
  #waiting: unknown[][] = [];

  constructor(database: Database, table: ContentTable) {
    this.#columns = columnsOf(table);
    database.exec(createTable(table));
    const values = this.#columns.map((_, place) => `value ->> ${place}`).join(', ');
    this.#statement = database.prepare(`INSERT INTO ${table} SELECT ${values} FROM json_each(?)`);
  }

  add(row: Record<string, unknown>) {
    this.#waiting.push(this.#columns.map((column) => stored(column, row[column])));
    if (this.#waiting.length === BATCH) this.#flush();
  }

  finish() {
    this.#flush();
    this.#statement.finalize();
  }

  #flush() {
    this.#statement.bind([JSON.stringify(this.#waiting)]).stepReset();
    this.#waiting = [];
  }
}

const stored = (column: string, value: unknown): unknown =>
  value == null ? null : isJsonColumn(column) ? JSON.stringify(value) : value;
