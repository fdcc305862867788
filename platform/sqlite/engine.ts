/** The SQLite library, the same build in the page and in the worker. */
import load, { type Database, type Sqlite3Static } from '@sqlite.org/sqlite-wasm';

export type Engine = Sqlite3Static;
export type { Database };

// Older builds lack the pooled files, and npm takes the newer ones for pre-releases.
const VERSION = '3.55.0';

declare global {
  /** The library reads this once, while it starts. */
  var sqlite3ApiConfig: object | undefined;
}

/** The log hears of failures that SQLite itself only reports as "disk I/O error". */
export async function loadEngine(log: (...details: unknown[]) => void = console.error): Promise<Engine> {
  globalThis.sqlite3ApiConfig = {
    error: log,
    // Storage that we don't use, and that would ask for headers we don't send.
    disable: { vfs: { kvvfs: true, opfs: true, 'opfs-vfs': true, 'opfs-wl': true } },
  };
  const engine = await load();
  const found = engine.version.libVersion;
  if (found !== VERSION) throw new Error(`SQLite ${VERSION} is needed, but ${found} was installed`);
  return engine;
}

/** Copying so many bytes takes a few hundredths of a second at most, also where their memory is new. */
const STEP = 2 << 20;

/**
 * The memory for a database. With room for a quarter more, since the first write that needs more moves the whole database
 * to twice as much, and holds the page up for a large one.
 */
const capacityFor = (length: number): number => Math.ceil(length * 1.25) || 1;

/** A database in memory with these contents; without any, it is a new one. */
export function openImage(engine: Engine, image: Uint8Array): Database {
  const { wasm } = engine;
  const bytes = wasm.alloc(capacityFor(image.length));
  wasm.heap8u().set(image, bytes);
  return openBytes(engine, bytes, image.length);
}

/** The same without holding the page up, however large the database is. */
export async function openLargeImage(engine: Engine, image: Uint8Array): Promise<Database> {
  const { wasm } = engine;
  const bytes = wasm.alloc(capacityFor(image.length));
  for (let at = 0; at < image.length; at += STEP) {
    if (at > 0) await new Promise((resolve) => setTimeout(resolve));
    wasm.heap8u().set(image.subarray(at, at + STEP), bytes + at);
  }
  return openBytes(engine, bytes, image.length);
}

function openBytes({ capi, oo1 }: Engine, bytes: number, length: number): Database {
  const database = new oo1.DB(':memory:');
  const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
  database.checkRc(capi.sqlite3_deserialize(database, 'main', bytes, length, capacityFor(length), flags));
  return database;
}

/** The contents of a database that was opened like that, where they lie in memory: the next write may move them. */
export function contentsOf({ capi, wasm }: Engine, database: Database): Uint8Array {
  const stack = wasm.pstack.pointer;
  try {
    const size = wasm.pstack.alloc(8);
    const bytes = capi.sqlite3_serialize(database, 'main', size, capi.SQLITE_SERIALIZE_NOCOPY);
    return wasm.heap8u().subarray(bytes, bytes + Number(wasm.peek64(size)));
  } finally {
    wasm.pstack.restore(stack);
  }
}
