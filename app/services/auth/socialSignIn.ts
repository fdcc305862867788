/** Signing in with Google or Apple, from the button to the backend's session. */
import { APPLE_SERVICES_ID, GOOGLE_WEB_CLIENT_ID } from '@formats/signInClients';
import { recordLastLoginMethod } from '@app/actions/loginActions';
import { consumeInteractiveSignIn, markInteractiveSignIn } from '@app/lib/auth/interactiveSignIn';
import {
  clearPendingIdentity,
  setPendingIdentity,
  type PendingIdentity,
} from '@app/lib/auth/pendingIdentity';
import { notify } from '@app/lib/notices';
import { isRetryableAuthError, supabase } from '@app/lib/supabase';
import { store } from '@app/store/handle';
import { recordErrorOnce } from '@app/utils/logs';

type Provider = PendingIdentity['provider'];

const sha256 = async (text: string) =>
  Array.from(new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('');

/** Undefined when the user cancels. */
async function identify(provider: Provider): Promise<PendingIdentity | undefined> {
  const { signInWith } = await import('@platform/signInProviders');
  if (provider === 'google') {
    const answer = await signInWith(provider, { clientId: GOOGLE_WEB_CLIENT_ID });
    return answer && { provider, idToken: answer.idToken };
  }
  // Apple only ever sees its hash, so a token that was caught on its way opens nothing.
  const nonce = crypto.randomUUID();
  const answer = await signInWith(provider, { clientId: APPLE_SERVICES_ID, nonce: await sha256(nonce) });
  return answer && { provider, idToken: answer.idToken, nonce };
}

/** True once somebody is signed in. Whatever goes wrong, the user has been told. */
export async function signInWithProvider(provider: Provider): Promise<boolean> {
  clearPendingIdentity();
  try {
    const identity = await identify(provider);
    if (!identity) return false;
    const { auth } = await supabase();
    markInteractiveSignIn();
    const { idToken: token, nonce } = identity;
    const { error } = await auth.signInWithIdToken({ provider, token, nonce });
    if (error) throw error;
    setPendingIdentity(identity);
    store.dispatch(recordLastLoginMethod(provider));
    return true;
  } catch (error) {
    consumeInteractiveSignIn();
    clearPendingIdentity();
    const isUnavailable = (error as Error).name === 'ProviderUnavailableError';
    if (isRetryableAuthError(error)) notify({ messageKey: 'toasts:general.connectionError' }, 'error');
    else if (isUnavailable) notify({ messageKey: 'toasts:authErrors.serviceUnavailable' }, 'error');
    else {
      notify({ messageKey: 'toasts:authErrors.generic' }, 'error');
      recordErrorOnce(error);
    }
    return false;
  }
}
