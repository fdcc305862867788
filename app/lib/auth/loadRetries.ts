import type { AuthSessionDeps } from './sessionDeps';

const FIRST_PAUSE_MS = 5000;
const LONGEST_PAUSE_MS = 30_000;
const CONNECTION_ERROR = 'toasts:general.connectionError';

type Deps = Pick<AuthSessionDeps, 'emitFetchFailed' | 'isLoggedIn' | 'toast'>;

/** Has an account that couldn't be loaded tried again, at growing intervals, and tells the user of the first failure. */
export class LoadRetries {
  /** The next occasion, such as a refreshed token, loads the account again. */
  isWanted = false;
  readonly #deps: Deps;
  readonly #reload: () => void;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #failures = 0;
  #isTold = false;

  constructor(deps: Deps, reload: () => void) {
    this.#deps = deps;
    this.#reload = reload;
  }

  /** Follows a failure. A user who is signed in already isn't told that only the network is missing. */
  schedule(isNetwork: boolean, messageKey = CONNECTION_ERROR): void {
    const { isLoggedIn, toast, emitFetchFailed } = this.#deps;
    this.isWanted = true;
    if (!this.#isTold && !(isNetwork && isLoggedIn())) {
      this.#isTold = true;
      toast(messageKey);
    }
    emitFetchFailed();
    this.stop();
    this.#timer = setTimeout(
      () => {
        if (!isLoggedIn()) this.#reload();
      },
      Math.min(FIRST_PAUSE_MS * 2 ** this.#failures++, LONGEST_PAUSE_MS),
    );
  }

  /** Another load begins, or none is to follow. */
  stop(): void {
    clearTimeout(this.#timer);
  }

  /** The account is here, or nobody is signed in any more. */
  reset(): void {
    this.stop();
    this.#failures = 0;
    this.#isTold = false;
    this.isWanted = false;
  }
}
