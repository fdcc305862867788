// Where the backend keeps everything: a Postgres in this process, or one that runs elsewhere. Every request runs as the
// role of its key or token, so that the rights and policies in the migrations decide what it sees and changes.
import { TokenRefused, type Caller } from './caller.ts';
import { openEmbedded } from './database/embedded.ts';
import { openPostgres } from './database/postgres.ts';

export interface Transaction {
  /** `affectedRows` tells how many rows a change has hit. */
  query<Row>(text: string, values?: unknown[]): Promise<{ rows: Row[]; affectedRows?: number }>;
  /** Any number of statements, without values. */
  exec(text: string): Promise<unknown>;
}

/** Runs the work wholly or not at all. Work that met other work may be run again from its start. */
export type Transact = <Result>(work: (transaction: Transaction) => Promise<Result>) => Promise<Result>;

/** What is behind a database. */
export interface Connection {
  transaction: Transact;
  /** Other servers may work on it as well, with folders of their own. */
  isShared: boolean;
  /** The name of the folder for the files that its rows tell of. Another database's files are none of its own. */
  files: string;
  close(): Promise<void>;
}

export interface Database extends Connection {
  /** Runs as the owner of everything: for the service's own tables, never for what a request asks by itself. */
  transaction: Transact;
  /** The same for a statement that stands alone. */
  query: Transaction['query'];
  /**
   * Runs with the rights of whoever calls. Throws TokenRefused when their session has ended: an access token is good for
   * an hour, and may have been stolen.
   */
  as<Result>(caller: Caller, work: (transaction: Transaction) => Promise<Result>): Promise<Result>;
}

interface Place {
  /** Where the embedded one lies. */
  folder: string;
  /** Of a Postgres elsewhere, which takes its place. */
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
