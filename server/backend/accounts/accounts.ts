// Accounts: sign-up, sign-in, passwords and mailed codes, for requests under /auth/v1/ and for the backend's functions.
import type { Sender } from '../../http/sender.ts';
import type { UserClaims } from '../caller.ts';
import type { Database, Transaction } from '../database.ts';
import { AddressLimit } from './addressLimit.ts';
import { codeMail } from './codeMails.ts';
import type { Codes, CodeType } from './codes.ts';
import type { RateLimits } from './rateLimits.ts';
import type { KnownNetworks } from './networks.ts';
import { checkNewPassword, hashPassword, isPassword } from './passwords.ts';
import { Refusal, tooMany } from './refusal.ts';
import type { Session, Sessions } from './sessions.ts';
import { addEmailIdentity, readUser, userOfTakenAddress, type User } from './users.ts';

export interface Mail {
  to: string;
  subject: string;
  text: string;
}

interface Parts {
  database: Database;
  codes: Codes;
  limits: RateLimits;
  networks: KnownNetworks;
  sessions: Sessions;
  now(): number;
  /** Fails while the mail server can't be reached. */
  reachMail(): Promise<void>;
  sendMail(mail: Mail): Promise<void>;
}

interface Account {
  id: string;
  email: string;
  encrypted_password: string | null;
  email_confirmed_at: Date | null;
}

/**
 * Several methods take `sender` for rate limits, and `languages`, its
 * Accept-Language header, for mails.
 */
export class Accounts {
  readonly #database: Database;
  readonly #codes: Codes;
  readonly #networks: KnownNetworks;
  readonly #sessions: Sessions;
  readonly #now: () => number;
  readonly #reachMail: Parts['reachMail'];
  readonly #sendMail: Parts['sendMail'];
  readonly #mails: AddressLimit;
  readonly #guesses: AddressLimit;

  constructor({ database, codes, limits, networks, sessions, now, reachMail, sendMail }: Parts) {
    this.#database = database;
    this.#codes = codes;
    this.#networks = networks;
    this.#sessions = sessions;
    this.#now = now;
    this.#reachMail = reachMail;
    this.#sendMail = sendMail;
    this.#mails = new AddressLimit(
      limits,
      networks,
      'codes',
      { each: 5, strangers: 10, any: { network: 100, customer: 300 } },
      10,
    );
    this.#guesses = new AddressLimit(
      limits,
      networks,
      'passwords',
      { each: 10, strangers: 50, any: { network: 60, customer: 300 } },
      5,
    );
  }

  async signUp(
    givenEmail: string,
    password: string,
    sender: Sender,
    languages: string | null,
  ): Promise<User> {
    const email = checkAddress(givenEmail);
    checkNewPassword(password);
    await this.#countMail(email, sender);
    const hash = await hashPassword(password, sender);
    const now = new Date(this.#now());
    const signedUp = await this.#database.transaction(async (transaction) => {
      const id = await addAccount(transaction, email, hash, now);
      return (
        id && {
          code: await this.#issueCode(transaction, id, 'signup'),
          user: await readUser(transaction, id),
        }
      );
    });
    if (!signedUp) return userOfTakenAddress(email, now);
    await this.#sendMail({ to: email, ...codeMail(signedUp.code, 'signup', languages) });
    return signedUp.user;
  }

  /**
   * Mails a new code. Without a fitting account it succeeds as well, so that nobody learns which addresses have one.
   */
  async sendCode(
    givenEmail: string,
    type: CodeType,
    sender: Sender,
    languages: string | null,
  ): Promise<void> {
    const email = checkAddress(givenEmail);
    await this.#countMail(email, sender);
    await this.#reachMail();
    const isOwn = await this.#networks.isKnown(email, sender);
    const code = await this.#database.transaction(async (transaction) => {
      const account = await findAccount(transaction, email);
      if (!account || (type === 'signup' && account.email_confirmed_at)) return undefined;
      return this.#issueCode(transaction, account.id, type, isOwn);
    });
    // Sending the mail isn't awaited: a slower answer would tell that the address has an account.
    if (code) {
      this.#sendMail({ to: email, ...codeMail(code, type, languages) }).catch((error: Error) =>
        console.error(error.message),
      );
    }
  }

  /** Signs in by a mailed code, which also proves the address. */
  async verify(email: string, type: CodeType, code: string, sender: Sender): Promise<Session> {
    const account = await findAccount(this.#database, email.trim().toLowerCase());
    const isRight = account && (await this.#codes.isRight(account, type, code, sender));
    const session =
      isRight &&
      (await this.#database.transaction(async (transaction) => {
        if (!(await this.#codes.use(transaction, account.id, type, code))) return undefined;
        await confirmAddress(transaction, account.id, type, new Date(this.#now()));
        return this.#sessions.start(transaction, account.id, type === 'recovery');
      }));
    if (!session) throw new Refusal(403, 'otp_expired', 'Token has expired or is invalid');
    return session;
  }

  async signIn(givenEmail: string, password: string, sender: Sender): Promise<Session> {
    const email = givenEmail.trim().toLowerCase();
    const giveBack = await this.#guesses.take(email, sender);
    if (!giveBack) throw tooMany();
    const account = await findAccount(this.#database, email);
    const isRight = await isPassword(password, account?.encrypted_password, sender);
    if (!isRight || !account) throw new Refusal(400, 'invalid_credentials', 'Invalid login credentials');
    await giveBack();
    if (!account.email_confirmed_at) throw new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
    return this.#database.transaction((transaction) => this.#sessions.start(transaction, account.id));
  }

  async refresh(refreshToken: string): Promise<Session> {
    const session = await this.#database.transaction((transaction) =>
      this.#sessions.refresh(transaction, refreshToken),
    );
    if (!session) {
      throw new Refusal(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
    }
    return session;
  }

  /**
   * Remembers the network after a sign-in, so that strangers who use up the account's rate limit don't lock its owner
   * out.
   */
  noteNetwork({ user }: Session, sender: Sender): Promise<void> {
    return this.#networks.note(user.id, sender);
  }

  user(claims: UserClaims): Promise<User> {
    return this.#database.transaction(async (transaction) => {
      await checkSession(transaction, claims);
      return readUser(transaction, claims.sub);
    });
  }

  /** Sets a new password, which ends the user's other sessions. */
  async changePassword(claims: UserClaims, password: string, sender: Sender): Promise<User> {
    checkNewPassword(password);
    const former = await this.#database.transaction(async (transaction) => {
      await checkSession(transaction, claims);
      const { rows } = await transaction.query<Pick<Account, 'encrypted_password'>>(
        'select encrypted_password from auth.users where id = $1',
        [claims.sub],
      );
      return rows[0]?.encrypted_password;
    });
    if (await isPassword(password, former, sender)) {
      throw new Refusal(422, 'same_password', 'New password should be different from the old password.');
    }
    const hash = await hashPassword(password, sender);
    return this.#database.transaction(async (transaction) => {
      await checkSession(transaction, claims);
      const now = new Date(this.#now());
      const { rows } = await transaction.query<{ email: string }>(
        'update auth.users set encrypted_password = $2, updated_at = $3 where id = $1 returning email',
        [claims.sub, hash, now],
      );
      // An account that was only used with Google or Apple until now can also sign in by password from here on.
      await addEmailIdentity(transaction, claims.sub, rows[0]!.email, { isVerified: true, now });
      await this.#sessions.end(transaction, claims, 'others');
      return readUser(transaction, claims.sub);
    });
  }

  async signOut(claims: UserClaims, scope: 'global' | 'local' | 'others'): Promise<void> {
    await this.#database.transaction(async (transaction) => {
      await checkSession(transaction, claims);
      await this.#sessions.end(transaction, claims, scope);
    });
  }

  async #countMail(email: string, sender: Sender) {
    if (await this.#mails.take(email, sender)) return;
    throw new Refusal(
      429,
      'over_email_send_rate_limit',
      'For security purposes, wait before you ask for another code.',
    );
  }

  async #issueCode(transaction: Transaction, userId: string, type: CodeType, isOwn = false): Promise<string> {
    const sent = type === 'signup' ? 'confirmation_sent_at' : 'recovery_sent_at';
    await transaction.query(`update auth.users set ${sent} = $2 where id = $1`, [
      userId,
      new Date(this.#now()),
    ]);
    return this.#codes.issue(transaction, userId, type, isOwn);
  }
}

const ADDRESS =
  /^[^\s@<>()[\]\\,;:"]{1,64}@([a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z][a-z0-9-]{0,61}[a-z0-9]$/;

export function checkAddress(given: string): string {
  const email = given.trim().toLowerCase();
  if (email.length > 254 || !ADDRESS.test(email)) {
    throw new Refusal(400, 'email_address_invalid', `Email address "${email}" is invalid`);
  }
  return email;
}

async function findAccount(
  database: Pick<Transaction, 'query'>,
  email: string,
): Promise<Account | undefined> {
  const { rows } = await database.query<Account>(
    'select id, email, encrypted_password, email_confirmed_at from auth.users where email = $1',
    [email],
  );
  return rows[0];
}

/**
 * Adds an unconfirmed account, which replaces an earlier unconfirmed one. Returns nothing when the address has a
 * confirmed one.
 */
async function addAccount(
  transaction: Transaction,
  email: string,
  passwordHash: string,
  now: Date,
): Promise<string | undefined> {
  const { rows } = await transaction.query<{ id: string }>(
    `insert into auth.users (email, encrypted_password, raw_app_meta_data, created_at, updated_at)
     values ($1, $2, '{"provider": "email", "providers": ["email"]}', $3, $3)
     on conflict (email) do update
     set encrypted_password = excluded.encrypted_password, password_doubtful = true, updated_at = excluded.updated_at
     where users.email_confirmed_at is null
     returning id`,
    [email, passwordHash, now],
  );
  const id = rows[0]?.id;
  if (!id) return undefined;
  await addEmailIdentity(transaction, id, email, { isVerified: false, now });
  return id;
}

/**
 * Confirms the account's address. The password is dropped when somebody else may have set it: otherwise they could open
 * the account that the address's owner has just confirmed. The app then sets the one that the owner has typed. A code
 * for a forgotten password leads to a new one anyway.
 */
async function confirmAddress(transaction: Transaction, userId: string, type: CodeType, now: Date) {
  await transaction.query(
    `update auth.users set email_confirmed_at = $2, updated_at = $2, password_doubtful = false,
       encrypted_password = case when not password_doubtful and $3 = 'signup' then encrypted_password end
     where id = $1 and email_confirmed_at is null`,
    [userId, now, type],
  );
  await transaction.query(
    `update auth.identities set identity_data = identity_data || '{"email_verified": true}', updated_at = $2
     where user_id = $1 and provider = 'email'`,
    [userId, now],
  );
}

/** Refuses an access token whose session has ended: the token itself stays valid for up to an hour after a sign-out. */
export async function checkSession(transaction: Transaction, { sub, session_id }: UserClaims) {
  const { rows } = await transaction.query<{ id: string | null }>(
    `select auth.sessions.id from auth.users
     left join auth.sessions on auth.sessions.user_id = auth.users.id and auth.sessions.id = $2
     where auth.users.id = $1`,
    [sub, session_id],
  );
  if (!rows[0]) throw new Refusal(403, 'user_not_found', 'User from sub claim in JWT does not exist');
  if (!rows[0].id) {
    throw new Refusal(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
  }
}
