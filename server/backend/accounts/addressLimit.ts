import type { Limit, Limits } from './limits.ts';
import { customerOf, type KnownNetworks } from './networks.ts';

interface Most {
  /** For each machine with one address. */
  each: number;
  /** For all strangers with one address, however many machines they have. */
  strangers: number;
  /** For one customer of a provider with any addresses. */
  customer: number;
}

/**
 * What may be tried with e-mail addresses. Whoever comes from where the account has been signed in to before has a share
 * that nobody else can use up; strangers share theirs.
 */
export class AddressLimit {
  readonly #limits: Limits;
  readonly #networks: KnownNetworks;
  readonly #most: Record<keyof Most, Limit>;

  constructor(limits: Limits, networks: KnownNetworks, kind: string, most: Most, minutes: number) {
    const limit = (of: keyof Most) => ({ kind: `${kind}, ${of}`, most: most[of], minutes });
    this.#limits = limits;
    this.#networks = networks;
    this.#most = { each: limit('each'), strangers: limit('strangers'), customer: limit('customer') };
  }

  /** Counts one more, and answers how to take that back; nothing when it would be one too many. */
  async take(email: string, sender: string): Promise<(() => Promise<void>) | undefined> {
    const isOwner = await this.#networks.isKnown(email, sender);
    const counts: [Limit, string][] = [[this.#most.each, `${sender} ${email}`]];
    if (!isOwner) counts.push([this.#most.customer, customerOf(sender)], [this.#most.strangers, email]);
    // What one limit refuses doesn't count for those after it.
    for (const [limit, who] of counts) if (!(await this.#limits.take(limit, who))) return undefined;
    return async () => {
      for (const [limit, who] of counts) await this.#limits.giveBack(limit, who);
    };
  }
}
