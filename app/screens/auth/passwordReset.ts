/** Setting a new password with a mailed code, which opens a session before the password is changed. */
import { recordLastLoginMethod } from '@app/actions/loginActions';
import { interactiveAuth } from '@app/lib/auth/interactiveSignIn';
import { clearPendingIdentity } from '@app/lib/auth/pendingIdentity';
import { markRecoveryClaim } from '@app/lib/auth/recoveryClaim';
import { authErrorToastKey, weakPasswordMessageKey } from '@app/lib/functions';
import { notify } from '@app/lib/notices';
import { isRetryableAuthError, supabase } from '@app/lib/supabase';
import { adoptSession } from '@app/services/auth/session';
import { store } from '@app/store/handle';
import { logLogin } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';

/**
 * `refused` is for the screen to show beside the code; with `failed` a notice has already been
 * raised.
 */
type CodeAnswer = 'verified' | 'refused' | 'failed';

/**
 * Comes first: on success it leaves an open session, which `savePassword` then works on. After
 * that, `announceSignIn` completes the sign-in, or `dropRecoverySession` ends it.
 */
export async function verifyRecoveryCode(email: string, token: string): Promise<CodeAnswer> {
  clearPendingIdentity();
  const { auth } = await supabase();
  const { error } = await auth.verifyOtp({ email, token, type: 'recovery' });
  if (!error) return 'verified';
  // A retryable error or status 429 (too many requests) says nothing about the code itself, so the
  // user is not told that the code is wrong.
  if (!isRetryableAuthError(error) && error.status !== 429) return 'refused';
  notify({ messageKey: authErrorToastKey(error) }, 'error');
  return 'failed';
}

type PasswordAnswer =
  | { kind: 'saved' }
  | { kind: 'refused'; errorKey: string }
  /** The code's session is gone: only another code helps. */
  | { kind: 'expired' }
  /** The user has been told. */
  | { kind: 'failed' };

/**
 * Error codes after which trying again with the same session is pointless.
 */
const SESSION_GONE = ['session_not_found', 'session_expired', 'user_not_found', 'bad_jwt'];

/**
 * Needs the session opened by `verifyRecoveryCode`, since `updateUser` changes the password of
 * whoever is signed in.
 */
export async function savePassword(password: string): Promise<PasswordAnswer> {
  const { auth } = await supabase();
  const { error } = await auth.updateUser({ password });
  // Choosing the old password again counts as saved: the account has the password the user typed.
  if (!error || error.code === 'same_password') return { kind: 'saved' };
  if (error.code === 'weak_password') return { kind: 'refused', errorKey: weakPasswordMessageKey(error) };
  if (error.code === 'validation_failed')
    return { kind: 'refused', errorKey: 'screens:forgotPassword.passwordTooLong' };
  if (error.name === 'AuthSessionMissingError' || SESSION_GONE.includes(error.code ?? ''))
    return { kind: 'expired' };
  // This session cannot change the password either, so the user is sent for another code; unlike
  // the cases above, it is also recorded.
  if (error.code === 'reauthentication_needed') {
    recordErrorOnce(error);
    return { kind: 'expired' };
  }
  notify({ messageKey: authErrorToastKey(error) }, 'error');
  return { kind: 'failed' };
}

/** The code's session becomes a sign-in only now that the password is set. */
export async function announceSignIn(): Promise<void> {
  const { auth } = await supabase();
  const { session } = (await auth.getSession()).data;
  if (!session) return;
  // Marked before the session is adopted, so the claim is already in place while adoption runs.
  markRecoveryClaim(session.user.id);
  try {
    // `adoptSession` signals failure by rejecting, so its success is recast as the `{ error: null
    // }` shape that Supabase calls give.
    await interactiveAuth(() => adoptSession(session).then(() => ({ error: null })));
  } catch (error) {
    notify({ messageKey: authErrorToastKey(error) }, 'error');
    return;
  }
  // Reached only once adoption has succeeded, so a failed one is neither remembered nor logged as
  // a login.
  store.dispatch(recordLastLoginMethod('email'));
  logLogin('email');
}

/** Nobody stays signed in by a reset that was left half-way. */
export async function dropRecoverySession(): Promise<void> {
  const { auth } = await supabase();
  // `local` ends this session alone and leaves the user's other devices signed in.
  const { error } = await auth.signOut({ scope: 'local' });
  if (error && !isRetryableAuthError(error)) recordErrorOnce(error);
}
