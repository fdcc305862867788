import type { PostSignInLinkOutcome } from './postSignInLink';

/**
 * Attempts to link users to their older accounts: one at a time for a user, counting how often the latest user's failed
 * in a row.
 */
export class LinkAttempts {
  readonly #link: () => Promise<PostSignInLinkOutcome>;
  readonly #recordError: (error: unknown) => void;
  #running: { userId: string; outcome: Promise<PostSignInLinkOutcome> } | undefined;
  #failed: { userId: string; times: number } | undefined;
  /** The user who has just signed in and whose link isn't settled yet. */
  interactiveUserId: string | undefined;

  constructor(link: () => Promise<PostSignInLinkOutcome>, recordError: (error: unknown) => void) {
    this.#link = link;
    this.#recordError = recordError;
  }

  once(userId: string): Promise<PostSignInLinkOutcome> {
    if (this.#running?.userId === userId) return this.#running.outcome;
    const running = { userId, outcome: this.#attempt(userId) };
    this.#running = running;
    void running.outcome.then(() => {
      if (this.#running === running) this.#running = undefined;
    });
    return running.outcome;
  }

  async #attempt(userId: string): Promise<PostSignInLinkOutcome> {
    const outcome = await this.#link().catch((error): PostSignInLinkOutcome => {
      this.#recordError(error);
      return { kind: 'retry', code: 'internal' };
    });
    if (outcome.kind === 'retry' || outcome.kind === 'switch_unadopted') {
      this.#failed = { userId, times: this.failuresOf(userId) + 1 };
      return outcome;
    }
    if (this.interactiveUserId === userId) this.interactiveUserId = undefined;
    if (this.#failed?.userId === userId) this.#failed = undefined;
    return outcome;
  }

  failuresOf(userId: string): number {
    return this.#failed?.userId === userId ? this.#failed.times : 0;
  }

  forget(): void {
    this.#running = undefined;
    this.#failed = undefined;
    this.interactiveUserId = undefined;
  }
}
