/** One open connection in the worker, with the databases that were attached to it. */
import type { Database, Engine } from '../engine';
import { readable, SqliteError } from '../errors';
import type { Files } from './files';
import { JobQueue } from './jobQueue';
import type { Place } from '../messages';
import { Statements } from '../statements';

export class Connection {
  readonly statements: Statements;
  readonly database: Database;
  readonly #engine: Engine;
  readonly #files: Files;
  readonly #jobs: JobQueue;
  readonly #readOnly: boolean;
  /** The files it has open, by the names that SQL knows them by. */
  readonly #paths: Map<string, string>;

  private constructor(files: Files, database: Database, path: string, readOnly: boolean) {
    this.#files = files;
    this.#engine = files.engine;
    this.#readOnly = readOnly;
    this.#paths = new Map([['main', path]]);
    this.database = database;
    this.statements = new Statements(files.engine, database);
    this.#jobs = new JobQueue(this.statements);
  }

  static async open(files: Files, place: Place, readOnly: boolean): Promise<Connection> {
    const path = await files.path(place);
    try {
      const database = await files.connect(path, readOnly ? 'w' : 'c');
      const connection = new Connection(files, database, path, readOnly);
      // A transaction that outgrew its cache would write into the file early and lock all readers out.
      connection.statements.script('PRAGMA busy_timeout = 5000; PRAGMA cache_spill = OFF');
      // Not opened as read-only: after a crash, the first to read must be able to roll back what was half written.
      if (readOnly) connection.statements.script('PRAGMA query_only = ON');
      // Otherwise attaching a database that isn't there would make an empty one.
      const { capi } = files.engine;
      capi.sqlite3_db_config(database, capi.SQLITE_DBCONFIG_ENABLE_ATTACH_CREATE, 0);
      return connection;
    } catch (error) {
      files.removeCopy(path);
      throw error;
    }
  }

  uses(path: string): boolean {
    return [...this.#paths.values()].includes(path);
  }

  /** Runs the job when its turn comes, and again for as long as another connection holds the lock it needs. */
  inTurn<Result>(job: (statements: Statements) => Result): Promise<Result> {
    return this.#jobs.run(() => job(this.statements));
  }

  /**
   * Runs a job of the open transaction. A full device makes SQLite end the transaction by itself, and what follows must
   * not be saved without the rest.
   */
  inTransaction<Result>(job: (statements: Statements) => Result): Promise<Result> {
    return this.inTurn(() => {
      if (this.#engine.capi.sqlite3_get_autocommit(this.database))
        throw new SqliteError(
          'SQLITE_ABORT: the transaction was rolled back',
          this.#engine.capi.SQLITE_ABORT,
        );
      return job(this.statements);
    });
  }

  /**
   * Runs the job in a transaction of its own, which is retried as a whole, even when the lock is only refused at the
   * commit.
   */
  atomically<Result>(job: (statements: Statements) => Result): Promise<Result> {
    return this.inTurn((statements) => {
      this.begin();
      try {
        const result = job(statements);
        statements.run('COMMIT');
        return result;
      } catch (error) {
        this.rollBack();
        throw error;
      }
    });
  }

  begin(): void {
    // A writer that took its lock only at its first write could be refused half-way.
    this.statements.run(this.#readOnly ? 'BEGIN' : 'BEGIN IMMEDIATE');
  }

  rollBack(): void {
    if (!this.#engine.capi.sqlite3_get_autocommit(this.database)) this.statements.run('ROLLBACK');
  }

  attach(place: Place, as: string): Promise<void> {
    return this.#jobs.run(async () => {
      const path = await this.#files.path(place);
      try {
        await this.#files.makeRoom();
        this.statements.run('ATTACH ? AS ?', [path, as]);
        this.#paths.set(as, path);
      } catch (error) {
        this.#files.removeCopy(path);
        throw error;
      }
    });
  }

  detach(as: string): Promise<void> {
    return this.inTurn((statements) => {
      statements.run('DETACH ?', [as]);
      this.#files.removeCopy(this.#paths.get(as)!);
      this.#paths.delete(as);
    });
  }

  close(): Promise<void> {
    return this.inTurn(() => {
      try {
        this.database.close();
      } catch (error) {
        throw readable(error);
      }
      for (const path of this.#paths.values()) this.#files.removeCopy(path);
    });
  }
}
