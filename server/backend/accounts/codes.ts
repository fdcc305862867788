// The codes that are mailed to prove an address: short-lived, good for a few tries, and never kept as they are.
import { randomInt } from 'node:crypto';
import type { Transaction } from '../database.ts';
import type { Secrets } from '../secrets.ts';
import { Limit } from './limit.ts';

/** What a code is for. */
export type CodeType = 'signup' | 'recovery' | 'email_change_new' | 'email_change_current';

const LIFE_MINUTES = 10;
/** Strangers that try it must not use up the owner's tries. */
const TRIES = { each: 5, all: 10 };

export class Codes {
  readonly #secrets: Secrets;
  readonly #now: () => number;
  readonly #tries: Limit;

  constructor(secrets: Secrets, now: () => number) {
    this.#secrets = secrets;
    this.#now = now;
    this.#tries = new Limit(TRIES.each, LIFE_MINUTES * 60_000, now);
  }

  /** Makes a new code, which takes the place of an earlier one. */
  async issue(transaction: Transaction, userId: string, type: CodeType): Promise<string> {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    await transaction.query(
      `insert into auth.one_time_tokens (user_id, token_type, token_hash, tries_left, expires_at)
       values ($1, $2, $3, $4, $5)
       on conflict (user_id, token_type) do update
       set token_hash = excluded.token_hash, tries_left = excluded.tries_left, expires_at = excluded.expires_at`,
      [
        userId,
        type,
        this.#secrets.sign('code', signed(userId, type, code)),
        TRIES.all,
        new Date(this.#now() + LIFE_MINUTES * 60_000),
      ],
    );
    return code;
  }

  /** Uses a code up. A wrong one costs a try, so the transaction has to be committed either way. */
  async redeem(
    transaction: Transaction,
    userId: string,
    type: CodeType,
    code: string,
    sender: string,
  ): Promise<boolean> {
    const issued = await transaction.query<{ token_hash: string }>(
      'select token_hash from auth.one_time_tokens where user_id = $1 and token_type = $2',
      [userId, type],
    );
    if (!this.#tries.take(`${sender} ${issued.rows[0]?.token_hash}`)) return false;
    const { rows } = await transaction.query<{ token_hash: string }>(
      `update auth.one_time_tokens set tries_left = tries_left - 1
       where user_id = $1 and token_type = $2 and tries_left > 0 and expires_at > $3 returning token_hash`,
      [userId, type, new Date(this.#now())],
    );
    const kept = rows[0]?.token_hash;
    if (!kept || !this.#secrets.isSigned('code', signed(userId, type, code), kept)) return false;
    await transaction.query('delete from auth.one_time_tokens where user_id = $1 and token_type = $2', [
      userId,
      type,
    ]);
    return true;
  }
}

/** Kept signed and not merely hashed, since anyone could hash a million codes and compare. */
const signed = (userId: string, type: CodeType, code: string) => `${userId} ${type} ${code}`;

const SUBJECTS: Record<CodeType, string> = {
  signup: 'Your Varnelle code',
  recovery: 'Your code for a new Varnelle password',
  email_change_new: 'Your code for another Varnelle address',
  email_change_current: 'Your code for another Varnelle address',
};

export const codeMail = (code: string, type: CodeType) => ({
  subject: SUBJECTS[type],
  text: `${code} is your code.\n\nIt works for ${LIFE_MINUTES} minutes. If you didn't ask for it, ignore this mail.\n`,
});
