/** A database in the page's memory: screens read it while they draw, and a write is done when it returns. */
import type { Database, Engine } from './engine';
import { record } from './patches';
import type { Saver } from './saver';
import { Statements, type Parameters, type Row } from './statements';

export interface ResidentDatabase {
  /** Several statements at once, without parameters. */
  script(sql: string): void;
  /** Returns how many rows it changed. */
  run(sql: string, parameters?: Parameters): number;
  first<Found = Row>(sql: string, parameters?: Parameters): Found | undefined;
  all<Found = Row>(sql: string, parameters?: Parameters): Found[];
  /** Commits when the work returns, rolls back when it throws. */
  transaction<Result>(work: () => Result): Result;
  /** Settles once everything committed until now is in the durable copy; fails when it can't be saved. */
  saved(): Promise<void>;
}

export class Resident implements ResidentDatabase {
  readonly #engine: Engine;
  readonly #database: Database;
  readonly #statements: Statements;
  #saver: Saver | undefined;
  #schema = 0;
  #recording = false;

  constructor(engine: Engine, database: Database) {
    this.#engine = engine;
    this.#database = database;
    this.#statements = new Statements(engine, database);
    // Overwrites deleted data, since whole images of this database are saved and would contain them otherwise.
    this.#statements.script('PRAGMA secure_delete = ON');
  }

  /** From here on, commits are saved. */
  saveWith(saver: Saver): void {
    this.#saver = saver;
    this.#schema = this.#schemaNow();
  }

  script(sql: string): void {
    this.#write(() => this.#statements.script(sql));
  }

  run(sql: string, parameters?: Parameters): number {
    return this.#write(() => this.#statements.run(sql, parameters));
  }

  first<Found>(sql: string, parameters?: Parameters): Found | undefined {
    const read = () => this.#statements.first<Found>(sql, parameters);
    return this.#statements.reads(sql) ? read() : this.#write(read);
  }

  all<Found>(sql: string, parameters?: Parameters): Found[] {
    const read = () => this.#statements.all<Found>(sql, parameters);
    return this.#statements.reads(sql) ? read() : this.#write(read);
  }

  transaction<Result>(work: () => Result): Result {
    return this.#write(() => {
      this.#statements.run('BEGIN');
      try {
        const result = work();
        this.#statements.run('COMMIT');
        return result;
      } catch (error) {
        if (!this.#engine.capi.sqlite3_get_autocommit(this.#database)) this.#statements.run('ROLLBACK');
        throw error;
      }
    });
  }

  async saved(): Promise<void> {
    await this.#saver?.settled();
  }

  #write<Result>(work: () => Result): Result {
    if (!this.#saver || this.#recording) return work();
    const changes = record(this.#engine, this.#database);
    this.#recording = true;
    try {
      return work();
    } finally {
      this.#recording = false;
      // Also after a failure: a script may have committed its first half. What was rolled back makes no patch.
      const patch = changes.finish();
      const schema = this.#schemaNow();
      if (!patch || schema !== this.#schema) this.#saver.commit('image');
      else if (patch.length) this.#saver.commit(patch);
      this.#schema = schema;
    }
  }

  /** SQLite's schema version, which grows with every change of the schema. */
  #schemaNow(): number {
    return this.#statements.first<{ schema_version: number }>('PRAGMA schema_version')!.schema_version;
  }
}
