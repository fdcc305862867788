import { accountExistsMessageKey, errorMessageKey } from '@app/lib/functions';
import type { UpgradeExchangeResult } from '@app/services/auth/deviceSignIn';
import type { AuthSessionDeps } from './sessionDeps';

export const SESSION_EXPIRED = 'toasts:authErrors.sessionExpired';

type Deps = Pick<AuthSessionDeps, 'isLoggedIn' | 'loggedOut' | 'logout' | 'runExchange' | 'toast'>;

/** Exchanges the sign-in that the app's older generation left on this device for a session of this one. */
export class UpgradeExchange {
  /** The exchange has failed for now, and is tried again when the user comes back to the app. */
  isOwed = false;
  readonly #deps: Deps;
  #isRunning = false;

  constructor(deps: Deps) {
    this.#deps = deps;
  }

  async run(isCurrent: () => boolean): Promise<void> {
    if (this.#isRunning) return;
    this.#isRunning = true;
    try {
      const result = await this.#deps.runExchange(isCurrent);
      this.isOwed = isCurrent() && result.kind === 'retry_later';
      if (isCurrent() && this.#deps.isLoggedIn()) await this.#tell(result);
    } finally {
      this.#isRunning = false;
    }
  }

  /** Handles the result where the app shows a user as signed in without a session. */
  async #tell(result: UpgradeExchangeResult): Promise<void> {
    const { toast, loggedOut, logout } = this.#deps;
    switch (result.kind) {
      case 'retry_later':
        toast('toasts:auth.signingIn');
        break;
      case 'account_exists':
        toast(accountExistsMessageKey(result.methods));
        loggedOut();
        break;
      case 'final_failure':
        toast(failureMessageKey(result.code));
        await logout();
        break;
      case 'no_firebase_user':
        toast(SESSION_EXPIRED);
        await logout();
    }
  }
}

function failureMessageKey(code: string): string {
  if (code === 'auth/user-disabled') return errorMessageKey('legacy_account_disabled')!;
  return errorMessageKey(code) ?? SESSION_EXPIRED;
}
