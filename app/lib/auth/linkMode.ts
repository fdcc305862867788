/** Whether a sign-in has to wait until the user's account of the older generation has been looked for. */
import type { Session } from '@supabase/supabase-js';
import type { AccountProfile } from '@app/services/profile';
import { compareServerTs, parseServerTs } from '@app/store/sync/cursor';

/** "blocking": before the user is let in; "background": afterwards. */
export type LinkMode = 'blocking' | 'background' | 'none';

type Profile = Pick<
  AccountProfile,
  'created_at' | 'firebase_uid' | 'legacy_checked_at' | 'legacy_email_verified' | 'v3_migration_status'
>;

/** How long a new account counts as new. During this time it may turn out to belong to a user who has another one. */
const NEW_ACCOUNT_MS = 20 * 60_000;

interface Circumstances {
  /** The user has just signed in. */
  interactive: boolean;
  /** An earlier attempt to link the older account has to be finished first. */
  owed: boolean;
  /** Milliseconds since the epoch; without it the time of the sign-in. */
  now?: number;
}

export function linkMode(
  session: Session,
  profile: Profile,
  { interactive, owed, now }: Circumstances,
): LinkMode {
  if (owed) return 'blocking';
  if (profile.legacy_checked_at === null) {
    const isSettled =
      profile.firebase_uid !== null &&
      profile.v3_migration_status !== null &&
      profile.legacy_email_verified !== false;
    return isSettled && !interactive ? 'background' : 'blocking';
  }
  return interactive ? interactiveLinkMode(session, profile, now) : 'none';
}

export function interactiveLinkMode(session: Session, profile: Profile, now?: number): LinkMode {
  if (identityAttachedSince(session, profile.legacy_checked_at)) return 'blocking';
  if (profile.firebase_uid !== null) return hardeningMayBeOwed(session, profile) ? 'blocking' : 'none';
  if (!socialIdentities(session).length) return 'background';
  try {
    const { last_sign_in_at } = session.user;
    const signedInAt = now ?? (last_sign_in_at ? parseServerTs(last_sign_in_at)[0] : Date.now());
    return signedInAt - parseServerTs(profile.created_at)[0] < NEW_ACCOUNT_MS ? 'blocking' : 'background';
  } catch {
    return 'blocking';
  }
}

const socialIdentities = ({ user }: Session) =>
  (user.identities ?? []).filter(({ provider }) => provider === 'google' || provider === 'apple');

/** Whether the account has got another way to sign in since that time. */
export function identityAttachedSince({ user }: Session, since: string | null): boolean {
  if (since === null || !user.identities?.length) return true;
  return user.identities.some(({ created_at }) => {
    try {
      return compareServerTs(created_at!, since) >= 0;
    } catch {
      return true;
    }
  });
}

/** Whether the older account's address was never proved, but the user has since signed in in a way that may prove it. */
export function hardeningMayBeOwed(session: Session, profile: Profile): boolean {
  if (!profile.firebase_uid || profile.legacy_email_verified !== false) return false;
  const email = session.user.email?.toLowerCase();
  return socialIdentities(session).some(({ identity_data: data }) => {
    if (!data) return true;
    const isVerified = data.email_verified === true || data.email_verified === 'true';
    return isVerified && Boolean(email) && String(data.email).toLowerCase() === email;
  });
}

/** Whether the sign-in may still lead to another account, which holds the user's data. */
export const mightStillBeSwitched = (session: Session, profile: Profile): boolean =>
  !profile.firebase_uid && !profile.legacy_checked_at && socialIdentities(session).length > 0;

/** Whether the lists of an older account are still to be imported. */
export const mayStillBringLists = (profile: Profile): boolean =>
  profile.firebase_uid !== null && profile.v3_migration_status !== 'migrated';
