/**
 * A database in the page's memory: screens read it while they draw, and a write is done when it returns. A worker
 * keeps the durable copy. Each commit goes there as a patch, and stands in the journal until it has arrived.
 *
 * A change of the schema sends the whole database instead. Should the page die before that has arrived, the next one
 * finds the old database, brings it up to date again, and only then adds what was committed afterwards.
 */
import { call } from './call';
import { loadEngine, openImage, type Database, type Engine } from './engine';
import { readable } from './errors';
import { Journal, type Entry } from './journal';
import { apply, record } from './patches';
import { Saver } from './saver';
import { Statements, type Parameters, type Row } from './statements';

export class ResidentDatabase {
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
  }

  /** From here on, commits are saved. */
  saveWith(saver: Saver): void {
    this.#saver = saver;
    this.#schema = this.#schemaNow();
  }

  /** Several statements at once, without parameters. */
  script(sql: string): void {
    this.#write(() => this.#statements.script(sql));
  }

  /** Returns how many rows it changed. */
  run(sql: string, parameters?: Parameters): number {
    return this.#write(() => this.#statements.run(sql, parameters));
  }

  first<Found = Row>(sql: string, parameters?: Parameters): Found | undefined {
    const read = () => this.#statements.first<Found>(sql, parameters);
    return this.#statements.reads(sql) ? read() : this.#write(read);
  }

  all<Found = Row>(sql: string, parameters?: Parameters): Found[] {
    const read = () => this.#statements.all<Found>(sql, parameters);
    return this.#statements.reads(sql) ? read() : this.#write(read);
  }

  /** Commits when the work returns, rolls back when it throws. */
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

  /** Settles once everything committed until now is safe; fails when it can't be saved. */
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

  /** Moves with every change of the schema. */
  #schemaNow(): number {
    return this.#statements.first<{ schema_version: number }>('PRAGMA schema_version')!.schema_version;
  }
}

interface Prepared {
  engine: Engine;
  image: Uint8Array;
  /** The number of the last commit that the image has. */
  saved: number;
  journal: Journal;
}

export interface SetUp {
  /** Makes the tables or brings them up to date. It runs at every start, and is the place to change the schema. */
  setUp(database: ResidentDatabase): void;
  /** Hears what keeps commits from being saved; they stay in the page and its journal, and go with the next one. */
  onTrouble(error: unknown): void;
}

const prepared = new Map<string, Prepared>();

/** Fetches the stored database, so that it can be opened without waiting. */
export async function prepareResident(name: string): Promise<void> {
  const journal = new Journal(name);
  const [engine, image] = await Promise.all([loadEngine(), call('load', [name])]);
  prepared.set(name, { engine, image, saved: numberOf(image), journal });
  // Or the browser may clear everything when the device runs short of space.
  void navigator.storage.persist();
}

/** Opens a prepared database. When it fails, everything stored stays as it was. */
export function openResident(name: string, { setUp, onTrouble }: SetUp): ResidentDatabase {
  const { engine, image, saved, journal } = demand(name);
  const database = openImage(engine, image);
  try {
    const left = journal.read(saved);
    const late = left.indexOf('image');
    const resident = new ResidentDatabase(engine, database);

    let lost = replay(engine, database, late < 0 ? left : left.slice(0, late));
    const before = state(database);
    setUp(resident);
    const changed = before !== state(database);
    if (late >= 0) lost += replay(engine, database, left.slice(late));

    const source = { name, journal, image: (number: number) => stamped(engine, database, number), onTrouble };
    const saver = new Saver(source, saved, left);
    if (changed || lost) saver.commit('image');
    if (lost) onTrouble(new Error(`${name}: ${lost} changes of the last page found no place`));
    resident.saveWith(saver);
    prepared.delete(name);
    return resident;
  } catch (error) {
    database.close();
    throw readable(error);
  }
}

/** Lets go of what was stored: the next opening begins with an empty database and takes the place of the old one. */
export function discardResident(name: string): void {
  const kept = demand(name);
  kept.image = new Uint8Array();
  kept.journal.forget(kept.saved + kept.journal.read(kept.saved).length);
}

/** A resident database that nothing saves, for measuring and for tests; it works in Node as well. */
export async function openTemporary(): Promise<ResidentDatabase> {
  const engine = await loadEngine();
  return new ResidentDatabase(engine, openImage(engine, new Uint8Array()));
}

function demand(name: string): Prepared {
  const found = prepared.get(name);
  if (!found) throw new Error(`${name} must be prepared first, and can be opened once`);
  return found;
}

/** Returns how many changes found no place. */
function replay(engine: Engine, database: Database, entries: readonly Entry[]): number {
  let lost = 0;
  for (const entry of entries) if (entry !== 'image') lost += apply(engine, database, entry, true);
  return lost;
}

/** Differs whenever anything was changed in between. */
const state = (database: Database) =>
  ['PRAGMA schema_version', 'PRAGMA user_version']
    .map((sql) => database.selectValue(sql))
    .concat(database.changes(true))
    .join();

// SQLite keeps the "application id" in the file's header, free for whoever owns the file: here, the last commit.
const NUMBER = 68;

const numberOf = (image: Uint8Array) =>
  image.length ? new DataView(image.buffer, image.byteOffset).getInt32(NUMBER) : 0;

function stamped(engine: Engine, database: Database, number: number): Uint8Array<ArrayBuffer> {
  const image = engine.capi.sqlite3_js_db_export(database) as Uint8Array<ArrayBuffer>;
  new DataView(image.buffer).setInt32(NUMBER, number);
  return image;
}
