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

/** A database in memory with these contents. */
export function openImage({ capi, oo1, wasm }: Engine, image: Uint8Array): Database {
  const database = new oo1.DB(':memory:');
  // No bytes are no database yet; SQLite makes one at the first write.
  if (image.length) {
    const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
    const bytes = wasm.allocFromTypedArray(image);
    const code = capi.sqlite3_deserialize(database, 'main', bytes, image.length, image.length, flags);
    database.checkRc(code);
  }
  return database;
}
