/** SQL on one open database, for the page and for the worker alike. Statements are prepared once and kept. */
import type { PreparedStatement } from '@sqlite.org/sqlite-wasm';
import type { Database, Engine } from './engine';
import { readable } from './errors';

export type Value = string | number | bigint | Uint8Array | null;
export type Parameters = readonly Value[];
export type Row = Record<string, Value>;

interface Kept {
  statement: PreparedStatement;
  reads: boolean;
}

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
    return this.#use(sql, parameters, (statement) => {
      while (statement.step());
      return this.#database.changes();
    });
  }

  /** Runs one statement once for each of the rows of parameters. */
  runMany(sql: string, rows: readonly Parameters[]): void {
    for (const parameters of rows) this.run(sql, parameters);
  }

  first<Found = Row>(sql: string, parameters: Parameters = []): Found | undefined {
    return this.#use(sql, parameters, (statement) =>
      statement.step() ? (read(statement, statement.getColumnNames()) as Found) : undefined,
    );
  }

  all<Found = Row>(sql: string, parameters: Parameters = []): Found[] {
    return this.#use(sql, parameters, (statement) => {
      const rows: Row[] = [];
      // The first step follows changes of the schema, so the columns are certain only after it.
      let names: string[] | undefined;
      while (statement.step()) rows.push(read(statement, (names ??= statement.getColumnNames())));
      return rows as Found[];
    });
  }

  #use<Result>(sql: string, parameters: Parameters, work: (statement: PreparedStatement) => Result): Result {
    const { statement } = this.#prepare(sql);
    try {
      // All parameters were reset to null after the last use, so null values needn't be bound.
      parameters.forEach((value, place) => value !== null && statement.bind(place + 1, value));
      return work(statement);
    } catch (error) {
      throw readable(error);
    } finally {
      // A statement left half-way would keep its lock on the file.
      statement.resetNoThrow(true);
    }
  }

  #prepare(sql: string): Kept {
    let kept = this.#kept.get(sql);
    if (kept) {
      this.#kept.delete(sql);
    } else {
      try {
        const statement = this.#database.prepare(sql);
        kept = { statement, reads: Boolean(this.#engine.capi.sqlite3_stmt_readonly(statement.pointer!)) };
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
}

function read(statement: PreparedStatement, names: readonly string[]): Row {
  const row: Row = {};
  for (let column = 0; column < names.length; column++) row[names[column]!] = statement.get(column) as Value;
  return row;
}
