/**
 * A map by item id that never changes: `patched` gives the next one, which shares with it all but the parts where
 * something differs. Copying twenty thousand owned cards for each added copy would cost more than a frame.
 */
export class PatchedMap<Value> implements ReadonlyMap<string, Value> {
  readonly size: number;
  readonly #parts: readonly (ReadonlyMap<string, Value> | undefined)[];

  private constructor(parts: readonly (ReadonlyMap<string, Value> | undefined)[]) {
    this.#parts = parts;
    this.size = parts.reduce((sum, part) => sum + (part?.size ?? 0), 0);
  }

  static of<Value>(entries: Iterable<readonly [string, Value]>): PatchedMap<Value> {
    return new PatchedMap<Value>([]).patched(entries);
  }

  /** An entry without a value is taken out. */
  patched(entries: Iterable<readonly [string, Value | undefined]>): PatchedMap<Value> {
    const parts = [...this.#parts];
    const own = new Map<number, Map<string, Value>>();
    for (const [key, value] of entries) {
      const place = placeOf(key);
      let part = own.get(place);
      if (!part) {
        own.set(place, (part = new Map(parts[place])));
        parts[place] = part;
      }
      if (value === undefined) part.delete(key);
      else part.set(key, value);
    }
    return own.size ? new PatchedMap(parts) : this;
  }

  get(key: string): Value | undefined {
    return this.#parts[placeOf(key)]?.get(key);
  }

  has(key: string): boolean {
    return this.get(key) !== undefined;
  }

  *entries(): MapIterator<[string, Value]> {
    for (const part of this.#parts) if (part) yield* part;
  }

  *keys(): MapIterator<string> {
    for (const [key] of this) yield key;
  }

  *values(): MapIterator<Value> {
    for (const [, value] of this) yield value;
  }

  [Symbol.iterator](): MapIterator<[string, Value]> {
    return this.entries();
  }

  forEach(visit: (value: Value, key: string, map: ReadonlyMap<string, Value>) => void): void {
    for (const [key, value] of this) visit(value, key, this);
  }
}

const PARTS = 1024;

const placeOf = (id: string): number => Number(id) & (PARTS - 1);
