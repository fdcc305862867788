import type { RateLimit, RateLimits } from './rateLimits.ts';
import { customerOf, type KnownNetworks } from './networks.ts';

interface Most {
  /** Attempts of one machine with one e-mail address. */
  each: number;
  /** Attempts of all unknown networks together with one e-mail address. */
  strangers: number;
  /** Attempts of one internet provider's customer, with any e-mail addresses. */
  customer: number;
}

/**
 * A rate limit on attempts with an e-mail address, such as guessed passwords. Networks from which the account has been
 * signed in to before have a limit of their own, so that strangers can't lock the owner out.
 */
export class AddressLimit {
  readonly #limits: RateLimits;
  readonly #networks: KnownNetworks;
  readonly #most: Record<keyof Most, RateLimit>;

  constructor(limits: RateLimits, networks: KnownNetworks, kind: string, most: Most, minutes: number) {
    const limit = (of: keyof Most) => ({ kind: `${kind}, ${of}`, most: most[of], minutes });
    this.#limits = limits;
    this.#networks = networks;
    this.#most = { each: limit('each'), strangers: limit('strangers'), customer: limit('customer') };
  }

  /** Counts an attempt. Returns a function that takes it back, or nothing when the limit is reached. */
  async take(email: string, sender: string): Promise<(() => Promise<void>) | undefined> {
    const isOwner = await this.#networks.isKnown(email, sender);
    const counts: [RateLimit, string][] = [[this.#most.each, `${sender} ${email}`]];
    if (!isOwner) counts.push([this.#most.customer, customerOf(sender)], [this.#most.strangers, email]);
    // The loop ends at the first limit that is reached, so that a refused attempt doesn't count towards the others.
    for (const [limit, who] of counts) if (!(await this.#limits.take(limit, who))) return undefined;
    return async () => {
      for (const [limit, who] of counts) await this.#limits.giveBack(limit, who);
    };
  }
}
