/**
 * Debounces scans: remembers the last scanned card by all its candidates, so that it isn't scanned again while the
 * camera goes on seeing it.
 */

/** After this long out of sight a card counts as a new one. */
const EXPIRES_MS = 2000;

class IDCache {
  #ids: ReadonlySet<string> = new Set();
  #seenAt = 0;
  #isResting = false;

  /** Returns whether the group is the card that was seen last, and remembers it otherwise. */
  checkInGroup(ids: readonly string[]): boolean {
    const now = Date.now();
    const isKnown = this.#isResting || now - this.#seenAt <= EXPIRES_MS;
    const isRepeat = isKnown && ids.some((id) => this.#ids.has(id));
    if (!isRepeat) this.#ids = new Set(ids);
    this.#seenAt = now;
    return isRepeat;
  }

  /** The next sight of the card counts as new, whichever of its candidates it was taken for. */
  removeIDs(ids: readonly string[]): void {
    if (ids.some((id) => this.#ids.has(id))) this.clear();
  }

  clear(): void {
    this.#ids = new Set();
  }

  /** Pauses the expiry while the scanner isn't looking for cards. */
  rest(): void {
    if (this.#isResting) return;
    // A card that has expired already is forgotten.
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
