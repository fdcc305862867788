/** SQLite's errors with their result codes, so that nobody has to tell from a message what happened. */

const BUSY = 5;
const IO = [10, 14]; // SQLITE_IOERR, SQLITE_CANTOPEN
const DAMAGED = [11, 26]; // SQLITE_CORRUPT, SQLITE_NOTADB
const FULL = 13;
const UNFIT = [1, 19, 20]; // SQLITE_ERROR, SQLITE_CONSTRAINT, SQLITE_MISMATCH

export class SqliteError extends Error {
  override name = 'SqliteError';

  /** The message begins with the code's name, as in "SQLITE_CONSTRAINT_UNIQUE: …". */
  constructor(
    message: string,
    /** SQLite's extended result code. */
    readonly code: number,
  ) {
    super(message);
  }

  /** Whether the file itself is broken. A "malformed" text in a query is not: it has another code. */
  get damaged(): boolean {
    return DAMAGED.includes(this.code & 0xff);
  }

  /** The tables or their rows aren't what the statement expects: it would fail at every try. */
  get unfit(): boolean {
    return UNFIT.includes(this.code & 0xff);
  }

  /** Another connection holds the lock. */
  get busy(): boolean {
    return (this.code & 0xff) === BUSY;
  }

  get full(): boolean {
    return (this.code & 0xff) === FULL;
  }

  /** The browser's file system refused; SQLite doesn't know why. */
  get io(): boolean {
    return IO.includes(this.code & 0xff);
  }
}

/** The engine's own error in our form; anything else as it is. */
export function readable(error: unknown): unknown {
  if (!(error instanceof Error && 'resultCode' in error)) return error;
  const message = error.message.replace(/sqlite3 result code \d+: /, '');
  return new SqliteError(message, Number(error.resultCode));
}
