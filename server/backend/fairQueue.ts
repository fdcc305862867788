interface Slots {
  /** How many tasks of one user may run at once. */
  perUser: number;
  /** How many tasks of all users together may run at once; unlimited by default. */
  total?: number;
}

/** Limits how many tasks of each user run at once. Further ones wait, without holding up those of other users. */
export class FairQueue {
  readonly #perUser: number;
  readonly #total: FairQueue | undefined;
  readonly #users = new Map<string, { busy: number; waiting: (() => void)[] }>();

  constructor({ perUser, total }: Slots) {
    this.#perUser = perUser;
    this.#total = total === undefined ? undefined : new FairQueue({ perUser: total });
  }

  /** Runs the task when its user has a free slot; at once if it has no user. */
  async run<Result>(user: string | undefined, work: () => Promise<Result>): Promise<Result> {
    if (user === undefined) return work();
    const own = this.#users.get(user) ?? { busy: 0, waiting: [] };
    this.#users.set(user, own);
    if (own.busy < this.#perUser) own.busy++;
    else await new Promise<void>((resolve) => own.waiting.push(resolve));
    try {
      return await (this.#total ? this.#total.run('all', work) : work());
    } finally {
      const next = own.waiting.shift();
      // The next waiting task takes over the slot.
      if (next) next();
      else if (--own.busy === 0) this.#users.delete(user);
    }
  }
}
