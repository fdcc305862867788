// Accounts of the app's older generation. A user who proves to own one gets it linked to their present account, and its
// lists imported.
import { randomUUID } from 'node:crypto';
import { senderAt, type Sender } from '../../http/sender.ts';
import { AddressLimit } from '../accounts/addressLimit.ts';
import type { RateLimits } from '../accounts/rateLimits.ts';
import type { KnownNetworks } from '../accounts/networks.ts';
import { hashPassword, isPassword } from '../accounts/passwords.ts';
import { readIdToken, type IdentityServices } from '../accounts/idTokens.ts';
import { Refusal } from '../accounts/refusal.ts';
import type { CardService } from '../../catalog/index.ts';
import type { Session, Sessions } from '../accounts/sessions.ts';
import { addEmailIdentity } from '../accounts/users.ts';
import type { Database, Transaction } from '../database.ts';
import { Refused } from '../functions/refused.ts';
import { translateCopies, translationsFor } from './printings.ts';

interface OlderCard {
  /** Missing when the catalogue has no such card any more. */
  id?: number;
  name: string;
  /** The older generation's code for the printing; missing for the usual one. */
  printing?: string;
  quantity: number;
}

export interface OlderContent {
  lists: { name: string; description?: string; cards: OlderCard[] }[];
  wishlist: OlderCard[];
}

interface OlderAccount {
  uid: string;
  email: string;
  email_verified: boolean;
  password_hash: string;
  created_at: Date;
  has_content: boolean;
  /** Whether an account of this generation is linked to it already. */
  is_linked: boolean;
}

interface Parts {
  database: Database;
  limits: RateLimits;
  networks: KnownNetworks;
  sessions: Sessions;
  services: IdentityServices;
  placesOf: CardService['placesOf'];
  now(): number;
}

const BY_EMAIL = `'{"provider": "email", "providers": ["email"]}'::jsonb`;
const READ = `select uid, email, email_verified, password_hash, created_at,
  jsonb_array_length(content -> 'lists') + jsonb_array_length(content -> 'wishlist') > 0 as has_content,
  exists (select from public.users where firebase_uid = uid) as is_linked
  from private.older_accounts`;

export class OlderAccounts {
  readonly #parts: Parts;
  readonly #guesses: AddressLimit;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#guesses = new AddressLimit(
      parts.limits,
      parts.networks,
      'older passwords',
      { each: 10, strangers: 50, any: { network: 60, customer: 300 } },
      5,
    );
  }

  /** Adds a sample account, for the developer console. Returns false when the address has one already. */
  async add(email: string, password: string, isVerified: boolean, content: OlderContent): Promise<boolean> {
    const hash = await hashPassword(password, senderAt(''));
    const { affectedRows } = await this.#parts.database.query(
      `insert into private.older_accounts (uid, email, email_verified, password_hash, content)
       values ($1, $2, $3, $4, $5) on conflict (email) do nothing`,
      [randomUUID(), email.trim().toLowerCase(), isVerified, hash, content],
    );
    return affectedRows === 1;
  }

  async byPassword(givenEmail: string, password: string, sender: Sender): Promise<OlderAccount> {
    const email = givenEmail.trim().toLowerCase();
    const giveBack = await this.#guesses.take(email, sender);
    if (!giveBack) throw new Refused('rate_limited', 429);
    const account = await this.#find('email', email);
    // An unknown address may answer faster here: anybody can find out by signing up whether an address is known.
    const isRight = account && (await isPassword(password, account.password_hash, sender));
    if (!isRight) throw new Refused('invalid_credentials', 401);
    await giveBack();
    return account;
  }

  async byToken(token: string): Promise<OlderAccount> {
    const { services, now } = this.#parts;
    let email: string;
    try {
      email = readIdToken(services, 'older', token, { now: now() }).email;
    } catch (error) {
      if (error instanceof Refusal) throw new Refused('invalid_token', 401);
      throw error;
    }
    const account = await this.#find('email', email);
    if (!account) throw new Refused('legacy_account_not_found', 404);
    return account;
  }

  /**
   * Finds the older account that belongs to a user: the linked one, or the one with the same address. `isProved` tells
   * whether the address is proved. A session that was opened with a code for a forgotten password proves it even if the
   * older generation never did.
   */
  async ofUser(
    userId: string,
    recoverySession: string | null,
  ): Promise<{ account?: OlderAccount; isLinked: boolean; isProved: boolean }> {
    const { rows } = await this.#parts.database.query<{
      email: string;
      firebase_uid: string | null;
      is_confirmed: boolean;
      is_recovered: boolean;
    }>(
      `select email, firebase_uid, email_confirmed_at is not null as is_confirmed,
         exists (select from auth.sessions where id = $2 and user_id = $1 and by_recovery) as is_recovered
       from auth.users join public.users using (id) where id = $1`,
      [userId, recoverySession],
    );
    const user = rows[0];
    if (!user) throw new Refused('invalid_token', 401);
    if (user.firebase_uid) {
      return { account: await this.#find('uid', user.firebase_uid), isLinked: true, isProved: true };
    }
    const account = await this.#find('email', user.email);
    const isProved = user.is_recovered || (user.is_confirmed && account?.email_verified === true);
    return { account, isLinked: false, isProved };
  }

  link(userId: string, account: OlderAccount): Promise<void> {
    return this.#parts.database.transaction((transaction) => link(transaction, userId, account));
  }

  /**
   * A first sign-in with Google or Apple may come from a user who has an account by another address, to which the older
   * account is linked. Then this deletes the new account and returns a session of the existing one; otherwise it
   * returns undefined.
   */
  signInToOwner(userId: string, account: OlderAccount): Promise<Session | undefined> {
    const { database, sessions } = this.#parts;
    return database.transaction(async (transaction) => {
      const { rows } = await transaction.query<{ id: string }>(
        `select owner.id from public.users as owner, public.users as newcomer
         where owner.firebase_uid = $2 and newcomer.id = $1 and owner.id <> newcomer.id
           and newcomer.legacy_checked_at is null and newcomer.username is null
           and exists (select from auth.identities where user_id = $1 and provider in ('google', 'apple'))
           and not exists (select from public.collections where user_id = $1)
           and not exists (select from public.watchlists where user_id = $1)`,
        [userId, account.uid],
      );
      const owner = rows[0];
      if (!owner) return undefined;
      await transaction.query('delete from auth.users where id = $1', [userId]);
      return sessions.start(transaction, owner.id);
    });
  }

  /** Imports the next lists from the linked older account. */
  async importLists(userId: string, names: { wishlist: string; untitledList: string }): Promise<object> {
    const { database, placesOf } = this.#parts;
    const { rows } = await database.query<{ uid: string }>(
      'select firebase_uid as uid from public.users where id = $1 and firebase_uid is not null',
      [userId],
    );
    if (!rows[0]) return { status: 'not_linked' };
    const { uid } = rows[0];
    const translations = await translationsFor(uid, database, placesOf);
    return database.transaction(async (transaction) => {
      const { rows } = await transaction.query<{ answer: object }>(
        'select private.import_older_account($1, $2, $3) as answer',
        [userId, names.wishlist, names.untitledList],
      );
      await translateCopies(transaction, uid, translations);
      return rows[0]!.answer;
    });
  }

  /**
   * Corrects the printings of copies that were imported before printings were translated. They have no price until
   * then.
   */
  async translateEarlierCopies(): Promise<void> {
    const { database, placesOf } = this.#parts;
    const { rows } = await database.query<{ uid: string }>(
      'select uid from private.older_accounts where lists_done > 0 and not are_printings_translated',
    );
    for (const { uid } of rows) {
      const translations = await translationsFor(uid, database, placesOf);
      await database.transaction((transaction) => translateCopies(transaction, uid, translations));
    }
  }

  noteChecked(userId: string) {
    return this.#parts.database.query(
      'update public.users set legacy_checked_at = clock_timestamp() where id = $1',
      [userId],
    );
  }

  /** Signs in to the account that the older one is linked to, and creates it if there is none. */
  signIn(account: OlderAccount): Promise<Session> {
    const { database, sessions, now } = this.#parts;
    return database.transaction(async (transaction) => {
      const userId =
        (await ownerOf(transaction, account)) ?? (await addUser(transaction, account, new Date(now())));
      return sessions.start(transaction, userId);
    });
  }

  /**
   * Creates an account with the older one's password and signs in to it. An existing account is never opened this way:
   * its owner may have changed the password because somebody else knew the older one.
   */
  signUp(account: OlderAccount): Promise<Session> {
    const { database, sessions, now } = this.#parts;
    return database.transaction(async (transaction) => {
      const owner = await ownerOf(transaction, account);
      if (owner) throw await existing(transaction, owner);
      return sessions.start(transaction, await addUser(transaction, account, new Date(now())));
    });
  }

  /**
   * Creates an account for an address that only has an older one, so that it can get a code for a new password. Nobody
   * can sign in to it before that.
   */
  async addSuccessor(givenEmail: string): Promise<void> {
    const { database, now } = this.#parts;
    const email = givenEmail.trim().toLowerCase();
    const at = new Date(now());
    await database.transaction(async (transaction) => {
      const { rows } = await transaction.query<{ id: string }>(
        `insert into auth.users (email, raw_app_meta_data, created_at, updated_at)
         select email, ${BY_EMAIL}, $2, $2 from private.older_accounts as older
         where email = $1 and not exists (select from public.users where firebase_uid = older.uid)
         on conflict (email) do nothing returning id`,
        [email, at],
      );
      if (rows[0]) await addEmailIdentity(transaction, rows[0].id, email, { isVerified: false, now: at });
    });
  }

  async #find(by: 'uid' | 'email', value: string): Promise<OlderAccount | undefined> {
    const { rows } = await this.#parts.database.query<OlderAccount>(`${READ} where ${by} = $1`, [value]);
    return rows[0];
  }
}

async function link(transaction: Transaction, userId: string, account: OlderAccount) {
  const owner = await transaction.query<{ id: string }>(
    'select id from public.users where firebase_uid = $1 and id <> $2',
    [account.uid, userId],
  );
  if (owner.rows.length) throw new Refused('already_linked_elsewhere', 409);
  await transaction.query(
    `update public.users set firebase_uid = $2, legacy_checked_at = clock_timestamp(), legacy_email_verified = $3,
       legacy_created_at = $4, v3_legacy_summary = $5 where id = $1`,
    [userId, account.uid, account.email_verified, account.created_at, { hasLegacyData: account.has_content }],
  );
}

async function ownerOf(transaction: Transaction, { uid }: OlderAccount): Promise<string | undefined> {
  const { rows } = await transaction.query<{ id: string }>(
    'select id from public.users where firebase_uid = $1',
    [uid],
  );
  return rows[0]?.id;
}

/** The refusal for an address that has an account, with the ways in which its owner can sign in. */
async function existing(transaction: Transaction, userId: string): Promise<Refused> {
  const { rows } = await transaction.query<{ methods: string[] }>(
    `select coalesce(array_agg(provider), '{}') as methods from auth.identities where user_id = $1`,
    [userId],
  );
  return new Refused('account_exists', 409, rows[0]);
}

/** Adds an account, which replaces one with the same address that was never confirmed, as any later sign-up does. */
async function addUser(transaction: Transaction, account: OlderAccount, now: Date): Promise<string> {
  const { email, password_hash } = account;
  const known = await transaction.query<{ id: string }>(
    'select id from auth.users where email = $1 and email_confirmed_at is not null',
    [email],
  );
  if (known.rows[0]) throw await existing(transaction, known.rows[0].id);
  // The older generation never confirmed this address. A mailed code for a new password does.
  if (!account.email_verified) throw new Refused('password_reset_required', 403);
  await transaction.query('delete from auth.users where email = $1', [email]);
  const { rows } = await transaction.query<{ id: string }>(
    `insert into auth.users (email, encrypted_password, email_confirmed_at, raw_app_meta_data, created_at, updated_at)
     values ($1, $2, $3, ${BY_EMAIL}, $3, $3) returning id`,
    [email, password_hash, now],
  );
  const { id } = rows[0]!;
  await addEmailIdentity(transaction, id, email, { isVerified: true, now });
  await link(transaction, id, account);
  return id;
}
