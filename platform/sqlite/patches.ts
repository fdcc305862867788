/**
 * What a commit changed, as bytes that another copy of the database can take over: rows only, never the schema.
 * The page makes patches; the worker applies them, and so does the next page when the worker got none.
 */
import type { Database, Engine } from './engine';

// The library's types lack the option and the argument that carries it.
const ROWID = 2;
type Configure = (session: number, option: number, value: number) => number;

/**
 * Notes the changes of every table until `finish` hands them over: no bytes when nothing differs in the end, and
 * undefined when they can't be told as a patch.
 */
export function record(engine: Engine, database: Database): { finish(): Uint8Array | undefined } {
  const { capi, wasm } = engine;
  const stack = wasm.pstack.pointer;
  const [out, more] = [wasm.pstack.alloc(8), wasm.pstack.alloc(8)];
  try {
    database.checkRc(capi.sqlite3session_create(database, 'main', out));
    const session = wasm.peekPtr(out);
    // Otherwise a table without a primary key would be passed over without a word.
    wasm.poke32(out, 1);
    (capi.sqlite3session_object_config as unknown as Configure)(session, ROWID, out);
    capi.sqlite3session_attach(session, null);
    return {
      finish() {
        try {
          if (capi.sqlite3session_patchset(session, out, more)) return undefined;
          const start = wasm.peekPtr(more);
          const patch = wasm.heap8u().slice(start, start + wasm.peek32(out));
          capi.sqlite3_free(start);
          return patch;
        } finally {
          capi.sqlite3session_delete(session);
        }
      },
    };
  } finally {
    wasm.pstack.restore(stack);
  }
}

/**
 * Applies a patch inside the caller's transaction; returns how many of its changes found no place. With `force`
 * the others are made all the same and win over what is there; without, the first misfit ends it.
 */
export function apply(engine: Engine, database: Database, patch: Uint8Array, force: boolean): number {
  const { capi, wasm } = engine;
  const bytes = wasm.allocFromTypedArray(patch);
  try {
    const before = database.changes(true);
    let replaced = 0;
    const onConflict = (_context: number, conflict: number) => {
      if (!force) return capi.SQLITE_CHANGESET_ABORT;
      if (conflict !== capi.SQLITE_CHANGESET_CONFLICT) return capi.SQLITE_CHANGESET_OMIT;
      replaced++;
      return capi.SQLITE_CHANGESET_REPLACE;
    };
    const count = countChanges(engine, database, patch.length, bytes);
    const code = capi.sqlite3changeset_apply(database, patch.length, bytes, 0, onConflict, 0);
    if (code === capi.SQLITE_ABORT) return count;
    database.checkRc(code);
    // SQLite passes over tables that don't match and reports success, so count what really changed.
    return count + replaced - (database.changes(true) - before);
  } finally {
    wasm.dealloc(bytes);
  }
}

function countChanges({ capi, wasm }: Engine, database: Database, length: number, bytes: number): number {
  const stack = wasm.pstack.pointer;
  try {
    const out = wasm.pstack.alloc(8);
    database.checkRc(capi.sqlite3changeset_start(out, length, bytes));
    const changes = wasm.peekPtr(out);
    let count = 0;
    while (capi.sqlite3changeset_next(changes) === capi.SQLITE_ROW) count++;
    database.checkRc(capi.sqlite3changeset_finalize(changes));
    return count;
  } finally {
    wasm.pstack.restore(stack);
  }
}
