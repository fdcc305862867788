// One-time codes, mailed to prove an address. They expire soon, allow few tries, and only their signatures are stored.
import { randomInt } from 'node:crypto';
import type { Sender } from '../../http/sender.ts';
import type { Database, Transaction } from '../database.ts';
import type { Secrets } from '../secrets.ts';
import type { RateLimits, SenderLimit } from './rateLimits.ts';
import type { KnownNetworks } from './networks.ts';
import { tooMany } from './refusal.ts';

export type CodeType = 'signup' | 'recovery' | 'email_change_new' | 'email_change_current';

const DIGITS = 8;
export const LIFE_MINUTES = 10;

/** Tries of one code: by each network, and by all unknown networks together. */
const TRIES = { kind: 'tries of a code', most: 5, minutes: LIFE_MINUTES };
const STRANGERS_TRIES = { kind: "strangers' tries of a code", most: 10, minutes: LIFE_MINUTES };
/** Wrong codes for any account. */
const WRONG_CODES: SenderLimit = { kind: 'wrong codes', most: { network: 20, customer: 100 }, minutes: 10 };

interface Parts {
  database: Database;
  secrets: Secrets;
  limits: RateLimits;
  networks: KnownNetworks;
  now(): number;
}

export class Codes {
  readonly #parts: Parts;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /**
   * Issues a new code, which replaces an earlier one. `isOwn` tells that a network known to the account asked for it; a
   * stranger's request doesn't replace such a code.
   */
  async issue(transaction: Transaction, userId: string, type: CodeType, isOwn = false): Promise<string> {
    const code = String(randomInt(10 ** DIGITS)).padStart(DIGITS, '0');
    await transaction.query(
      `insert into auth.one_time_tokens (user_id, token_type, is_own, token_hash, expires_at)
       values ($1, $2, $3, $4, $5) on conflict (user_id, token_type, is_own) do update
       set token_hash = excluded.token_hash, expires_at = excluded.expires_at`,
      [userId, type, isOwn, this.#sign(userId, type, code), this.#after(LIFE_MINUTES)],
    );
    return code;
  }

  /** Checks a code without using it up. Each call counts as a try. */
  async isRight(
    { id, email }: { id: string; email: string },
    type: CodeType,
    code: string,
    sender: Sender,
  ): Promise<boolean> {
    const { database, secrets, limits, networks } = this.#parts;
    const { rows } = await database.query<{ token_hash: string }>(
      `select token_hash from auth.one_time_tokens where user_id = $1 and token_type = $2 and expires_at > $3
       order by is_own`,
      [id, type, this.#after(0)],
    );
    if (!rows.length) return false;
    const codes = rows.map(({ token_hash }) => token_hash).join();
    if (!(await limits.take(TRIES, `${sender.network} ${codes}`))) return false;
    let giveBack: (() => Promise<void>) | undefined;
    if (!(await networks.isKnown(email, sender))) {
      giveBack = await limits.takeFrom(WRONG_CODES, sender);
      if (!giveBack) throw tooMany();
      if (!(await limits.take(STRANGERS_TRIES, codes))) return false;
    }
    const isRight = rows.some(({ token_hash }) =>
      secrets.isSigned('code', signed(id, type, code), token_hash),
    );
    if (isRight) await giveBack?.();
    return isRight;
  }

  /**
   * Uses up a right code, and every other code for the same purpose. Returns false when a concurrent request used it
   * first.
   */
  async use(transaction: Transaction, userId: string, type: CodeType, code: string): Promise<boolean> {
    const used = await transaction.query(
      'delete from auth.one_time_tokens where user_id = $1 and token_type = $2 and token_hash = $3',
      [userId, type, this.#sign(userId, type, code)],
    );
    if (!used.affectedRows) return false;
    await transaction.query('delete from auth.one_time_tokens where user_id = $1 and token_type = $2', [
      userId,
      type,
    ]);
    return true;
  }

  #sign(userId: string, type: CodeType, code: string): string {
    return this.#parts.secrets.sign('code', signed(userId, type, code));
  }

  #after(minutes: number): Date {
    return new Date(this.#parts.now() + minutes * 60_000);
  }
}

/**
 * The text that is signed for a code. A plain hash would not do: anyone could hash all 100 million codes and compare.
 */
const signed = (userId: string, type: CodeType, code: string) => `${userId} ${type} ${code}`;
