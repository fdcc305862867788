import { logOut } from '@app/actions/loginActions';
import { notify } from '@app/lib/notices';
import { isNetworkFailure, supabase } from '@app/lib/supabase';
import type { AppStore } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

/** Ends the session on this device. False when that needs a network first, which the user has been told. */
export async function performLogout(dispatch: AppStore['dispatch']): Promise<boolean> {
  const { auth } = await supabase();
  const { error } = await auth.signOut({ scope: 'local' });
  if (error && isNetworkFailure(error)) {
    notify({ messageKey: 'toasts:general.connectionError' }, 'error');
    return false;
  }
  if (error) recordErrorOnce(error);
  dispatch(logOut());
  return true;
}
