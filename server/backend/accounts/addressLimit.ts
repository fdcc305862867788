import type { Sender } from '../../http/sender.ts';
import type { KnownNetworks } from './networks.ts';
import { countsOf, type Count, type RateLimit, type RateLimits, type SenderLimit } from './rateLimits.ts';

interface Most {
  /** Attempts of one network with one e-mail address. */
  each: number;
  /** Attempts of all unknown networks together with one e-mail address. */
  strangers: number;
  /** Attempts of one network and of one customer with any e-mail addresses. */
  any: SenderLimit['most'];
}

/**
 * A rate limit on attempts with an e-mail address, such as guessed passwords. Networks from which the account has been
 * signed in to before have a limit of their own, so that strangers can't lock the owner out.
 */
export class AddressLimit {
  readonly #limits: RateLimits;
  readonly #networks: KnownNetworks;
  readonly #each: RateLimit;
  readonly #strangers: RateLimit;
  readonly #any: SenderLimit;

  constructor(limits: RateLimits, networks: KnownNetworks, kind: string, most: Most, minutes: number) {
    this.#limits = limits;
    this.#networks = networks;
    this.#each = { kind: `${kind}, each`, most: most.each, minutes };
    this.#strangers = { kind: `${kind}, strangers`, most: most.strangers, minutes };
    this.#any = { kind, most: most.any, minutes };
  }

  /** Counts an attempt. Returns a function that takes it back, or nothing when the limit is reached. */
  async take(email: string, sender: Sender): Promise<(() => Promise<void>) | undefined> {
    const isOwner = await this.#networks.isKnown(email, sender);
    return this.#limits.takeAll([
      [this.#each, `${sender.network} ${email}`],
      ...(isOwner ? [] : [...countsOf(this.#any, sender), [this.#strangers, email] satisfies Count]),
    ]);
  }
}
