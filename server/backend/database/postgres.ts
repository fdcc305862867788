// A PostgreSQL server elsewhere, used through a pool of connections.
import { setTimeout as wait } from 'node:timers/promises';
import { Pool, types, type PoolClient } from 'pg';
import { CannotStart } from '../../settings.js';
import type { Connection, Transact, Transaction } from '../database.ts';
import { migrate } from '../migrations.ts';
import { OutOfReach } from '../outOfReach.ts';
import { makeOwner, OWNER } from './owner.ts';

/** The oldest PostgreSQL version with `unique nulls not distinct` and `on delete set null` for single columns. */
const OLDEST = 15;

/**
 * The size of the pool: enough that a save finds a free connection. PostgreSQL allows a hundred, and other servers need
 * theirs.
 */
const CONNECTIONS = 20;

/** Milliseconds after which a statement is cancelled. The app gives up on a request after the same time. */
const LONGEST_STATEMENT = 30_000;

/** Error codes for deadlocks and failed serialization, after which a transaction can be retried. */
const RETRYABLE = ['40P01', '40001'];
const ATTEMPTS = 5;

/** Converts values to the same types that the embedded database returns. */
const PARSERS: Record<number, (text: string) => unknown> = {
  [types.builtins.INT8]: Number,
  [types.builtins.DATE]: (text) => new Date(text),
};

const typesLikeEmbedded = {
  getTypeParser: ((type: number, format?: 'text') =>
    PARSERS[type] ?? types.getTypeParser(type, format)) as typeof types.getTypeParser,
};

export async function openPostgres(url: string): Promise<Connection> {
  const refuse = (reason: string) => new CannotStart(`The database that DATABASE_URL names ${reason}.`);
  const pool = new Pool({
    connectionString: withUsualModes(url),
    max: CONNECTIONS,
    connectionTimeoutMillis: 10_000,
    keepAlive: true,
    types: typesLikeEmbedded,
  });
  // Ignores errors of idle connections, since the pool replaces them when they are needed. Without a listener such an
  // error would end the process.
  pool.on('error', () => {});
  pool.on('connect', (client) => void client.on('error', () => {}));
  try {
    const { rows } = await pool.query<{ version: string; superuser: boolean }>(
      `select current_setting('server_version_num') as version, rolsuper as superuser
       from pg_roles where rolname = current_user`,
    );
    const version = Math.floor(Number(rows[0]!.version) / 10_000);
    if (version < OLDEST) throw refuse(`is PostgreSQL ${version}, and ${OLDEST} is the oldest that will do`);
    // Nothing here has a time limit, since a new index on a large table may take long.
    await makeOwner(transactOn(pool, 'set local statement_timeout = 0'), refuse);
    // A superuser who only changes the role is one again as soon as a statement resets it.
    const become = `set local ${rows[0]!.superuser ? 'session authorization' : 'role'} ${OWNER}`;
    await migrate(transactOn(pool, `set local statement_timeout = 0; ${become}`));
    const transaction = transactOn(pool, `set local statement_timeout = ${LONGEST_STATEMENT}; ${become}`);
    const files = `files-${await idOf(transaction)}`;
    return { transaction, isShared: true, files, close: () => pool.end() };
  } catch (error) {
    await pool.end();
    if (error instanceof CannotStart) throw error;
    // A host name may have several addresses, each of which fails with an error of its own.
    const [{ message }] = (error instanceof AggregateError ? error.errors : [error]) as [Error];
    throw refuse(`can't be opened: ${message}`);
  }
}

/**
 * Gives `sslmode` the meaning that PostgreSQL's own programs have taught everybody. By itself the library takes
 * "require" for "verify-full", and refuses the certificates that hosts make themselves.
 */
function withUsualModes(url: string): string {
  const address = new URL(url);
  // Only the library knows this one, and only without its usual meanings.
  if (address.searchParams.get('sslmode') !== 'no-verify') address.searchParams.set('uselibpqcompat', 'true');
  return String(address);
}

/**
 * Hosts cut connections as they like. What a connection hasn't committed hasn't happened, so the work starts anew on
 * another one; what it was committing may have happened, and is never done twice.
 */
function transactOn(pool: Pool, settings: string): Transact {
  return async <Result>(work: (transaction: Transaction) => Promise<Result>) => {
    for (let attempt = 1; ; attempt++) {
      const client = await pool.connect().catch(failOutOfReach);
      let finished: { result: Result; change: string | null } | undefined;
      try {
        await client.query(`begin; ${settings}`);
        const result = await work(transactionOn(client));
        const { rows } = await client.query<{ change: string | null }>(
          'select pg_current_xact_id_if_assigned()::text as change',
        );
        finished = { result, change: rows[0]!.change };
        await client.query('commit');
        client.release();
        return result;
      } catch (error) {
        const isCut = await client.query('rollback').then(
          () => false,
          () => true,
        );
        client.release(isCut);
        if (isCut && finished && (await isCommitted(pool, finished.change))) return finished.result;
        const isRetryable = isCut || RETRYABLE.includes((error as { code?: string }).code ?? '');
        if (!isRetryable) throw error;
        if (attempt === ATTEMPTS) throw isCut ? outOfReach(error as Error) : error;
      }
      await wait(Math.random() * 20 * attempt);
    }
  };
}

/** What became of a change whose connection was cut while it was being committed. */
async function isCommitted(pool: Pool, change: string | null): Promise<boolean> {
  // A transaction that has only read has nothing to commit.
  if (change === null) return true;
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const { rows } = await pool
      .query<{ status: string | null }>('select pg_xact_status($1::xid8) as status', [change])
      .catch(failOutOfReach);
    const status = rows[0]!.status;
    if (status === 'committed' || status === 'aborted') return status === 'committed';
    // PostgreSQL hasn't noticed yet that the connection is gone.
    await wait(100 * attempt);
  }
  throw new OutOfReach('A connection to the database was cut, and a change may have been lost with it');
}

const transactionOn = (client: PoolClient): Transaction => ({
  async query<Row>(text: string, values?: unknown[]) {
    const { rows, rowCount } = await client.query(text, values);
    return { rows: rows as Row[], affectedRows: rowCount ?? 0 };
  },
  exec: (text) => client.query(text),
});

function outOfReach(cause: Error): OutOfReach {
  return new OutOfReach(`The database is out of reach: ${cause.message}`, { cause });
}

function failOutOfReach(cause: Error): never {
  throw outOfReach(cause);
}

/**
 * Identifies a database by the time of its first migration, which stays the same when the content is moved to another
 * server.
 */
async function idOf(transact: Transact): Promise<string> {
  const { rows } = await transact((transaction) =>
    transaction.query<{ made: string }>(
      'select (extract(epoch from min(applied_at)) * 1000000)::bigint::text as made from migrations.applied',
    ),
  );
  return rows[0]!.made;
}
