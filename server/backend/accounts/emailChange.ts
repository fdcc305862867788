// Changes the e-mail address of an account. Both the new and the present one have to be proved, so that neither a
// stolen session nor a typing mistake takes the account away.
import type { Sender } from '../../http/sender.ts';
import type { UserClaims } from '../caller.ts';
import type { Database, Transaction } from '../database.ts';
import { checkAddress, checkSession, type Mail } from './accounts.ts';
import { codeMail } from './codeMails.ts';
import type { Codes } from './codes.ts';
import type { RateLimits } from './rateLimits.ts';
import { Refusal } from './refusal.ts';
import type { Session, Sessions } from './sessions.ts';
import { readUser, type User } from './users.ts';

interface Parts {
  database: Database;
  codes: Codes;
  limits: RateLimits;
  sessions: Sessions;
  now(): number;
  sendMail(mail: Mail): Promise<void>;
}

interface Changing {
  id: string;
  email: string;
  email_change: string;
}

/** Codes that one user asks for, and those that all users together have sent to one address. */
const MAILS = { kind: 'codes for another address', most: 5, minutes: 10 };
const MAILS_TO_ONE = { kind: 'codes to a wanted address', most: 10, minutes: 24 * 60 };

/** The answer to the first of the two codes, whichever of the addresses it was for. */
const HALF_DONE = { msg: 'Code accepted. Please type in the code sent to the other address.', code: 200 };

export class EmailChanges {
  readonly #parts: Parts;
  readonly #codes: Codes;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#codes = parts.codes;
  }

  /** Mails a code to each address. Asked again, it sends new ones. */
  async request(claims: UserClaims, givenEmail: string, languages: string | null): Promise<User> {
    const wanted = checkAddress(givenEmail);
    const isCounted = await this.#parts.limits.takeAll([
      [MAILS, claims.sub],
      [MAILS_TO_ONE, wanted],
    ]);
    if (!isCounted) {
      throw new Refusal(429, 'over_email_send_rate_limit', 'Wait before you ask for another code.');
    }
    const { user, codes } = await this.#parts.database.transaction(async (transaction) => {
      await checkSession(transaction, claims);
      if (await isTaken(transaction, wanted)) throw TAKEN;
      await transaction.query('update auth.users set email_change = $2, updated_at = $3 where id = $1', [
        claims.sub,
        wanted,
        new Date(this.#parts.now()),
      ]);
      const user = await readUser(transaction, claims.sub);
      const codes = [
        [wanted, await this.#codes.issue(transaction, claims.sub, 'email_change_new')],
        [user.email, await this.#codes.issue(transaction, claims.sub, 'email_change_current')],
      ] as const;
      return { user, codes };
    });
    for (const [to, code] of codes) {
      await this.#parts.sendMail({ to, ...codeMail(code, 'email_change_new', languages) });
    }
    return user;
  }

  /** Checks the code for one of the two addresses. The second right code changes the account and returns a session. */
  async verify(givenEmail: string, code: string, sender: Sender): Promise<Session | typeof HALF_DONE> {
    const email = givenEmail.trim().toLowerCase();
    const { rows } = await this.#parts.database.query<Changing>(
      'select id, email, email_change from auth.users where email_change is not null and $1 in (email, email_change)',
      [email],
    );
    let result: Session | typeof HALF_DONE | 'taken' | undefined;
    // Several may want the same address; each has a code of its own.
    for (const account of rows) {
      const type = email === account.email ? 'email_change_current' : 'email_change_new';
      if (!(await this.#codes.isRight(account, type, code, sender))) continue;
      result = await this.#parts.database.transaction(async (transaction) =>
        (await this.#codes.use(transaction, account.id, type, code))
          ? this.#advance(transaction, account)
          : undefined,
      );
      break;
    }
    if (result === undefined) throw new Refusal(403, 'otp_expired', 'Token has expired or is invalid');
    if (result === 'taken') throw TAKEN;
    return result;
  }

  async #advance(transaction: Transaction, { id, email_change: wanted }: Changing) {
    const { rows } = await transaction.query(
      `select from auth.one_time_tokens where user_id = $1 and token_type in ('email_change_new', 'email_change_current')`,
      [id],
    );
    if (rows.length) return HALF_DONE;
    // Somebody may have signed up with it meanwhile.
    const taken = await isTaken(transaction, wanted);
    const now = new Date(this.#parts.now());
    await transaction.query(
      `update auth.users set email = case when $3 then email else email_change end, email_change = null, updated_at = $2
       where id = $1`,
      [id, now, taken],
    );
    if (taken) return 'taken';
    await transaction.query(
      `update auth.identities set identity_data = identity_data || jsonb_build_object('email', $2::text), updated_at = $3
       where user_id = $1 and provider = 'email'`,
      [id, wanted, now],
    );
    return this.#parts.sessions.start(transaction, id);
  }
}

const TAKEN = new Refusal(422, 'email_exists', 'A user with this email address has already been registered');

async function isTaken(transaction: Transaction, email: string): Promise<boolean> {
  return (await transaction.query('select from auth.users where email = $1', [email])).rows.length > 0;
}
