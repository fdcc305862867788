/**
 * The catalogue's picture hashes, to be searched many hundred times a second. There are some ten thousand, and comparing
 * one with all of them takes a tenth of a millisecond: no cleverer order would pay.
 */
import type { HashPair, Match, MatchLimits } from './cards';

export interface HashEntry extends HashPair {
  readonly id: string;
}

/** The entries in typed arrays, which are cheap to send to the worker. */
export interface PackedHashes {
  readonly ids: readonly string[];
  /** Two words for each id. Apart from the long ones, since nearly every search ends here. */
  readonly short: Uint32Array;
  /** Eight words for each id. */
  readonly long: Uint32Array;
}

/** The number of bits in which the short and the long hash differ (Hamming distance). */
export interface Distance {
  readonly distance64: number;
  readonly distance256: number;
}

export interface Neighbour extends Distance {
  readonly id: string;
  /** The position in the index, valid until the index is replaced. */
  readonly entry: number;
}

/** The sum of both distances. A chance match in one hash is rarely one in the other. */
export const totalDistance = ({ distance64, distance256 }: Distance): number => distance64 + distance256;

const SHORT = 2;
const LONG = 8;

/** No card is named whose short hash lies further away. */
const MOST_SHORT = 24;

/** Prints of one drawing differ by no more bits of both hashes together; other drawings hardly ever by less. */
const REPRINTS = 76;

/** A print that is ahead of all others by more bits of the long hash is the card. */
const CLEARLY_AHEAD = 16;

/**
 * What the card may be, best first: the likeliest of these prints of one drawing, if it is clearly ahead, else all of them.
 * A picture's noise is greater than what tells prints apart, and may put the right one last.
 */
export function likelyPrints(prints: readonly (Distance & Match)[]): Match[] {
  const sorted = prints.toSorted(bestFirst);
  const [best, next] = sorted;
  const isClear = !next || next.distance256 > best!.distance256 + CLEARLY_AHEAD;
  return sorted.slice(0, isClear ? 1 : undefined).map(({ id }) => ({ id }));
}

const bestFirst = (a: Distance, b: Distance) => a.distance256 - b.distance256 || a.distance64 - b.distance64;

export function packHashes(entries: readonly HashEntry[]): PackedHashes {
  const short = new Uint32Array(entries.length * SHORT);
  const long = new Uint32Array(entries.length * LONG);
  entries.forEach(({ hash64, hash256 }, at) => {
    writeBits(hash64, short, at * SHORT, SHORT);
    writeBits(hash256, long, at * LONG, LONG);
  });
  return { ids: entries.map(({ id }) => String(id)), short, long };
}

function writeBits(digits: string, words: Uint32Array, at: number, count: number) {
  for (let word = 0; word < count; word++)
    words[at + word] = parseInt(digits.slice(word * 8, word * 8 + 8), 16);
}

export class HashIndex {
  #hashes: PackedHashes = packHashes([]);
  readonly #short = new Uint32Array(SHORT);
  readonly #long = new Uint32Array(LONG);

  /** Returns how many entries there are now. */
  replace(hashes: PackedHashes): number {
    this.#hashes = hashes;
    return hashes.ids.length;
  }

  /** The entry that looks most like the hash, if one differs by no more than this in both hashes together. */
  nearest(hash: HashPair, limit: number): Neighbour | undefined {
    let best: Neighbour | undefined;
    let most = limit;
    this.#read(hash);
    this.#search((neighbour) => {
      best = neighbour;
      most = totalDistance(neighbour) - 1;
      return most;
    }, most);
    return best;
  }

  /** How far the hash lies from that entry. */
  distance(hash: HashPair, entry: number): Distance {
    this.#read(hash);
    return { distance64: this.#distance64(entry), distance256: this.#distance256(entry) };
  }

  /** All prints of that entry's drawing, the entry included, with their distance from it. */
  reprints(entry: number): Neighbour[] {
    const { short, long } = this.#hashes;
    this.#short.set(short.subarray(entry * SHORT, (entry + 1) * SHORT));
    this.#long.set(long.subarray(entry * LONG, (entry + 1) * LONG));
    return this.#near(REPRINTS);
  }

  /** All that may be the card, best first. */
  match(hash: HashPair, { maxDistance64, maxDistance256 }: MatchLimits): Match[] {
    this.#read(hash);
    const [best] = this.#near(maxDistance64 + maxDistance256)
      .filter(({ distance64, distance256 }) => distance64 <= maxDistance64 && distance256 <= maxDistance256)
      .toSorted(bestFirst);
    const prints = best ? this.reprints(best.entry) : [];
    return likelyPrints(prints.map((print) => ({ ...print, ...this.distance(hash, print.entry) })));
  }

  /** All entries that differ from the hash that was read by no more than this in both hashes together. */
  #near(limit: number): Neighbour[] {
    const near: Neighbour[] = [];
    this.#search((neighbour) => {
      near.push(neighbour);
      return limit;
    }, limit);
    return near;
  }

  /** Calls the listener for each entry within the limit. It returns the limit for the rest of the search. */
  #search(onNear: (neighbour: Neighbour) => number, limit: number) {
    const { ids, short } = this.#hashes;
    const [first, second] = [this.#short[0]!, this.#short[1]!];
    let most = limit;
    for (let entry = -1; (entry = nextNear(short, first, second, entry + 1)) < ids.length;) {
      const distance64 = this.#distance64(entry);
      const distance256 = this.#distance256(entry, most - distance64);
      if (distance64 + distance256 > most) continue;
      most = onNear({ id: ids[entry]!, entry, distance64, distance256 });
    }
  }

  #read({ hash64, hash256 }: HashPair) {
    writeBits(hash64, this.#short, 0, SHORT);
    writeBits(hash256, this.#long, 0, LONG);
  }

  #distance64(entry: number): number {
    const { short } = this.#hashes;
    const at = entry * SHORT;
    return ones(short[at]! ^ this.#short[0]!) + ones(short[at + 1]! ^ this.#short[1]!);
  }

  /** The Hamming distance of the long hashes. Stops counting beyond `most`. */
  #distance256(entry: number, most = Infinity): number {
    const { long } = this.#hashes;
    let distance = 0;
    for (let word = 0; word < LONG && distance <= most; word++)
      distance += ones(long[entry * LONG + word]! ^ this.#long[word]!);
    return distance;
  }
}

/**
 * The next entry whose short hash lies near these two words. Unlike pictures differ in half of all bits, so nearly every
 * search ends here, and most of its time is spent here: as a function of its own this loop runs a quarter faster.
 */
function nextNear(short: Uint32Array, first: number, second: number, from: number): number {
  let at = from * SHORT;
  while (at < short.length && ones(short[at]! ^ first) + ones(short[at + 1]! ^ second) > MOST_SHORT)
    at += SHORT;
  return at / SHORT;
}

/** How many bits are set. */
function ones(word: number): number {
  let sum = word - ((word >>> 1) & 0x55555555);
  sum = (sum & 0x33333333) + ((sum >>> 2) & 0x33333333);
  return Math.imul((sum + (sum >>> 4)) & 0x0f0f0f0f, 0x01010101) >>> 24;
}
