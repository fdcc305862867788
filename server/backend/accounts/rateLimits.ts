import { createHash } from 'node:crypto';
import type { Sender } from '../../http/sender.ts';
import type { Database } from '../database.ts';

/** A rate limit: whoever is counted may do something `most` times within `minutes`. */
export interface RateLimit {
  /** The name of the counter. Limits with the same name share their counts. */
  kind: string;
  most: number;
  minutes: number;
}

/** A rate limit for what needs no account. It counts the sender's network, its customer, and all senders together. */
export interface SenderLimit extends Omit<RateLimit, 'most'> {
  most: { network: number; customer: number; all?: number };
}

/** Takes back an attempt that has been counted. */
type GiveBack = () => Promise<void>;

export type Count = [limit: RateLimit, who: string];

/** Counts attempts for rate limits, in the database, so that all servers that share it count together. */
export class RateLimits {
  readonly #database: Database;
  readonly #now: () => number;

  constructor(database: Database, now: () => number) {
    this.#database = database;
    this.#now = now;
  }

  /** Counts an attempt of `who`, such as a user. Returns false, and counts nothing, when the limit is reached. */
  async take({ kind, most, minutes }: RateLimit, who: string): Promise<boolean> {
    const { rows } = await this.#database.query<{ taken: boolean }>(
      `select private.take_attempt($1, $2, $3, make_interval(mins => $4), $5) as taken`,
      [kind, named(who), most, minutes, new Date(this.#now())],
    );
    return rows[0]!.taken;
  }

  /** Counts an attempt without an account, as `takeAll` does. */
  takeFrom(limit: SenderLimit, sender: Sender): Promise<GiveBack | undefined> {
    return this.takeAll(countsOf(limit, sender));
  }

  /** Counts an attempt towards several limits. Returns nothing, and counts nothing, when one of them is reached. */
  async takeAll(counts: readonly Count[]): Promise<GiveBack | undefined> {
    const taken: Count[] = [];
    const giveBack = async () => {
      for (const count of taken) await this.#giveBack(...count);
    };
    for (const count of counts) {
      if (await this.take(...count)) taken.push(count);
      else return void (await giveBack());
    }
    return giveBack;
  }

  async #giveBack({ kind }: RateLimit, who: string): Promise<void> {
    await this.#database.query(
      'update private.attempts set count = count - 1 where kind = $1 and who = $2 and count > 0',
      [kind, named(who)],
    );
  }
}

/** What an attempt of the sender counts towards, the narrowest first. */
export function countsOf({ kind, most, minutes }: SenderLimit, { network, customer }: Sender): Count[] {
  const limit = (of: keyof SenderLimit['most'], most: number) => ({ kind: `${kind}, ${of}`, most, minutes });
  return [
    [limit('network', most.network), network],
    [limit('customer', most.customer), customer],
    ...(most.all === undefined ? [] : [[limit('all', most.all), 'all'] satisfies Count]),
  ];
}

/**
 * Hashes the name of a counted person or machine: addresses needn't be readable in the database, and some of them are
 * long.
 */
export const named = (who: string): string => createHash('sha256').update(who).digest('base64url');
