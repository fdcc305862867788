// Postgres in this process, kept in a folder.
import { PGlite } from '@electric-sql/pglite';
import { statfsSync } from 'node:fs';
import { access, mkdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { CannotStart } from '../../settings.js';
import type { Connection } from '../database.ts';
import { migrate } from '../migrations.ts';

/** The usual buffers are for many sessions at once, and clearing them takes a third of the time of a start. */
const START = [...PGlite.defaultStartParams, '-c', 'shared_buffers=16MB'];

/** Postgres spins for ever, and this whole process with it, when its log needs a new file of 16 MB and finds no room. */
const ROOM = 64 << 20;

/**
 * Elsewhere processes beside Postgres tidy up in time. Here its log and its tables would grow for as long as the server
 * runs, and it would look through whole tables for single rows, not knowing how many there are.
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
  return {
    isShared: false,
    files: 'files',
    async transaction(work) {
      // Reads as well, since Postgres tidies up while it reads.
      if (isFull(folder)) throw new Error(`The disk that holds ${folder} is full`);
      if (++transactions % TRANSACTIONS_A_TIDYING === 0) {
        await postgres.exec('vacuum analyze');
        await postgres.exec('checkpoint');
      }
      return postgres.transaction(work);
    },
    close: () => postgres.close(),
  };
}

/** Under its real name only once it is complete, so that a start that was cut short leaves nothing half-made. */
async function createDatabase(data: string) {
  const draft = `${data}.new`;
  await rm(draft, { recursive: true, force: true });
  await mkdir(draft, { recursive: true });
  await (await PGlite.create(draft)).close();
  await rename(draft, data);
}

async function openFolder(data: string): Promise<PGlite> {
  try {
    // Without this file a new database would be written over what is left of the old one.
    await access(join(data, 'PG_VERSION'));
    return await PGlite.create(data, { startParams: START });
  } catch (cause) {
    throw new CannotStart(
      `The database in ${data} can't be opened: put a copy of it back, or name another folder in DATA.`,
      { cause },
    );
  }
}

/** Takes microseconds, but would wait behind the passwords that are being hashed if it were asynchronous. */
function isFull(folder: string): boolean {
  const { blocks, bavail, bsize } = statfsSync(folder);
  // Some file systems don't tell, and have no blocks at all.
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
