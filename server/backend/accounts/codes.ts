// The codes that are mailed to prove an address: short-lived, good for a few tries, and never kept as they are.
import { randomInt } from 'node:crypto';
import type { Database, Transaction } from '../database.ts';
import type { Secrets } from '../secrets.ts';
import type { Limits } from './limits.ts';
import { customerOf, type KnownNetworks } from './networks.ts';
import { tooMany } from './refusal.ts';

/** What a code is for. */
export type CodeType = 'signup' | 'recovery' | 'email_change_new' | 'email_change_current';

const DIGITS = 8;
export const LIFE_MINUTES = 10;

/** Of one code: by each machine, and by all strangers together. */
const TRIES = { kind: 'tries of a code', most: 5, minutes: LIFE_MINUTES };
const STRANGERS_TRIES = { kind: "strangers' tries of a code", most: 10, minutes: LIFE_MINUTES };
/** By one customer of a provider, of any code. */
const WRONG_CODES = { kind: 'wrong codes', most: 20, minutes: 10 };

interface Parts {
  database: Database;
  secrets: Secrets;
  limits: Limits;
  networks: KnownNetworks;
  now(): number;
}

export class Codes {
  readonly #parts: Parts;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /**
   * Makes a new code, which takes the place of an earlier one. `isOwn`: asked for from where the account has been signed
   * in to before; what strangers ask for leaves it alone.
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

  /** Whether the code is right. Each answer costs a try. */
  async isRight(
    { id, email }: { id: string; email: string },
    type: CodeType,
    code: string,
    sender: string,
  ): Promise<boolean> {
    const { database, secrets, limits, networks } = this.#parts;
    const { rows } = await database.query<{ token_hash: string }>(
      `select token_hash from auth.one_time_tokens where user_id = $1 and token_type = $2 and expires_at > $3
       order by is_own`,
      [id, type, this.#after(0)],
    );
    if (!rows.length) return false;
    const codes = rows.map(({ token_hash }) => token_hash).join();
    if (!(await limits.take(TRIES, `${sender} ${codes}`))) return false;
    const isStranger = !(await networks.isKnown(email, sender));
    const customer = customerOf(sender);
    if (isStranger) {
      if (!(await limits.take(WRONG_CODES, customer))) throw tooMany();
      if (!(await limits.take(STRANGERS_TRIES, codes))) return false;
    }
    const isRight = rows.some(({ token_hash }) =>
      secrets.isSigned('code', signed(id, type, code), token_hash),
    );
    if (isRight && isStranger) await limits.giveBack(WRONG_CODES, customer);
    return isRight;
  }

  /** Uses a code up that was right, with any other for the same. False when it is gone meanwhile. */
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

/** Kept signed and not merely hashed, since anyone could hash all codes and compare. */
const signed = (userId: string, type: CodeType, code: string) => `${userId} ${type} ${code}`;
