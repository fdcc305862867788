/** Finds the address of profile photos and list covers from the value that the account stores. */
import { SUPABASE_URL } from '@app/config/backend';

/** The folder, its owner and the file, as this app stores them. */
const STORED = /^(?:avatars|list-images)\/[A-Za-z0-9-]+\/[A-Za-z0-9_-]+\.[A-Za-z0-9]{1,8}$/;

/** Where sign-in services keep their users' photos. Any other host could follow who looks at a profile. */
const PHOTO_HOSTS =
  /^https:\/\/(?:(?:[a-z0-9-]+\.)+googleusercontent\.com|graph\.facebook\.com|platform-lookaside\.fbsbx\.com|(?:[a-z0-9-]+\.)+fbcdn\.net)(?:\/[^\s\\]*)?$/i;

/** Null for whatever isn't a picture of ours or of a sign-in service. */
export function resolveStoredImageUrl(value: string | null | undefined, base = SUPABASE_URL): string | null {
  const stored = value?.trim();
  if (!stored) return null;
  const store = `${base}/storage/v1/object/public/`;
  if (STORED.test(stored)) return store + stored;
  if (stored.startsWith(store) && STORED.test(stored.slice(store.length))) return stored;
  return PHOTO_HOSTS.test(stored) ? stored : null;
}
