// Postgres in this process, kept in a folder. Every request runs as the role of its key or token, so that the rights
// and policies in the migrations decide what it sees and changes.
import { PGlite, type Transaction } from '@electric-sql/pglite';
import { mkdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Caller } from './caller.ts';
import { migrate } from './migrations.ts';

export type { Transaction };

export interface Database {
  /** Runs as the owner of everything: for the service's own tables, never for what a request asks by itself. */
  transaction<Result>(work: (transaction: Transaction) => Promise<Result>): Promise<Result>;
  /** Runs with the rights of whoever calls. */
  as<Result>(caller: Caller, work: (transaction: Transaction) => Promise<Result>): Promise<Result>;
  close(): Promise<void>;
}

/** The usual buffers are for many sessions at once, and clearing them takes a third of the time of a start. */
const START = [...PGlite.defaultStartParams, '-c', 'shared_buffers=16MB'];

export async function openDatabase(folder: string, say: (progress: string) => void): Promise<Database> {
  const data = join(folder, 'database');
  if (!(await exists(data))) {
    say('Making the database of accounts and collections');
    await createDatabase(data);
  }
  const postgres = await PGlite.create(data, { startParams: START });
  try {
    await migrate(postgres);
  } catch (error) {
    await postgres.close();
    throw error;
  }
  return {
    transaction: (work) => postgres.transaction(work),
    as: ({ role, claims }, work) =>
      postgres.transaction(async (transaction) => {
        await transaction.query(
          `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true)`,
          [role, JSON.stringify(claims)],
        );
        return work(transaction);
      }),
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

const exists = (path: string) =>
  stat(path).then(
    () => true,
    (error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return false;
      throw error;
    },
  );
