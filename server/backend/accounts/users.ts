// Users, in the form in which the hosted service describes them.
import { randomUUID } from 'node:crypto';
import type { Transaction } from '../database.ts';

export interface User {
  id: string;
  aud: 'authenticated';
  role: 'authenticated';
  email: string;
  /** The address that replaces `email` once it has been confirmed. */
  new_email?: string;
  email_confirmed_at: Date | null;
  confirmation_sent_at: Date | null;
  recovery_sent_at: Date | null;
  last_sign_in_at: Date | null;
  app_metadata: Record<string, unknown>;
  user_metadata: Record<string, unknown>;
  identities: Record<string, unknown>[];
  created_at: Date;
  updated_at: Date;
}

export async function readUser(transaction: Transaction, id: string): Promise<User> {
  const users = await transaction.query<User>(
    `select id, 'authenticated' as aud, 'authenticated' as role, email, email_change as new_email, email_confirmed_at, confirmation_sent_at,
       recovery_sent_at, last_sign_in_at, raw_app_meta_data as app_metadata, raw_user_meta_data as user_metadata,
       created_at, updated_at
     from auth.users where id = $1`,
    [id],
  );
  const identities = await transaction.query<Record<string, unknown>>(
    `select id as identity_id, provider_id as id, user_id, provider, identity_data, last_sign_in_at, created_at,
       updated_at
     from auth.identities where user_id = $1 order by created_at, id`,
    [id],
  );
  return { ...users.rows[0]!, identities: identities.rows };
}

/** Adds the identity for signing in by e-mail address, unless the account has it already. */
export async function addEmailIdentity(
  transaction: Transaction,
  userId: string,
  email: string,
  { isVerified, now }: { isVerified: boolean; now: Date },
) {
  await transaction.query(
    `insert into auth.identities (user_id, provider, provider_id, identity_data, created_at, updated_at)
     values ($1::uuid, 'email', $1::uuid::text, $2, $3, $3) on conflict (provider, provider_id) do nothing`,
    [userId, { sub: userId, email, email_verified: isVerified, phone_verified: false }, now],
  );
}

/** The answer to a sign-up with an address that is taken. It looks like a success, but has no identities. */
export const userOfTakenAddress = (email: string, now: Date): User => ({
  id: randomUUID(),
  aud: 'authenticated',
  role: 'authenticated',
  email,
  email_confirmed_at: null,
  confirmation_sent_at: now,
  recovery_sent_at: null,
  last_sign_in_at: null,
  app_metadata: { provider: 'email', providers: ['email'] },
  user_metadata: {},
  identities: [],
  created_at: now,
  updated_at: now,
});
