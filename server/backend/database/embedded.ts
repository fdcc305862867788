// The embedded database: Postgres as WebAssembly in this process, stored in a folder.
import { PGlite } from '@electric-sql/pglite';
import { statfsSync } from 'node:fs';
import { access, mkdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { CannotStart } from '../../settings.js';
import type { Connection, Transact } from '../database.ts';
import { migrate } from '../migrations.ts';

/** The usual buffers are for many sessions at once, and clearing them takes a third of the time of a start. */
const START = [...PGlite.defaultStartParams, '-c', 'shared_buffers=16MB'];

/**
 * Free bytes that the disk must have. When Postgres finds no room for a new log file of 16 MB, it loops for ever and
 * this process with it.
 */
const ROOM = 64 << 20;

/**
 * How many transactions pass between two runs of `vacuum analyze`. A usual Postgres has background processes for this;
 * here the log and the tables would grow without end, and the query planner would not know the tables' sizes.
 */
const TRANSACTIONS_A_TIDYING = 1000;

export async function openEmbedded(folder: string, say: (progress: string) => void): Promise<Connection> {
  const data = join(folder, 'database');
  await mkdir(folder, { recursive: true });
  if (isFull(folder)) {
    throw new CannotStart(`The disk that holds ${folder} is full: make room on it and start again.`);
  }
  if (!(await exists(data))) {
    say('Making the database of accounts and collections');
    await createDatabase(data);
  }
  const postgres = await openFolder(data);
  try {
    await migrate((work) => postgres.transaction(work));
  } catch (error) {
    await postgres.close();
    throw error;
  }
  let transactions = 0;
  let last: Promise<unknown> = Promise.resolve();
  /**
   * One after the other, as the library does it too, but with a rollback of our own before the next one: a statement that
   * uses up the stack makes the commit fail, and the library leaves all later transactions within that failed one.
   */
  const inTurn: Transact = (work) => {
    const result = last.then(() => postgres.transaction(work));
    last = result.then(
      () => {},
      () => postgres.exec('rollback').catch(() => {}),
    );
    return result;
  };
  return {
    isShared: false,
    files: 'files',
    async transaction(work) {
      // Refuses reads as well, since Postgres also writes while it reads.
      if (isFull(folder)) throw new Error(`The disk that holds ${folder} is full`);
      if (++transactions % TRANSACTIONS_A_TIDYING === 0) {
        await postgres.exec('vacuum analyze');
        await postgres.exec('checkpoint');
      }
      return inTurn(work);
    },
    close: () => postgres.close(),
  };
}

/**
 * Creates the database under a temporary name and renames it when it is complete, so that an interrupted start leaves
 * no broken database.
 */
async function createDatabase(data: string) {
  const draft = `${data}.new`;
  await rm(draft, { recursive: true, force: true });
  await mkdir(draft, { recursive: true });
  await (await PGlite.create(draft)).close();
  await rename(draft, data);
}

async function openFolder(data: string): Promise<PGlite> {
  try {
    // If this file is missing, Postgres would create a new database over the damaged one.
    await access(join(data, 'PG_VERSION'));
    return await PGlite.create(data, { startParams: START });
  } catch (cause) {
    throw new CannotStart(
      `The database in ${data} can't be opened: put a copy of it back, or name another folder in DATA.`,
      { cause },
    );
  }
}

/**
 * Checks for free space synchronously: that takes microseconds, while an asynchronous call would wait for the threads
 * that hash passwords.
 */
function isFull(folder: string): boolean {
  const { blocks, bavail, bsize } = statfsSync(folder);
  // Some file systems report no sizes, only zeros.
  return blocks > 0 && bavail * bsize < ROOM;
}

const exists = (path: string) =>
  stat(path).then(
    () => true,
    (error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return false;
      throw error;
    },
  );
