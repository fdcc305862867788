/**
 * Does heavy work a few pieces at a time, and turns away whoever would have to wait too long: hashing passwords for
 * everybody at once would hold up all other work of the server.
 */
export class Turns {
  readonly #most: { atOnce: number; each: number; all: number };
  /** Whose pieces wait or are being done. */
  readonly #senders: string[] = [];
  readonly #waiting: (() => void)[] = [];
  #busy = 0;

  constructor(most: { atOnce: number; each: number; all: number }) {
    this.#most = most;
  }

  /** Answers nothing when the sender, or everybody together, has too much in hand already. */
  async take<Result>(sender: string, work: () => Promise<Result>): Promise<Result | undefined> {
    const own = this.#senders.filter((other) => other === sender);
    if (own.length >= this.#most.each || this.#senders.length >= this.#most.all) return undefined;
    this.#senders.push(sender);
    if (this.#busy < this.#most.atOnce) this.#busy++;
    else await new Promise<void>((resolve) => this.#waiting.push(resolve));
    try {
      return await work();
    } finally {
      this.#senders.splice(this.#senders.indexOf(sender), 1);
      const next = this.#waiting.shift();
      // The turn passes on.
      if (next) next();
      else this.#busy--;
    }
  }
}
