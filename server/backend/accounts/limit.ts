/** Lets something happen so many times within a while, for each key. Kept in memory: a restart forgives. */
export class Limit {
  readonly #most: number;
  readonly #while: number;
  readonly #now: () => number;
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
      if (times.at(-1)! <= since) this.#times.delete(other);
    }
    // A clock that was set back would otherwise keep a limit up until it has caught up again.
    const recent = (this.#times.get(key) ?? []).filter((time) => time > since && time <= now);
    if (recent.length >= this.#most) return false;
    this.#times.set(key, [...recent, now]);
    return true;
  }

  forget(key: string) {
    this.#times.delete(key);
  }
}
