/** The jobs of one connection, in order. */
import { SqliteError } from '../errors';
import type { Statements } from '../statements';

const PAUSE = 5;

export class Line {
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
   * SQLite can't sleep until a lock is free: whoever holds it runs on this same thread. So the waiting happens
   * here, between the messages of the others, for as long as `PRAGMA busy_timeout` says.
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
