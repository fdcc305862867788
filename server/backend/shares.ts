interface Places {
  /** Of one user. */
  each: number;
  /** Of all together; as many as there are users, unless it is given. */
  all?: number;
}

/** Gives each user a few places at a time. Who wants more waits for one of their own, in front of nobody else. */
export class Shares {
  readonly #each: number;
  readonly #all: Shares | undefined;
  readonly #users = new Map<string, { busy: number; waiting: (() => void)[] }>();

  constructor({ each, all }: Places) {
    this.#each = each;
    this.#all = all === undefined ? undefined : new Shares({ each: all });
  }

  /** Work of nobody in particular begins at once. */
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
      // The place passes on.
      if (next) next();
      else if (--own.busy === 0) this.#users.delete(user);
    }
  }
}
