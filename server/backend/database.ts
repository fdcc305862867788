// The backend's database: a Postgres in this process, or a PostgreSQL server elsewhere. Every request runs as the role
// of its key or token, so that the rights and policies in the migrations decide what it sees and changes.
import { TokenRefused, type Caller } from './caller.ts';
import { openEmbedded } from './database/embedded.ts';
import { openPostgres } from './database/postgres.ts';

export interface Transaction {
  /** `affectedRows` tells how many rows a change has hit. */
  query<Row>(text: string, values?: unknown[]): Promise<{ rows: Row[]; affectedRows?: number }>;
  /** Runs any number of statements, without parameters. */
  exec(text: string): Promise<unknown>;
}

/**
 * Runs the work in one transaction. After a deadlock the work is run again from its start, so it must have no side
 * effects outside the database.
 */
export type Transact = <Result>(work: (transaction: Transaction) => Promise<Result>) => Promise<Result>;

/** One kind of database, embedded or on a PostgreSQL server. */
export interface Connection {
  transaction: Transact;
  /** Whether other servers may use the same database, each with a data folder of its own. */
  isShared: boolean;
  /**
   * The name of the folder for stored files. Each database has its own, so that files never get mixed up with those of
   * another.
   */
  files: string;
  close(): Promise<void>;
}

export interface Database extends Connection {
  /**
   * Runs with the rights of the database's owner: for the backend's own tables, never for statements that a request has
   * shaped.
   */
  transaction: Transact;
  /** The same for a single statement. */
  query: Transaction['query'];
  /**
   * Runs with the caller's rights. Throws TokenRefused when the caller's session has ended: an access token is valid
   * for up to an hour longer, and may have been stolen.
   */
  as<Result>(caller: Caller, work: (transaction: Transaction) => Promise<Result>): Promise<Result>;
}

interface Place {
  /** The folder of the embedded database. */
  folder: string;
  /** The address of a PostgreSQL server, which is used instead of the embedded database. */
  url?: string;
}

export async function openDatabase(
  { folder, url }: Place,
  say: (progress: string) => void,
): Promise<Database> {
  const connection = url ? await openPostgres(url) : await openEmbedded(folder, say);
  return {
    ...connection,
    query: (text, values) => connection.transaction((transaction) => transaction.query(text, values)),
    as: ({ role, claims }, work) =>
      connection.transaction(async (transaction) => {
        const session = 'session_id' in claims && claims.session_id ? claims : undefined;
        const { rows } = await transaction.query<{ stands: boolean }>(
          `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true),
             $3::uuid is null or exists (select from auth.sessions where id = $3 and user_id = $4) as stands`,
          [role, JSON.stringify(claims), session?.session_id, session?.sub],
        );
        if (!rows[0]!.stands) throw new TokenRefused('ended');
        return work(transaction);
      }),
  };
}
