import { createHash } from 'node:crypto';
import type { Database } from '../database.ts';

/** So many times within so many minutes, for each that it is asked about. */
export interface Limit {
  /** What is counted; two limits of one name share their counts. */
  kind: string;
  most: number;
  minutes: number;
}

/** What may happen only so often. Counted in the database, where all servers that work on it meet. */
export class Limits {
  readonly #database: Database;
  readonly #now: () => number;

  constructor(database: Database, now: () => number) {
    this.#database = database;
    this.#now = now;
  }

  /** Counts one more for whoever it is, unless it would be one too many. */
  async take({ kind, most, minutes }: Limit, who: string): Promise<boolean> {
    const { rows } = await this.#database.query<{ taken: boolean }>(
      `select private.take_attempt($1, $2, $3, make_interval(mins => $4), $5) as taken`,
      [kind, named(who), most, minutes, new Date(this.#now())],
    );
    return rows[0]!.taken;
  }

  /** Takes the last time back. */
  async giveBack({ kind }: Limit, who: string): Promise<void> {
    await this.#database.query(
      'update private.attempts set count = count - 1 where kind = $1 and who = $2 and count > 0',
      [kind, named(who)],
    );
  }
}

/** Addresses of people and machines needn't be readable there, and some of what is sent is long. */
const named = (who: string) => createHash('sha256').update(who).digest('base64url');
