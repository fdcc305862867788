import { createHash } from 'node:crypto';
import type { Database } from '../database.ts';

/** A rate limit: each sender may do something `most` times within `minutes`. */
export interface RateLimit {
  /** The name of the counter. Limits with the same name share their counts. */
  kind: string;
  most: number;
  minutes: number;
}

/** Counts attempts for rate limits, in the database, so that all servers that share it count together. */
export class RateLimits {
  readonly #database: Database;
  readonly #now: () => number;

  constructor(database: Database, now: () => number) {
    this.#database = database;
    this.#now = now;
  }

  /** Counts an attempt of `who`. Returns false, and counts nothing, when the limit is reached. */
  async take({ kind, most, minutes }: RateLimit, who: string): Promise<boolean> {
    const { rows } = await this.#database.query<{ taken: boolean }>(
      `select private.take_attempt($1, $2, $3, make_interval(mins => $4), $5) as taken`,
      [kind, named(who), most, minutes, new Date(this.#now())],
    );
    return rows[0]!.taken;
  }

  /** Takes back an attempt that `take` has counted. */
  async giveBack({ kind }: RateLimit, who: string): Promise<void> {
    await this.#database.query(
      'update private.attempts set count = count - 1 where kind = $1 and who = $2 and count > 0',
      [kind, named(who)],
    );
  }
}

/**
 * Hashes the name of a counted person or machine: addresses needn't be readable in the database, and some of them are
 * long.
 */
const named = (who: string) => createHash('sha256').update(who).digest('base64url');
