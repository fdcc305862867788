import { clearAnalyticsUserId } from '@app/utils/analytics';
import { logOut } from '@app/actions/loginActions';
import { clearPendingIdentity } from '@app/lib/auth/pendingIdentity';
import { signInsBegun } from '@app/lib/auth/interactiveSignIn';
import { pendingV3ProofFor } from '@app/lib/auth/proofMarker';
import { notify } from '@app/lib/notices';
import { unregisterPushToken } from '@app/lib/push/registration';
import { forgetSession, isRetryableAuthError, supabase } from '@app/lib/supabase';
import { sessionUserId } from '@app/services/profile';
import type { AppStore } from '@app/store/handle';
import { hasUnsettledWrites } from '@app/store/sync/pending';
import { recordErrorOnce } from '@app/utils/logs';
import { signOutDeviceFirebase } from './deviceSignIn';
import { currentSessionState } from './session';

interface Options {
  scope?: 'local' | 'global';
  /** The backend has ended the session, not the user: see `logOut`. */
  sessionEnded?: boolean;
  /** Gets the text's key when the user can't be signed out now. */
  tell?: (messageKey: string) => void;
}

const tellFailure = (messageKey: string) => void notify({ messageKey }, 'error');

/**
 * Signs the user out on this device and takes everything of theirs from it. False when that needs a network first:
 * nothing has changed then, and the user has been told. It stops as soon as a new sign-in begins, which takes care of
 * what is left.
 */
export async function performLogout(
  dispatch: AppStore['dispatch'],
  { scope = 'local', sessionEnded = false, tell = tellFailure }: Options = {},
): Promise<boolean> {
  const signIns = signInsBegun();
  const isOvertaken = () => signInsBegun() !== signIns;
  const proofUser = pendingV3ProofFor();
  const keepsOlderSignIn = proofUser !== null && proofUser === (await sessionUserId());
  const { auth } = await supabase();
  if (isOvertaken()) return true;
  const { error } = await auth.signOut({ scope });
  const isLeft = Boolean(error) && (await currentSessionState()) !== 'none';
  if (isOvertaken()) return true;
  if (isLeft) {
    if (isRetryableAuthError(error)) {
      tell('toasts:general.connectionError');
      return false;
    }
    // Otherwise the next start would sign the user in again.
    await forgetSession();
    if (isOvertaken()) return true;
  }
  if (error && !isRetryableAuthError(error)) recordErrorOnce(error);

  // Dispatched before anything slow, or it could sign out whoever signs in next.
  clearPendingIdentity();
  dispatch(logOut({ sessionEnded }));
  clearAnalyticsUserId();
  void unregisterPushToken();
  void forgetGoogleAccount();
  if (!keepsOlderSignIn) await signOutDeviceFirebase().catch(recordErrorOnce);
  return true;
}

/** An Apple account belongs to the phone, and stays. */
const forgetGoogleAccount = () =>
  import('@platform/signInProviders')
    .then(({ forgetAccount }) => forgetAccount('google'))
    .catch(recordErrorOnce);

const PATIENCE_MS = 10_000;

/**
 * Waits until the backend has all changes of the user. Returns false when some are still on their way after a while.
 */
export async function changesSent(): Promise<boolean> {
  for (const end = Date.now() + PATIENCE_MS; hasUnsettledWrites();) {
    if (Date.now() >= end) return false;
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  return true;
}
