/** Signing in and up by e-mail, from the button to what the screen has to show. */
import { recordLastLoginMethod } from '@app/actions/loginActions';
import { interactiveAuth } from '@app/lib/auth/interactiveSignIn';
import { validateNewPassword } from '@app/lib/auth/passwordRules';
import { clearPendingIdentity } from '@app/lib/auth/pendingIdentity';
import { startSlowSignInNotice } from '@app/lib/auth/slowSignInNotice';
import {
  accountExistsMessageKey,
  authErrorToastKey,
  errorMessageKey,
  weakPasswordMessageKey,
  type FunctionFailure,
  type SignInMethod,
} from '@app/lib/functions';
import { notify } from '@app/lib/notices';
import { supabase } from '@app/lib/supabase';
import { legacyPasswordLogin } from '@app/services/auth/accountFunctions';
import { adoptSession } from '@app/services/auth/session';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

/**
 * What the functions here resolve to, so that the screen need not read error codes. `refused`
 * belongs beside a field and has raised no notice; `failed` has already raised one.
 */
export type SignInAnswer =
  | { kind: 'signedIn' }
  /** A code is on its way to the address. */
  | { kind: 'codeSent' }
  | { kind: 'refused'; field: 'email' | 'password'; errorKey: string; methods?: SignInMethod[] }
  /** The account needs a new password first. */
  | { kind: 'needsReset' }
  /** The user has been told. */
  | { kind: 'failed' };

/**
 * Has to stand above `ADDRESS_TAKEN`, which calls it while the module loads.
 */
const refused = (field: 'email' | 'password', errorKey: string, methods?: SignInMethod[]): SignInAnswer => ({
  kind: 'refused',
  field,
  errorKey,
  methods,
});

/**
 * Notifies and answers in one step, which keeps the promise that `failed` means the user has been
 * told.
 */
function failed(messageKey: string): SignInAnswer {
  notify({ messageKey }, 'error');
  return { kind: 'failed' };
}

/**
 * Tries the current accounts first and turns to the older ones only on `invalid_credentials`. Any
 * other error ends the attempt, since it does not suggest that the password may belong to an older
 * account.
 */
export async function signInByEmail(email: string, password: string): Promise<SignInAnswer> {
  clearPendingIdentity();
  const { auth } = await supabase();
  const { error } = await interactiveAuth(() => auth.signInWithPassword({ email, password }));
  if (!error) return signedIn();
  // The account exists but its address was never confirmed, so a new sign-up code is requested and
  // the screen moves on to asking for it.
  if (error.code === 'email_not_confirmed') {
    await auth.resend({ email, type: 'signup' }).catch(recordErrorOnce);
    return { kind: 'codeSent' };
  }
  if (error.code !== 'invalid_credentials') return failed(authErrorToastKey(error));

  // An answer with a `kind` is final, either signed in or already reported; without one it is a
  // failure whose `code` still has to be turned into an answer.
  const older = await signInToOlderAccount(email, password, 'login');
  if ('kind' in older) return older;
  if (older.code === 'invalid_credentials') return refused('password', errorMessageKey(older.code)!);
  if (older.code === 'account_exists')
    return refused('email', accountExistsMessageKey(older.methods), older.methods);
  return failedByCode(older);
}

/**
 * Asks the older accounts first, the reverse of signing in, so that an address known there does
 * not get a second account. Typing an older account's right password here signs the user in. Only
 * `invalid_credentials` lets the sign-up go on.
 */
export async function signUpByEmail(email: string, password: string): Promise<SignInAnswer> {
  clearPendingIdentity();
  const older = await signInToOlderAccount(email, password, 'register');
  if ('kind' in older) return older;
  if (older.code === 'email_in_use' || older.code === 'account_exists') return ADDRESS_TAKEN;
  if (older.code !== 'invalid_credentials') return failedByCode(older);

  // Checked after the older login, so this limit on new passwords cannot shut out an older account
  // with a long one. Other verdicts of the validator are left to the server's `weak_password`.
  if (validateNewPassword(password) === 'too_long')
    return refused('password', 'screens:forgotPassword.passwordTooLong');
  const { auth } = await supabase();
  // No error does not yet mean a new account: a user without identities is answered as an address
  // already taken.
  const { data, error } = await auth.signUp({ email, password });
  switch (error?.code) {
    case 'weak_password':
      return refused('password', weakPasswordMessageKey(error));
    case 'email_address_invalid':
      return refused('email', 'screens:register.checkEmailValid');
    case 'user_already_exists':
    case 'email_exists':
      return ADDRESS_TAKEN;
  }
  if (error) return failed(authErrorToastKey(error));
  // Nobody is to learn from the answer alone which addresses have an account.
  return data.user?.identities?.length ? { kind: 'codeSent' } : ADDRESS_TAKEN;
}

/** Makes the typed password the account's own, once the mailed code has proved whose account it is. */
export async function keepPassword(password: string): Promise<void> {
  const { auth } = await supabase();
  const { error } = await auth.updateUser({ password });
  // `same_password` means the wish is already met. Other errors are recorded but not returned, so
  // the caller cannot tell that the password was not kept.
  if (error && error.code !== 'same_password') recordErrorOnce(error);
}

const ADDRESS_TAKEN = refused('email', 'screens:register.accountExists');

function signedIn(): SignInAnswer {
  store.dispatch(recordLastLoginMethod('email'));
  return { kind: 'signedIn' };
}

/** Accounts of the app's older generation have passwords of their own. */
async function signInToOlderAccount(
  email: string,
  password: string,
  mode: 'login' | 'register',
): Promise<SignInAnswer | FunctionFailure> {
  const stopNotice = startSlowSignInNotice();
  // `finally` ends the slow notice on a rejection too; otherwise it would outlast the attempt.
  const answer = await legacyPasswordLogin(email, password, mode).finally(stopNotice);
  if (!answer.ok) return answer;
  try {
    // The password was right, but without an adopted session the user is not signed in, so this
    // failure is shown as a connection error.
    await adoptSession(answer.data.session);
  } catch (error) {
    recordErrorOnce(error);
    return failed('toasts:general.connectionError');
  }
  return signedIn();
}

/**
 * The notice is raised for `password_reset_required` as well; only the answer differs, so that the
 * screen can lead on to the reset.
 */
function failedByCode({ code }: FunctionFailure): SignInAnswer {
  const answer = failed(errorMessageKey(code)!);
  return code === 'password_reset_required' ? { kind: 'needsReset' } : answer;
}
