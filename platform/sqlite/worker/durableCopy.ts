/** The durable copy of a resident database: the page's commits arrive here, in order. */
import type { Connection } from './connection';
import { openImage, type Database, type Engine } from '../engine';
import { SqliteError } from '../errors';
import { apply } from '../patches';
import { damageOf } from '../soundness';

export class DurableCopy {
  readonly #engine: Engine;
  readonly #connection: Connection;

  constructor(engine: Engine, connection: Connection) {
    this.#engine = engine;
    this.#connection = connection;
    // Overwrites deleted data: after a deletion or a sign-out nothing of it may stay readable in the file.
    connection.statements.script('PRAGMA secure_delete = ON');
  }

  /** Reads once, so that SQLite rolls back a transaction that a killed browser left half written. */
  heal(): Promise<void> {
    return this.#connection.inTurn((statements) => void statements.first('PRAGMA schema_version'));
  }

  /** Fails when any part of the file is damaged. */
  verify(): Promise<void> {
    return this.#connection.inTurn((statements) => {
      const { cache_size: usual } = statements.first<{ cache_size: number }>('PRAGMA cache_size')!;
      // Each page is read once, and new memory to keep them all would take longer than the rest.
      statements.script('PRAGMA cache_size = -1024');
      try {
        const damage = damageOf(this.#connection.database);
        if (damage) throw damage;
      } finally {
        statements.script(`PRAGMA cache_size = ${usual}`);
      }
    });
  }

  savePatches(first: number, patches: readonly Uint8Array[]): Promise<boolean> {
    const { database } = this.#connection;
    const misfit = new Error();
    return this.#connection
      .atomically((statements) => {
        const saved = statements.first<{ application_id: number }>('PRAGMA application_id')!.application_id;
        if (saved !== first - 1) throw misfit;
        for (const patch of patches) if (apply(this.#engine, database, patch)) throw misfit;
        // The number of the last commit is part of the same transaction, so none is ever applied twice.
        statements.script(`PRAGMA application_id = ${first - 1 + patches.length}`);
        return true;
      })
      .catch((error) => {
        if (error === misfit || (error instanceof SqliteError && error.damaged)) return false;
        throw error;
      });
  }

  saveImage(image: Uint8Array): Promise<void> {
    const { capi } = this.#engine;
    const source = openImage(this.#engine, image);
    return this.#connection
      .inTurn(() => {
        try {
          this.#copy(source);
        } catch (error) {
          if (!(error instanceof SqliteError && error.damaged)) throw error;
          // The file is too damaged for a transaction, so it is reset. The page has all data.
          const { database } = this.#connection;
          capi.sqlite3_db_config(database, capi.SQLITE_DBCONFIG_RESET_DATABASE, 1);
          try {
            this.#copy(source);
          } finally {
            capi.sqlite3_db_config(database, capi.SQLITE_DBCONFIG_RESET_DATABASE, 0);
          }
        }
      })
      .finally(() => source.close());
  }

  /** One transaction, after which every connection sees the new database. */
  #copy(source: Database): void {
    const { capi } = this.#engine;
    const { database } = this.#connection;
    const backup = capi.sqlite3_backup_init(database, 'main', source, 'main');
    if (!backup)
      throw new SqliteError(capi.sqlite3_errmsg(database), capi.sqlite3_extended_errcode(database));
    const code = capi.sqlite3_backup_step(backup, -1);
    capi.sqlite3_backup_finish(backup);
    if (code !== capi.SQLITE_DONE)
      throw new SqliteError(`${capi.sqlite3_js_rc_str(code)}: image not saved`, code);
  }
}
