/** Gives each user a few places at a time. Who wants more waits for one of their own, and never keeps others waiting. */
export class Shares {
  readonly #places: number;
  readonly #users = new Map<string, { busy: number; waiting: (() => void)[] }>();

  constructor(places: number) {
    this.#places = places;
  }

  /** Work of nobody in particular begins at once. */
  async take<Result>(user: string | undefined, work: () => Promise<Result>): Promise<Result> {
    if (user === undefined) return work();
    const own = this.#users.get(user) ?? { busy: 0, waiting: [] };
    this.#users.set(user, own);
    if (own.busy < this.#places) own.busy++;
    else await new Promise<void>((resolve) => own.waiting.push(resolve));
    try {
      return await work();
    } finally {
      const next = own.waiting.shift();
      // The place passes on.
      if (next) next();
      else if (--own.busy === 0) this.#users.delete(user);
    }
  }
}
