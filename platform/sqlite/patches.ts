/**
 * What a commit changed, as bytes that another copy of the database can take over: rows only, never the schema.
 * The page makes patches; the worker applies them, and so does the next page when the worker got none.
 */
import type { Database, Engine } from './engine';

// An option that the library's types lack: it includes tables without a primary key.
const ROWID = 2;
type Configure = (session: number, option: number, value: number) => number;

/**
 * Notes the changes of every table until `finish` hands them over: no bytes when nothing differs in the end, and
 * undefined when they can't be told as a patch.
 */
export function record(engine: Engine, database: Database): { finish(): Uint8Array | undefined } {
  const { capi, wasm } = engine;
  const session = withRoom(engine, (room) => {
    database.checkRc(capi.sqlite3session_create(database, 'main', room));
    const session = wasm.peekPtr(room);
    // Without this option, SQLite silently leaves out tables without a primary key.
    wasm.poke32(room, 1);
    (capi.sqlite3session_object_config as unknown as Configure)(session, ROWID, room);
    capi.sqlite3session_attach(session, null);
    return session;
  });
  return {
    finish: () =>
      withRoom(engine, (size, bytes) => {
        const failed = capi.sqlite3session_patchset(session, size, bytes);
        capi.sqlite3session_delete(session);
        if (failed) return undefined;
        const start = wasm.peekPtr(bytes);
        const patch = wasm.heap8u().slice(start, start + wasm.peek32(size));
        capi.sqlite3_free(start);
        return patch;
      }),
  };
}

/**
 * Applies a patch as a whole; returns how many of its changes found no place. With `force`, the others are made all
 * the same and win over what is there; without, the first misfit undoes the patch.
 */
export function apply(engine: Engine, database: Database, patch: Uint8Array, { force = false } = {}): number {
  const { capi, wasm } = engine;
  const bytes = wasm.allocFromTypedArray(patch);
  try {
    const before = database.changes(true);
    const count = countChanges(engine, database, patch.length, bytes);
    let replaced = 0;
    const onConflict = (_context: number, conflict: number) => {
      if (!force) return capi.SQLITE_CHANGESET_ABORT;
      if (conflict !== capi.SQLITE_CHANGESET_CONFLICT) return capi.SQLITE_CHANGESET_OMIT;
      replaced++;
      return capi.SQLITE_CHANGESET_REPLACE;
    };
    const code = capi.sqlite3changeset_apply(database, patch.length, bytes, 0, onConflict, 0);
    if (code === capi.SQLITE_ABORT) return count;
    database.checkRc(code);
    // SQLite passes over tables that don't match and reports success, so count what really changed. That can be more:
    // where two rows exchange a unique value, it takes one away and puts it back.
    return Math.max(0, count + replaced - (database.changes(true) - before));
  } finally {
    wasm.dealloc(bytes);
  }
}

function countChanges(engine: Engine, database: Database, length: number, bytes: number): number {
  const { capi, wasm } = engine;
  return withRoom(engine, (room) => {
    database.checkRc(capi.sqlite3changeset_start(room, length, bytes));
    const changes = wasm.peekPtr(room);
    let count = 0;
    while (capi.sqlite3changeset_next(changes) === capi.SQLITE_ROW) count++;
    database.checkRc(capi.sqlite3changeset_finalize(changes));
    return count;
  });
}

/** Two places for what SQLite hands back through pointers. */
function withRoom<Result>({ wasm }: Engine, work: (first: number, second: number) => Result): Result {
  const stack = wasm.pstack.pointer;
  try {
    return work(wasm.pstack.alloc(8), wasm.pstack.alloc(8));
  } finally {
    wasm.pstack.restore(stack);
  }
}
