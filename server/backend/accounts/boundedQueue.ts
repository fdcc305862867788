/**
 * A queue for heavy work, such as hashing passwords. It limits how many tasks run at once, so that the server stays
 * responsive, and refuses new ones when too many wait (load shedding).
 */
export class BoundedQueue {
  readonly #most: { concurrency: number; perSender: number; total: number };
  /** The sender of each task that is running or waiting. */
  readonly #senders: string[] = [];
  readonly #waiting: (() => void)[] = [];
  #busy = 0;

  constructor(most: { concurrency: number; perSender: number; total: number }) {
    this.#most = most;
  }

  /**
   * Runs the task when its turn comes. Returns nothing, without running it, when the sender or all senders together
   * have too many in the queue.
   */
  async run<Result>(sender: string, work: () => Promise<Result>): Promise<Result | undefined> {
    const own = this.#senders.filter((other) => other === sender);
    if (own.length >= this.#most.perSender || this.#senders.length >= this.#most.total) return undefined;
    this.#senders.push(sender);
    if (this.#busy < this.#most.concurrency) this.#busy++;
    else await new Promise<void>((resolve) => this.#waiting.push(resolve));
    try {
      return await work();
    } finally {
      this.#senders.splice(this.#senders.indexOf(sender), 1);
      const next = this.#waiting.shift();
      // The next waiting task takes over this one's place, so the number of running tasks stays the same.
      if (next) next();
      else this.#busy--;
    }
  }
}
