/** SQL on one open database, for the page and for the worker alike. Statements are prepared once and kept. */
import type { PreparedStatement } from '@sqlite.org/sqlite-wasm';
import type { Database, Engine } from './engine';
import { readable } from './errors';

export type Value = string | number | bigint | Uint8Array | null;
export type Parameters = readonly Value[];
export type Row = Record<string, Value>;

interface Kept {
  statement: PreparedStatement;
  pointer: NonNullable<PreparedStatement['pointer']>;
  reads: boolean;
  /** The names of the result's columns, and how often SQLite had prepared the statement anew when they were read. */
  columns?: { names: string[]; prepared: number };
}

const ENCODER = new TextEncoder();

// Searches build their text anew for each question; those must not pile up.
const MOST_KEPT = 100;

export class Statements {
  readonly #engine: Engine;
  readonly #database: Database;
  readonly #kept = new Map<string, Kept>();

  constructor(engine: Engine, database: Database) {
    this.#engine = engine;
    this.#database = database;
  }

  /** Whether a statement leaves the database as it is. */
  reads(sql: string): boolean {
    return this.#prepare(sql).reads;
  }

  /** Several statements at once, without parameters. */
  script(sql: string): void {
    try {
      this.#database.exec(sql);
    } catch (error) {
      throw readable(error);
    }
  }

  /** Runs one statement; returns how many rows it changed. */
  run(sql: string, parameters: Parameters = []): number {
    return this.#use(sql, parameters, ({ statement }) => {
      while (statement.step());
      return this.#database.changes();
    });
  }

  /** Runs one statement once for each of the rows of parameters. */
  runMany(sql: string, rows: readonly Parameters[]): void {
    for (const parameters of rows) this.run(sql, parameters);
  }

  first<Found = Row>(sql: string, parameters: Parameters = []): Found | undefined {
    return this.#use(sql, parameters, (kept) =>
      kept.statement.step() ? (this.#read(kept, this.#namesOf(kept)) as Found) : undefined,
    );
  }

  all<Found = Row>(sql: string, parameters: Parameters = []): Found[] {
    return this.#use(sql, parameters, (kept) => {
      const rows: Row[] = [];
      let names: string[] | undefined;
      while (kept.statement.step()) rows.push(this.#read(kept, (names ??= this.#namesOf(kept))));
      return rows as Found[];
    });
  }

  #use<Result>(sql: string, parameters: Parameters, work: (kept: Kept) => Result): Result {
    const kept = this.#prepare(sql);
    const { statement } = kept;
    try {
      // All parameters were reset to null after the last use, so null values needn't be bound.
      parameters.forEach((value, place) => value !== null && this.#bind(kept, place + 1, value));
      return work(kept);
    } catch (error) {
      throw readable(error);
    } finally {
      // A statement left half-way would keep its lock on the file.
      statement.resetNoThrow(true);
    }
  }

  /** The library's own `bind` took most of the time of many small writes, and of those with a long text. */
  #bind({ statement, pointer }: Kept, place: number, value: NonNullable<Value>): void {
    let code: unknown;
    if (typeof value === 'string') code = this.#bindText(pointer, place, value);
    else if (typeof value === 'number' && (value | 0) === value)
      code = this.#engine.wasm.exports.sqlite3_bind_int(pointer, place, value);
    // It also tells what is wrong when SQLite doesn't take a value.
    if (code !== 0) statement.bind(place, value);
  }

  /** Encodes the text where SQLite keeps it, instead of copying it there. */
  #bindText(pointer: Kept['pointer'], place: number, text: string): unknown {
    const { capi, wasm } = this.#engine;
    // Most texts have a byte a letter, and none has more than three.
    for (let room = text.length || 1; ; room = 3 * text.length) {
      const start = wasm.alloc(room);
      const { read, written } = ENCODER.encodeInto(text, wasm.heap8u().subarray(start, start + room));
      if (read === text.length)
        return wasm.exports.sqlite3_bind_text(pointer, place, start, written, capi.SQLITE_WASM_DEALLOC);
      wasm.dealloc(start);
    }
  }

  #prepare(sql: string): Kept {
    let kept = this.#kept.get(sql);
    if (kept) {
      this.#kept.delete(sql);
    } else {
      try {
        const statement = this.#database.prepare(sql);
        const pointer = statement.pointer!;
        kept = { statement, pointer, reads: Boolean(this.#engine.capi.sqlite3_stmt_readonly(pointer)) };
      } catch (error) {
        throw readable(error);
      }
      if (this.#kept.size === MOST_KEPT) {
        const [oldest] = this.#kept.keys();
        this.#kept.get(oldest!)!.statement.finalize();
        this.#kept.delete(oldest!);
      }
    }
    this.#kept.set(sql, kept);
    return kept;
  }

  /** To be asked after the first step, in which SQLite prepares the statement anew if the schema has changed. */
  #namesOf(kept: Kept): string[] {
    const { capi } = this.#engine;
    const prepared = capi.sqlite3_stmt_status(kept.pointer, capi.SQLITE_STMTSTATUS_REPREPARE, 0);
    if (kept.columns?.prepared !== prepared)
      kept.columns = { names: kept.statement.getColumnNames(), prepared };
    return kept.columns.names;
  }

  #read(kept: Kept, names: readonly string[]): Row {
    const row: Row = {};
    for (let column = 0; column < names.length; column++) row[names[column]!] = this.#valueAt(kept, column);
    return row;
  }

  /**
   * The library's own `get` checks the statement and converts every argument for each value, which took most of the time
   * of small reads.
   */
  #valueAt({ statement, pointer }: Kept, column: number): Value {
    const { capi, wasm } = this.#engine;
    switch (wasm.exports.sqlite3_column_type(pointer, column)) {
      case capi.SQLITE_NULL:
        return null;
      case capi.SQLITE_TEXT:
        return capi.sqlite3_column_text(pointer, column);
      case capi.SQLITE_FLOAT:
        return wasm.exports.sqlite3_column_double(pointer, column) as number;
      case capi.SQLITE_INTEGER: {
        const value = wasm.exports.sqlite3_column_double(pointer, column) as number;
        // A larger one would lose its last digits as a number.
        if (Number.isSafeInteger(value)) return value;
      }
    }
    return statement.get(column) as Value;
  }
}
