/** Changing the account's address, from the password that allows it to the codes that prove both addresses. */
import { updateUserInfo } from '@app/actions/loginActions';
import { authErrorToastKey, errorMessageKey } from '@app/lib/functions';
import { notify } from '@app/lib/notices';
import { isRetryableAuthError, supabase } from '@app/lib/supabase';
import { legacyPasswordLogin } from '@app/services/auth/accountFunctions';
import { adoptSession } from '@app/services/auth/session';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

/** "refused": the field is at fault. "failed": the user has been told. */
type StepAnswer = 'done' | 'refused' | 'failed';

function failed(messageKey: string): 'failed' {
  notify({ messageKey }, 'error');
  return 'failed';
}

/** Accounts of the app's older generation may still have their own password. */
export async function reauthenticate(
  email: string,
  password: string,
  userId: string | undefined,
): Promise<StepAnswer> {
  const { auth } = await supabase();
  const { error } = await auth.signInWithPassword({ email, password });
  if (!error) return 'done';
  if (error.code !== 'invalid_credentials') return failed(authErrorToastKey(error));

  const older = await legacyPasswordLogin(email, password, 'login');
  if (!older.ok) {
    const isWrong = older.code === 'invalid_credentials' || older.code === 'account_exists';
    return isWrong ? 'refused' : failed(errorMessageKey(older.code)!);
  }
  if (older.data.userId !== userId) {
    recordErrorOnce(new Error('settings re-auth: legacy login resolved to a different user'));
    return failed('toasts:authErrors.generic');
  }
  try {
    await adoptSession(older.data.session);
    return 'done';
  } catch (error) {
    recordErrorOnce(error);
    return failed('toasts:general.connectionError');
  }
}

/** Has codes mailed to both addresses. Otherwise the key of what is wrong with the new one, or "failed". */
export async function requestEmailChange(email: string): Promise<'done' | 'failed' | { errorKey: string }> {
  const { auth } = await supabase();
  const { error } = await auth.updateUser({ email });
  if (!error) return 'done';
  if (error.code === 'email_exists') return { errorKey: 'screens:settings.emailTaken' };
  if (error.code === 'email_address_invalid') return { errorKey: 'screens:login.checkEmailValid' };
  return failed(authErrorToastKey(error));
}

/** "halfway": the other address is still to be proved. "refused": the code is wrong or too old. */
export async function verifyEmailCode(
  email: string,
  token: string,
  target: string,
): Promise<StepAnswer | 'halfway'> {
  const userId = store.getState().loginReducer.uid;
  const { auth } = await supabase();
  const { data, error } = await auth.verifyOtp({ email, token, type: 'email_change' });
  if (error) {
    const isOver = !isRetryableAuthError(error) && error.status !== 429;
    return isOver ? 'refused' : failed(authErrorToastKey(error));
  }
  if (data.user?.email?.toLowerCase() !== target) return 'halfway';
  // Another user may have signed in meanwhile and keeps their own address.
  if (store.getState().loginReducer.uid === userId) {
    notify({ messageKey: 'screens:settings.emailUpdated' }, 'success');
    store.dispatch(updateUserInfo('email', target));
  }
  return 'done';
}
