/**
 * The card that was scanned last, by all its candidates: while the camera goes on seeing it, it isn't scanned again.
 * Another card takes its place.
 */

/** Out of sight for so long, a card counts as a new one. */
const EXPIRES_MS = 2000;

class IDCache {
  #ids: ReadonlySet<string> = new Set();
  #seenAt = 0;
  #isResting = false;

  /** True when the group is the card that was seen last. Otherwise that is what it is from now on. */
  checkInGroup(ids: readonly string[]): boolean {
    const now = Date.now();
    const isKnown = this.#isResting || now - this.#seenAt <= EXPIRES_MS;
    const isRepeat = isKnown && ids.some((id) => this.#ids.has(id));
    if (!isRepeat) this.#ids = new Set(ids);
    this.#seenAt = now;
    return isRepeat;
  }

  /** The next sight of the card counts as new. */
  removeIDs(ids: readonly string[]): void {
    this.#ids = new Set([...this.#ids].filter((id) => !ids.includes(id)));
  }

  clear(): void {
    this.#ids = new Set();
  }

  /** Nobody looks for cards now, so that this time doesn't count. */
  rest(): void {
    if (this.#isResting) return;
    // What was out of sight for too long already stays forgotten.
    if (Date.now() - this.#seenAt > EXPIRES_MS) this.clear();
    this.#isResting = true;
  }

  resume(): void {
    if (!this.#isResting) return;
    this.#isResting = false;
    this.#seenAt = Date.now();
  }
}

export const idCache = new IDCache();
