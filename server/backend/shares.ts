interface Places {
  /** How many tasks of one user may run at once. */
  each: number;
  /** How many tasks of all users together may run at once; unlimited by default. */
  all?: number;
}

/** Limits how many tasks of each user run at once. Further ones wait, without holding up those of other users. */
export class Shares {
  readonly #each: number;
  readonly #all: Shares | undefined;
  readonly #users = new Map<string, { busy: number; waiting: (() => void)[] }>();

  constructor({ each, all }: Places) {
    this.#each = each;
    this.#all = all === undefined ? undefined : new Shares({ each: all });
  }

  /** Runs the task when its user has a free slot; at once if it has no user. */
  async take<Result>(user: string | undefined, work: () => Promise<Result>): Promise<Result> {
    if (user === undefined) return work();
    const own = this.#users.get(user) ?? { busy: 0, waiting: [] };
    this.#users.set(user, own);
    if (own.busy < this.#each) own.busy++;
    else await new Promise<void>((resolve) => own.waiting.push(resolve));
    try {
      return await (this.#all ? this.#all.take('all', work) : work());
    } finally {
      const next = own.waiting.shift();
      // The next waiting task takes over the slot.
      if (next) next();
      else if (--own.busy === 0) this.#users.delete(user);
    }
  }
}
