/** Deletes the account, and ends its session on this device. */
import { errorMessageKey, type FunctionResult } from '@app/lib/functions';
import { signInsBegun } from '@app/lib/auth/interactiveSignIn';
import { clearV3ProofPending } from '@app/lib/auth/proofMarker';
import type { DeletedAccount } from './accountFunctions';
import type { AppleAuthorization } from './appleSignIn';
import type { SessionState } from './session';

export type DeleteAccountResult =
  | { kind: 'deleted'; appleRevocation?: string }
  /** The user didn't confirm with Apple; nothing was deleted. */
  | { kind: 'cancelled'; messageKey?: string }
  /** The backend doesn't know the session any more. */
  | { kind: 'signed_out' }
  | { kind: 'error'; messageKey: string };

interface Parts {
  hasAppleIdentity: boolean;
  /** Undefined when the user cancels. */
  getAppleCode(): Promise<AppleAuthorization | undefined>;
  invoke(apple?: AppleAuthorization): Promise<FunctionResult<DeletedAccount>>;
  recordError(error: unknown): void;
  sessionState(): Promise<SessionState>;
}

const APPLE_FAILED: DeleteAccountResult = {
  kind: 'error',
  messageKey: 'screens:deleteAccount.appleReauthFailed',
};

export async function runDeleteAccount(parts: Parts): Promise<DeleteAccountResult> {
  const askApple = () =>
    parts.getAppleCode().catch((error) => {
      parts.recordError(error);
      return 'failed' as const;
    });

  let apple: AppleAuthorization | undefined;
  if (parts.hasAppleIdentity) {
    const answer = await askApple();
    if (answer === 'failed') return APPLE_FAILED;
    if (!answer) return { kind: 'cancelled' };
    apple = answer;
  }
  let answer = await parts.invoke(apple);
  if (!answer.ok && answer.code === 'apple_reauth_required') {
    const again = await askApple();
    if (again === 'failed') return APPLE_FAILED;
    if (!again) return { kind: 'cancelled', messageKey: 'screens:deleteAccount.appleRequired' };
    answer = await parts.invoke(again);
    if (!answer.ok && answer.code === 'apple_reauth_required') return APPLE_FAILED;
  }
  if (!answer.ok) {
    const state = answer.code === 'invalid_token' ? await parts.sessionState() : 'usable';
    if (state === 'none') return { kind: 'signed_out' };
    const code = state === 'refresh_failed' ? 'network' : answer.code;
    const isMismatch = code === 'apple_account_mismatch';
    return {
      kind: 'error',
      messageKey: isMismatch ? 'screens:deleteAccount.appleMismatch' : errorMessageKey(code)!,
    };
  }
  clearV3ProofPending();
  const { appleRevocation } = answer.data;
  if (appleRevocation === 'failed')
    parts.recordError(new Error('Sign in with Apple token revocation failed during account deletion'));
  return { kind: 'deleted', appleRevocation };
}

export const LOGOUT_WAIT_MS = 10_000;

interface Ending {
  logout(): Promise<boolean>;
  /** Signs out in the app alone. */
  logOutLocally(): void;
  recordError(error: unknown): void;
}

/**
 * Signs the user out, at least in the app alone when the full sign-out fails or takes too long. A user who has signed
 * in meanwhile stays signed in.
 */
export async function endDeviceSession(
  { logout, logOutLocally, recordError }: Ending,
  patience = LOGOUT_WAIT_MS,
): Promise<void> {
  const signIns = signInsBegun();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isOut = await Promise.race([
    logout().catch((error) => {
      recordError(error);
      return false;
    }),
    new Promise<boolean>((resolve) => (timer = setTimeout(resolve, patience, false))),
  ]);
  clearTimeout(timer);
  if (!isOut && signInsBegun() === signIns) logOutLocally();
}
