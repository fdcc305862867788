// A PostgreSQL server elsewhere, used through a pool of connections.
import { setTimeout as wait } from 'node:timers/promises';
import { Pool, types, type PoolClient } from 'pg';
import { CannotStart } from '../../settings.js';
import type { Connection, Transact, Transaction } from '../database.ts';
import { migrate } from '../migrations.ts';
import { OutOfReach } from '../outOfReach.ts';

/** The oldest PostgreSQL version with `unique nulls not distinct` and `on delete set null` for single columns. */
const OLDEST = 15;

/**
 * The size of the pool: enough that a save finds a free connection. PostgreSQL allows a hundred, and other servers need
 * theirs.
 */
const CONNECTIONS = 20;

/** The role that owns the content of the database and has no rights beyond it. */
const SERVER_ROLE = 'varnelle_server';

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
    connectionString: url,
    max: CONNECTIONS,
    connectionTimeoutMillis: 10_000,
    keepAlive: true,
    types: typesLikeEmbedded,
  });
  // Ignores errors of idle connections, since the pool replaces them when they are needed. Without a listener such an
  // error would end the process.
  pool.on('error', () => {});
  pool.on('connect', (client) => void client.on('error', () => {}));
  const transaction = transactOn(pool, { role: SERVER_ROLE, longest: LONGEST_STATEMENT });
  try {
    const { rows } = await pool.query<{ version: string; superuser: boolean }>(
      `select current_setting('server_version_num') as version, rolsuper as superuser
       from pg_roles where rolname = current_user`,
    );
    const version = Math.floor(Number(rows[0]!.version) / 10_000);
    if (version < OLDEST) throw refuse(`is PostgreSQL ${version}, and ${OLDEST} is the oldest that will do`);
    if (!rows[0]!.superuser)
      throw refuse('has to be opened as a superuser, which makes the roles of its users');
    // Migrations have no time limit, since a new index on a large table may take long.
    const asSuperuser = transactOn(pool, { longest: 0 });
    await migrate(asSuperuser);
    await asSuperuser((transaction) => transaction.query('select migrations.hand_over()'));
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

function transactOn(pool: Pool, { role, longest }: { role?: string; longest: number }): Transact {
  const begin = `begin; set local statement_timeout = ${longest}`;
  return async (work) => {
    for (let attempt = 1; ; attempt++) {
      const client = await reach(() => pool.connect());
      let broken = false;
      try {
        await reach(() => client.query(role ? `${begin}; set local session authorization ${role}` : begin));
        const result = await work(transactionOn(client));
        await reach(() => client.query('commit'));
        return result;
      } catch (error) {
        await client.query('rollback').catch(() => (broken = true));
        const isRetryable = RETRYABLE.includes((error as { code?: string }).code ?? '');
        if (!isRetryable || attempt === ATTEMPTS) throw error;
      } finally {
        client.release(broken);
      }
      await wait(Math.random() * 20 * attempt);
    }
  };
}

const transactionOn = (client: PoolClient): Transaction => ({
  async query<Row>(text: string, values?: unknown[]) {
    const { rows, rowCount } = await reach(() => client.query(text, values));
    return { rows: rows as Row[], affectedRows: rowCount ?? 0 };
  },
  exec: (text) => reach(() => client.query(text)),
});

/**
 * Tells errors of a statement from a lost connection, which becomes OutOfReach. Only errors that Postgres itself
 * reports have a severity, and FATAL ones end the connection.
 */
async function reach<Result>(ask: () => Promise<Result>): Promise<Result> {
  try {
    return await ask();
  } catch (cause) {
    const { severity } = cause as { severity?: string };
    if (severity && severity !== 'FATAL') throw cause;
    throw new OutOfReach(`The database is out of reach: ${(cause as Error).message}`, { cause });
  }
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
