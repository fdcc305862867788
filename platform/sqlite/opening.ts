/**
 * Brings a resident database into the page and sees to it that nothing committed there is lost. A worker keeps the
 * durable copy. Each commit goes there as a patch, and stands in the journal until it has arrived.
 *
 * A change of the schema sends the whole database instead. Should the page die before that has arrived, the next one
 * finds the old database, brings it up to date again, and only then adds what was committed afterwards.
 */
import { StorageLostError } from '@platform/storage';
import { call } from './call';
import { contentsOf, loadEngine, openImage, openLargeImage, type Database, type Engine } from './engine';
import { readable, SqliteError } from './errors';
import { Journal, type Entry } from './journal';
import { apply } from './patches';
import { Resident, type ResidentDatabase } from './resident';
import { Saver } from './saver';
import { damageOf } from './soundness';

export interface SetUp {
  /**
   * Makes the tables or brings them up to date. It runs at every start, and is the place to change the schema and
   * the user version. What it reads may lack the last commits of a page that died.
   */
  setUp(database: ResidentDatabase): void;
  /**
   * Hears what keeps commits from being saved. They stay in the page and its journal, and are tried again with the next
   * one and whenever the app is left or comes back.
   */
  onTrouble(error: unknown): void;
}

interface Prepared {
  engine: Engine;
  image: Uint8Array;
  /** The image in memory, until it is opened for the first time. */
  database?: Database;
  damage?: SqliteError;
  /** The number of the last commit that the image has. */
  saved: number;
  journal: Journal;
}

const prepared = new Map<string, Prepared>();

/** Fetches the stored database, so that it can be opened without waiting. */
export async function prepareResident(name: string): Promise<void> {
  const journal = new Journal(name);
  const [engine, image] = await Promise.all([loadEngine(), call('load', [name])]);
  // The worker reads the whole file once more while the page takes it in.
  const opening = openLargeImage(engine, image);
  const [database, damage] = await Promise.all([opening, findDamage(name, opening)]);
  prepared.set(name, { engine, image, database, damage, saved: numberOf(image), journal });
}

/**
 * Opens a prepared database. When it fails, everything stored stays as it was. It does so with a damaged one, which can
 * still be replaced then, and not when somebody reads the broken page.
 */
export function openResident(name: string, { setUp, onTrouble }: SetUp): ResidentDatabase {
  const kept = demand(name);
  const { engine, damage, saved, journal } = kept;
  if (damage) throw damage;
  const database = kept.database ?? openImage(engine, kept.image);
  kept.database = undefined;
  try {
    const resident = new Resident(engine, database);
    const left = journal.read(saved);
    const newer = left.indexOf('image');

    let lost = replay(engine, database, newer < 0 ? left : left.slice(0, newer));
    const before = state(database);
    setUp(resident);
    const changed = before !== state(database);
    if (newer >= 0) lost += replay(engine, database, left.slice(newer));

    const image = (number: number) => stamped(contentsOf(engine, database), number);
    const saver = new Saver({ name, journal, image, onTrouble }, saved, left);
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

/** Shows what is stored without opening it for good, as when it is too damaged for that. */
export function inspectResident<Result>(name: string, read: (database: ResidentDatabase) => Result): Result {
  const { engine, image, saved, journal } = demand(name);
  const database = openImage(engine, image);
  try {
    for (const entry of journal.read(saved)) {
      try {
        replay(engine, database, [entry]);
      } catch {
        // This commit changes a damaged part of the file; later ones may change sound parts.
      }
    }
    return read(new Resident(engine, database));
  } finally {
    database.close();
  }
}

/** Lets go of what was stored: the next opening begins with an empty database, which then takes its place. */
export function discardResident(name: string): void {
  const kept = demand(name);
  kept.database?.close();
  kept.database = kept.damage = undefined;
  kept.image = new Uint8Array();
  kept.journal.forget(kept.saved + kept.journal.read(kept.saved).length);
}

/** A resident database that nothing saves, for measuring and for tests; it works in Node as well. */
export async function openTemporary(): Promise<ResidentDatabase> {
  const engine = await loadEngine();
  return new Resident(engine, openImage(engine, new Uint8Array()));
}

function demand(name: string): Prepared {
  const found = prepared.get(name);
  if (!found) throw new Error(`${name} must be prepared first, and can be opened once`);
  return found;
}

async function findDamage(name: string, opening: Promise<Database>): Promise<SqliteError | undefined> {
  try {
    await call('verify', [name]);
  } catch (error) {
    if (error instanceof SqliteError && error.damaged) return error;
    if (error instanceof StorageLostError) throw error;
    // A full device may keep SQLite from putting the file in order, but must not keep the app from starting.
    return damageOf(await opening);
  }
}

/** Replays the journal; returns how many changes could not be applied. */
function replay(engine: Engine, database: Database, entries: readonly Entry[]): number {
  let lost = 0;
  for (const entry of entries) if (entry !== 'image') lost += apply(engine, database, entry, { force: true });
  return lost;
}

/** A value that differs after any change of the rows, the schema or the user version. */
const state = (database: Database) =>
  ['PRAGMA schema_version', 'PRAGMA user_version']
    .map((sql) => database.selectValue(sql))
    .concat(database.changes(true))
    .join();

// SQLite keeps the "application id" in the file's header, free for whoever owns the file: here, the last commit.
const NUMBER = 68;

const numberOf = (image: Uint8Array) =>
  image.length ? new DataView(image.buffer, image.byteOffset).getInt32(NUMBER) : 0;

function stamped(contents: Uint8Array, number: number): Uint8Array<ArrayBuffer> {
  const image = new Uint8Array(contents);
  new DataView(image.buffer).setInt32(NUMBER, number);
  return image;
}
