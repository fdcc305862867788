// Signing in with an account of Google or Apple.
import type { UserClaims } from '../caller.ts';
import type { Database, Transaction } from '../database.ts';
import { checkAddress, checkSession } from './accounts.ts';
import { readIdToken, type Identity, type IdentityServices } from './idTokens.ts';
import { Refusal } from './refusal.ts';
import type { Session, Sessions } from './sessions.ts';

interface Parts {
  database: Database;
  sessions: Sessions;
  services: IdentityServices;
  /**
   * Milliseconds, as from `Date.now`. It is called apart from its object, so it mustn't rely on
   * `this`.
   */
  now(): number;
}

type Provider = 'google' | 'apple';

export class SocialSignIn {
  readonly #parts: Parts;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Signs in with an ID token. With a signed-in caller, links the Google or Apple account to the caller's instead. */
  async signIn(provider: string, token: string, nonce: string, caller?: UserClaims): Promise<Session> {
    const { database, sessions, services, now } = this.#parts;
    if (provider !== 'google' && provider !== 'apple') {
      throw new Refusal(400, 'provider_disabled', 'Provider is not enabled');
    }
    // Reading the token needs no database, so a token that is refused never opens a transaction.
    const identity = readIdToken(services, provider, token, { nonce, now: now() });
    // Account, identity and session belong to one transaction, so a failure in a later step
    // doesn't leave an account without its identity.
    return database.transaction(async (transaction) => {
      // An access token stays valid for up to an hour, even when its session has ended meanwhile,
      // so the session is checked as well.
      if (caller) await checkSession(transaction, caller);
      const owner = await ownerOf(transaction, provider, identity.sub);
      // Linking an account that is the caller's already is no error: it just renews the stored
      // identity.
      if (caller && owner && owner !== caller.sub) {
        throw new Refusal(422, 'identity_already_exists', 'Identity is already linked to another user');
      }
      const at = new Date(now());
      // A known identity leads to its account even if its address has changed since. The address
      // decides only when there is neither an owner nor a caller, so linking also works with an
      // address that isn't verified.
      const userId = owner ?? caller?.sub ?? (await accountFor(transaction, identity, at));
      // The session's answer contains the user with all identities, so the new one has to be
      // stored before `start` reads them.
      await keepIdentity(transaction, userId, provider, identity, at);
      return sessions.start(transaction, userId);
    });
  }
}

/**
 * A subject is unique only within its provider, so both are compared.
 */
async function ownerOf(transaction: Transaction, provider: Provider, subject: string) {
  const { rows } = await transaction.query<{ user_id: string }>(
    'select user_id from auth.identities where provider = $1 and provider_id = $2',
    [provider, subject],
  );
  return rows[0]?.user_id;
}

/**
 * Finds the account with the same address, or creates one. If nobody had confirmed that address, somebody else may have
 * signed up with it and chosen a password, in the hope that its owner would come later. That password is dropped.
 */
async function accountFor(transaction: Transaction, identity: Identity, now: Date): Promise<string> {
  if (!identity.email_verified)
    throw new Refusal(400, 'provider_email_needs_verification', 'Unverified email');
  // `known` is the row as it was and `excluded` the one that was to be inserted. Both assignments
  // see the old `email_confirmed_at`, so their order doesn't matter: for an unconfirmed account
  // the `case` yields null and the time becomes `now`. A confirmed account keeps both values.
  const { rows } = await transaction.query<{ id: string }>(
    `insert into auth.users as known (email, email_confirmed_at, created_at, updated_at) values ($1, $2, $2, $2)
     on conflict (email) do update set
       encrypted_password = case when known.email_confirmed_at is not null then known.encrypted_password end,
       email_confirmed_at = coalesce(known.email_confirmed_at, excluded.email_confirmed_at)
     returning id`,
    [checkAddress(identity.email), now],
  );
  return rows[0]!.id;
}

async function keepIdentity(
  transaction: Transaction,
  userId: string,
  provider: Provider,
  { sub, email, email_verified }: Identity,
  now: Date,
) {
  // On a conflict `user_id` stays as it is. That is right because `signIn` has already made sure
  // that an existing identity belongs to this user.
  await transaction.query(
    `insert into auth.identities (user_id, provider, provider_id, identity_data, last_sign_in_at, created_at, updated_at)
     values ($1, $2, $3, $4, $5, $5, $5)
     on conflict (provider, provider_id) do update
       set identity_data = excluded.identity_data, last_sign_in_at = excluded.last_sign_in_at`,
    [userId, provider, sub, { sub, email, email_verified }, now],
  );
  // Runs after the insert because it collects the providers from the stored identities. `provider`
  // keeps its first value: an account opened with Google that links Apple has "google" there and
  // both in `providers`.
  await transaction.query(
    `update auth.users set updated_at = $2, raw_app_meta_data = raw_app_meta_data || jsonb_build_object(
       'provider', coalesce(raw_app_meta_data -> 'provider', to_jsonb($3::text)),
       'providers', (select jsonb_agg(provider order by created_at) from auth.identities where user_id = $1))
     where id = $1`,
    [userId, now, provider],
  );
}
