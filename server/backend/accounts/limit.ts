/** Lets something happen so many times within a while, for each key. Kept in memory: a restart forgives. */
export class Limit {
  readonly #most: number;
  readonly #while: number;
  readonly #now: () => number;
  /** Those whose last time is longest ago come first. */
  readonly #times = new Map<string, number[]>();

  constructor(most: number, milliseconds: number, now: () => number) {
    this.#most = most;
    this.#while = milliseconds;
    this.#now = now;
  }

  /** Counts one more, unless it would be one too many. */
  take(key: string): boolean {
    const now = this.#now();
    const since = now - this.#while;
    for (const [other, times] of this.#times) {
      if (times.at(-1)! > since) break;
      this.#times.delete(other);
    }
    // A clock that was set back would otherwise keep a limit up until it has caught up again.
    const recent = (this.#times.get(key) ?? []).filter((time) => time > since && time <= now);
    if (recent.length >= this.#most) return false;
    this.#times.delete(key);
    this.#times.set(key, [...recent, now]);
    return true;
  }

  /** Takes the last time back. */
  giveBack(key: string) {
    const times = this.#times.get(key)?.slice(0, -1);
    if (times?.length) this.#times.set(key, times);
    else this.#times.delete(key);
  }
}

/**
 * What may be tried with an e-mail address. Each machine has a share of its own, so that a stranger can't use up what
 * the owner needs; all shares together, and all that one machine tries with any address, have their limits too.
 */
export class AddressLimit {
  readonly #limits: [keyOf: (email: string, sender: string) => string, Limit][];

  constructor(
    most: { share: number; address: number; sender: number },
    milliseconds: number,
    now: () => number,
  ) {
    this.#limits = [
      [(email, sender) => `${sender} ${email}`, new Limit(most.share, milliseconds, now)],
      [(_, sender) => sender, new Limit(most.sender, milliseconds, now)],
      [(email) => email, new Limit(most.address, milliseconds, now)],
    ];
  }

  /** What the first limits refuse doesn't count for the later ones. */
  take(email: string, sender: string): boolean {
    // No address is that long, and what is counted stays in memory.
    if (email.length > 500) return false;
    return this.#limits.every(([keyOf, limit]) => limit.take(keyOf(email, sender)));
  }

  giveBack(email: string, sender: string) {
    for (const [keyOf, limit] of this.#limits) limit.giveBack(keyOf(email, sender));
  }
}
