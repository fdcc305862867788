/** The database files in the browser's private file system, for the one worker that holds them all open. */
import type { SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import { StorageBusyError, StorageFullError, StorageLostError, StorageRefusedError } from '@platform/storage';
import { findFile, openSync, type SyncFile } from '../../files/folders';
import { loadEngine, type Engine } from '../engine';
import { readable, SqliteError } from '../errors';
import type { Place } from '../messages';

// A page that has just closed or been reloaded may still hold the files for a moment.
const PATIENCE = 5000;
const PAUSE = 50;

// Free places for journals and temporary files, which the driver can't make room for by itself.
const SPARE = 8;

const FOLDER = '.databases';

const POOL = {
  name: 'databases',
  directory: FOLDER,
  forceReinitIfPreviouslyFailed: true,
  // Without this, the driver deletes the files when it fails to open them, whatever the reason.
  preserveOnInitFailure: true,
};

const COPIES = '/copies/';
const CHUNK = 1 << 20;
const HEADER = 'SQLite format 3\0';

const named = (error: unknown, ...names: string[]) => error instanceof Error && names.includes(error.name);
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

export class Files {
  readonly engine: Engine;
  readonly #pool: SAHPoolUtil;
  #copies = 0;

  private constructor(engine: Engine, pool: SAHPoolUtil) {
    this.engine = engine;
    this.#pool = pool;
    for (const path of pool.getFileNames()) if (path.startsWith(COPIES)) pool.unlink(path);
  }

  static async open(): Promise<Files> {
    const engine = await loadEngine(noteCauses);
    const giveUp = performance.now() + PATIENCE;
    for (;;) {
      try {
        return new Files(engine, await engine.installOpfsSAHPoolVfs(POOL));
      } catch (error) {
        if (named(error, 'QuotaExceededError')) throw new StorageFullError(FULL);
        if (!named(error, 'NoModificationAllowedError')) throw new StorageRefusedError(String(error));
        if (performance.now() > giveUp) throw new StorageBusyError('Another page holds the databases');
        await pause(PAUSE);
      }
    }
  }

  /** Flags as SQLite's own: "c" creates the file when it is missing, "w" doesn't. */
  async connect(path: string, flags: 'c' | 'w') {
    await this.makeRoom();
    try {
      return new this.engine.oo1.DB(path, flags, this.#pool.vfsName);
    } catch (error) {
      throw readable(error);
    }
  }

  async makeRoom(): Promise<void> {
    await this.#pool.reserveMinimumCapacity(this.#pool.getFileNames().length + SPARE);
  }

  /**
   * Browsers may throw a page's files away while it runs. Through the handles that are still open they read as empty,
   * and can't be written.
   */
  async demandFiles(): Promise<void> {
    const isThere = await hasFiles(FOLDER, '.opaque');
    if (!isThere) throw new StorageLostError('The database files are gone');
  }

  bytes(path: string): Uint8Array<ArrayBuffer> {
    return this.#pool.exportFile(path) as Uint8Array<ArrayBuffer>;
  }

  remove(path: string): void {
    this.#pool.unlink(path);
    this.#pool.unlink(`${path}-journal`);
  }

  /** Where SQLite finds the place; a downloaded file is copied there, and whoever asked removes the copy. */
  async path(place: Place): Promise<string> {
    return typeof place === 'string' ? `/${place}` : this.#copy(place.file);
  }

  removeCopy(path: string): void {
    if (path.startsWith(COPIES)) this.remove(path);
  }

  async #copy(address: string): Promise<string> {
    // Ordinary reading goes through another process, piece by piece, and takes ten times as long.
    const source = await openSync(await findFile(address));
    try {
      return await this.#copyFrom(source);
    } finally {
      source.close();
    }
  }

  async #copyFrom(source: SyncFile): Promise<string> {
    const buffer = new Uint8Array(CHUNK);
    const read = (at: number, length: number) =>
      buffer.subarray(0, source.read(buffer.subarray(0, length), { at }));
    const size = source.getSize();
    const start = read(0, 512);
    if (size % 512 || !new TextDecoder('latin1').decode(start).startsWith(HEADER))
      throw new SqliteError('SQLITE_NOTADB: file is not a database', this.engine.capi.SQLITE_NOTADB);
    await this.makeRoom();
    const path = `${COPIES}${++this.#copies}`;
    // The driver would write into a free place without taking it first, and a journal could land in the same one.
    await this.#pool.importDb(path, start);
    try {
      let at = 0;
      await this.#pool.importDb(path, async () => {
        const chunk = read(at, CHUNK);
        at += chunk.length;
        return chunk.length > 0 ? chunk : undefined;
      });
    } catch (error) {
      this.remove(path);
      throw error;
    }
    return path;
  }
}

async function hasFiles(...path: string[]): Promise<boolean> {
  try {
    let folder = await navigator.storage.getDirectory();
    for (const name of path) folder = await folder.getDirectoryHandle(name);
    return !(await folder.keys().next()).done;
  } catch (error) {
    if (named(error, 'NotFoundError')) return false;
    throw error;
  }
}

const FULL = 'SQLITE_FULL: database or disk is full';
const LOST = 'The browser has closed the database files';

/** What the driver's log has said since the last error. */
let [full, lost] = [false, false];

/** The driver's words for a write that didn't take all bytes, which is how a private window says that there is no room. */
const SHORT_WRITE = /^Unknown write\(\) failure|^Expected to write/;

const tellsFull = (error: unknown) =>
  named(error, 'QuotaExceededError') || (error instanceof Error && SHORT_WRITE.test(error.message));

/** Open files stop working for good when the browser's storage process ends. */
const tellsLost = (error: unknown) => named(error, 'InvalidStateError');

// SQLite itself only learns of an "I/O error"; the driver's log says which.
function noteCauses(...details: unknown[]): void {
  full ||= details.some(tellsFull);
  lost ||= details.some(tellsLost);
}

/** The error as the page should hear it. */
export function explain(error: unknown): unknown {
  const known = readable(error);
  const isVague = known instanceof SqliteError && known.io;
  const becauseFull = (isVague && full) || tellsFull(known) || (known instanceof SqliteError && known.full);
  const becauseLost = (isVague && lost) || tellsLost(known);
  full = lost = false;
  if (becauseLost) return new StorageLostError(LOST);
  return becauseFull ? new StorageFullError(FULL) : known;
}
