import type { LoginPayload } from '@app/actions/loginActions';
import { resolveStoredImageUrl } from '@app/lib/storedImage';
import { supabase } from '@app/lib/supabase';
import { columns } from '@app/lib/supabase/queries';
import { fallback, flag, INVALID, object, text, textOrNull } from '@app/utils/validation';

/** Times are texts as the backend writes them. */
export interface AccountProfile {
  id: string;
  username: string | null;
  /** A stored picture, or a sign-in service's address of one. */
  image: string | null;
  review_opted_out: boolean;
  legacy_created_at: string | null;
  created_at: string;
  /** When the account was last compared with those of the app's older generation. */
  legacy_checked_at: string | null;
  legacy_email_verified: boolean | null;
  /** The same person's account in the older generation. */
  firebase_uid: string | null;
  v3_migrated_at: string | null;
  v3_migration_status: string | null;
  currency: string | null;
}

/**
 * The columns of the account with their schemas. Most have a fallback, so that nobody is kept out of their account by a
 * detail that this version can't read.
 */
const COLUMNS = {
  id: text,
  username: textOrNull,
  image: textOrNull,
  review_opted_out: fallback(flag, false),
  legacy_created_at: textOrNull,
  created_at: text,
  legacy_checked_at: textOrNull,
  legacy_email_verified: fallback(flag, null),
  firebase_uid: textOrNull,
  v3_migrated_at: textOrNull,
  v3_migration_status: textOrNull,
  currency: textOrNull,
};
const accountProfile = object<AccountProfile>(COLUMNS);

/** The session can't read its own account: the account may be gone, or the session. */
export class ProfileGoneError extends Error {
  override name = 'ProfileGoneError';
}

const REFUSED_TOKEN = ['PGRST301', 'PGRST303'];

export async function fetchProfile(userId: string): Promise<AccountProfile> {
  const client = await supabase();
  const { data, error } = await client
    .from('users')
    .select(columns(...(Object.keys(COLUMNS) as (keyof typeof COLUMNS)[])))
    .eq('id', userId)
    .maybeSingle();
  if (error) throw REFUSED_TOKEN.includes(error.code) ? new ProfileGoneError(error.message) : error;
  if (!data) throw new ProfileGoneError('no users row');
  const profile = accountProfile(data);
  if (profile === INVALID) throw new Error('users: malformed answer');
  return profile;
}

export const profileToLoginPayload = (
  profile: AccountProfile,
  email: string | null | undefined,
): Required<LoginPayload> => ({
  uid: profile.id,
  username: profile.username ?? '',
  email: email ?? '',
  photoURL: resolveStoredImageUrl(profile.image) ?? '',
  creationTime: profile.legacy_created_at ?? profile.created_at,
  reviewHasOptedOut: profile.review_opted_out,
  v3MigratedAt: profile.v3_migrated_at,
  firebaseUid: profile.firebase_uid,
  v3MigrationStatus: profile.v3_migration_status,
});

/** Whose session is on this device. Null also when that can't be read. */
export async function sessionUserId(): Promise<string | null> {
  try {
    const { auth } = await supabase();
    return (await auth.getSession()).data.session?.user.id ?? null;
  } catch {
    return null;
  }
}
