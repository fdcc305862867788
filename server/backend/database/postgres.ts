// A Postgres server elsewhere, asked over several connections at once.
import { setTimeout as wait } from 'node:timers/promises';
import { Pool, types, type PoolClient } from 'pg';
import { CannotStart } from '../../settings.js';
import type { Connection, Transact, Transaction } from '../database.ts';
import { migrate } from '../migrations.ts';
import { OutOfReach } from '../outOfReach.ts';

/** Unique nulls and the clearing of single columns are that young. */
const OLDEST = 15;

/** Enough that a save finds one free. PostgreSQL takes a hundred, and other servers may need theirs. */
const CONNECTIONS = 20;

/** Owns what is in the database, and has no rights beyond it. */
const SERVER_ROLE = 'varnelle_server';

/** The app gives up on a request at the same time. */
const LONGEST_STATEMENT = 30_000;

/** Two transactions that each wait for the other's rows: one of them is ended, and can simply start anew. */
const CROSSED = ['40P01', '40001'];
const ATTEMPTS = 5;

/** As the embedded database answers them. */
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
  // A resting connection that ends is replaced when the next one is wanted. It may tell of its end more than once.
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
    // A new index on a large table takes its time.
    const asSuperuser = transactOn(pool, { longest: 0 });
    await migrate(asSuperuser);
    await asSuperuser((transaction) => transaction.query('select migrations.hand_over()'));
    const files = `files-${await birthOf(transaction)}`;
    return { transaction, isShared: true, files, close: () => pool.end() };
  } catch (error) {
    await pool.end();
    if (error instanceof CannotStart) throw error;
    // One host may have several addresses, each with a failure of its own.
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
        const isCrossed = CROSSED.includes((error as { code?: string }).code ?? '');
        if (!isCrossed || attempt === ATTEMPTS) throw error;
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

/** What Postgres itself refuses has a severity. Everything else is a lost connection, and so is what ends one. */
async function reach<Result>(ask: () => Promise<Result>): Promise<Result> {
  try {
    return await ask();
  } catch (cause) {
    const { severity } = cause as { severity?: string };
    if (severity && severity !== 'FATAL') throw cause;
    throw new OutOfReach(`The database is out of reach: ${(cause as Error).message}`, { cause });
  }
}

/** The moment of its making tells a database from others, and stays with its content wherever that goes. */
async function birthOf(transact: Transact): Promise<string> {
  const { rows } = await transact((transaction) =>
    transaction.query<{ made: string }>(
      'select (extract(epoch from min(applied_at)) * 1000000)::bigint::text as made from migrations.applied',
    ),
  );
  return rows[0]!.made;
}
