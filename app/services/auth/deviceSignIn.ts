/**
 * Exchanges the sign-in that the app's older generation left on a device for a session of this one, and then forgets
 * it.
 */
import { olderSignIn } from '@platform/olderSignIn';
import { OLDER_GENERATION_ID } from '@formats/signInClients';
import type { FunctionErrorCode, FunctionResult } from '@app/lib/functions';
import { exchangeFirebaseSession, linkLegacyWithProof, type LegacyLinkAnswer } from './accountFunctions';
import { adoptSession } from './session';

/** The result of that exchange. */
export type UpgradeExchangeResult =
  | { kind: 'exchanged' | 'no_firebase_user' }
  | { kind: 'retry_later' | 'final_failure'; code: string }
  | { kind: 'account_exists'; methods?: readonly string[] };

/** The user waits for the link, so it gives up early and is retried with the next sign-in. */
const PROOF_TIMEOUT_MS = 8000;

/** Errors that no retry can change, after which the older sign-in is of no more use. */
const FINAL: readonly FunctionErrorCode[] = [
  'invalid_token',
  'legacy_account_not_found',
  'legacy_account_disabled',
  'already_linked_elsewhere',
];

/**
 * Exchanges the older sign-in. `isWanted` is asked before the session is adopted, since somebody may have signed in or
 * out meanwhile.
 */
export async function runUpgradeExchange(isWanted: () => boolean): Promise<UpgradeExchangeResult> {
  if (!olderSignIn.email) return { kind: 'no_firebase_user' };
  let token: string;
  try {
    token = await olderSignIn.token(OLDER_GENERATION_ID);
  } catch {
    return { kind: 'retry_later', code: 'network' };
  }
  const answer = await exchangeFirebaseSession(token);
  if (!answer.ok) {
    const { code, methods } = answer;
    if (code === 'account_exists') return { kind: code, methods };
    if (!FINAL.includes(code)) return { kind: 'retry_later', code };
    olderSignIn.forget();
    return { kind: 'final_failure', code };
  }
  try {
    if (!isWanted()) throw new Error('exchange superseded');
    await adoptSession(answer.data.session);
  } catch {
    return { kind: 'retry_later', code: 'network' };
  }
  olderSignIn.forget();
  return { kind: 'exchanged' };
}

/** Proves with the older sign-in whose account it was. Null when there is none. */
export async function linkLegacyWithFirebaseToken(): Promise<FunctionResult<LegacyLinkAnswer> | null> {
  if (!olderSignIn.email) return null;
  const token = await Promise.race([
    olderSignIn.token(OLDER_GENERATION_ID).catch(() => undefined),
    new Promise<undefined>((resolve) => setTimeout(resolve, PROOF_TIMEOUT_MS)),
  ]);
  if (token === undefined) return { ok: false, code: 'network', status: 0, retryAfter: null };
  return linkLegacyWithProof({ firebaseIdToken: token });
}

export const signOutDeviceFirebase = async (): Promise<void> => olderSignIn.forget();
