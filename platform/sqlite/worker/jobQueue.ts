/** Runs one connection's jobs one after another, and retries those that meet a lock. */
import { SqliteError } from '../errors';
import type { Statements } from '../statements';

const PAUSE = 5;

export class JobQueue {
  readonly #statements: Statements;
  #last: Promise<unknown> = Promise.resolve();

  constructor(statements: Statements) {
    this.#statements = statements;
  }

  run<Result>(job: () => Result | Promise<Result>): Promise<Result> {
    const result = this.#last.then(() => this.#patiently(job));
    this.#last = result.catch(() => {});
    return result;
  }

  /**
   * SQLite must not block until a lock is free: the connection that holds it runs on this same thread, so that would be
   * a deadlock. The job is retried here, between the others' messages, for as long as `PRAGMA busy_timeout` says.
   */
  async #patiently<Result>(job: () => Result | Promise<Result>): Promise<Result> {
    const start = performance.now();
    for (;;) {
      try {
        return await job();
      } catch (error) {
        if (!(error instanceof SqliteError && error.busy)) throw error;
        const { timeout } = this.#statements.first<{ timeout: number }>('PRAGMA busy_timeout')!;
        if (performance.now() - start >= timeout) throw error;
        await new Promise((resolve) => setTimeout(resolve, PAUSE));
      }
    }
  }
}
