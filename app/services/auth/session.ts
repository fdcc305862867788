/** The session that this device holds. */
import { isRetryableAuthError, supabase } from '@app/lib/supabase';
import type { SessionTokens } from './accountFunctions';

/** "refresh_failed": not known, since the backend can't be reached. */
export type SessionState = 'usable' | 'refresh_failed' | 'none';

/** Makes it the device's session, which then counts as a sign-in. */
export async function adoptSession({ access_token, refresh_token }: SessionTokens): Promise<void> {
  const { auth } = await supabase();
  const { error } = await auth.setSession({ access_token, refresh_token });
  if (error) throw error;
}

/** The session's state as far as the device can tell without asking the backend. */
export async function currentSessionState(): Promise<SessionState> {
  try {
    const { auth } = await supabase();
    const { data, error } = await auth.getSession();
    if (data.session) return 'usable';
    return isRetryableAuthError(error) ? 'refresh_failed' : 'none';
  } catch {
    return 'refresh_failed';
  }
}

const REFUSED = [400, 401, 403, 404];

/**
 * The session's state as the backend sees it. Asks for a new token, since a refused one may only have expired: a phone
 * whose clock is behind takes it for good.
 */
export async function probeSessionState(): Promise<SessionState> {
  const known = await currentSessionState();
  if (known !== 'usable') return known;
  try {
    const { auth } = await supabase();
    const { data, error } = await auth.refreshSession();
    if (data.session) return 'usable';
    const isGone = error?.name === 'AuthSessionMissingError' || REFUSED.includes(error?.status ?? 0);
    return isGone ? 'none' : 'refresh_failed';
  } catch {
    return 'refresh_failed';
  }
}
