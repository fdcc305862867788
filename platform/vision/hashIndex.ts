/**
 * The catalogue's picture hashes, to be searched many hundred times a second. There are some ten thousand, and comparing
 * one with all of them takes a tenth of a millisecond: no cleverer order would pay.
 */
import type { HashPair, Match, MatchLimits } from './cards';

export interface HashEntry extends HashPair {
  readonly id: string;
}

/** The entries as a message that costs next to nothing to send. */
export interface PackedHashes {
  readonly ids: readonly string[];
  /** Two words for each id. Apart from the long ones, since nearly every search ends here. */
  readonly short: Uint32Array;
  /** Eight words for each id. */
  readonly long: Uint32Array;
}

export interface Neighbour {
  readonly id: string;
  readonly distance64: number;
  readonly distance256: number;
}

const SHORT = 2;
const LONG = 8;

/** Prints of one drawing differ by their pictures' own noise; what lies further behind the best is another drawing. */
const WITHIN_BEST = 16;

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

  /** Answers how many there are now. */
  replace(hashes: PackedHashes): number {
    this.#hashes = hashes;
    return hashes.ids.length;
  }

  /** The entry that looks most like the hash, if any is within the limits. */
  nearest(hash: HashPair, limits: MatchLimits): Neighbour | undefined {
    let best: Neighbour | undefined;
    this.#search(hash, limits, (neighbour) => {
      best = neighbour;
      return neighbour.distance256 - 1;
    });
    return best;
  }

  /** All that may be the card, best first. */
  match(hash: HashPair, limits: MatchLimits): Match[] {
    const near: Neighbour[] = [];
    let reach = limits.maxDistance256;
    this.#search(hash, limits, (neighbour) => {
      near.push(neighbour);
      return (reach = Math.min(reach, neighbour.distance256 + WITHIN_BEST));
    });
    return near
      .filter(({ distance256 }) => distance256 <= reach)
      .sort((a, b) => a.distance256 - b.distance256 || a.distance64 - b.distance64)
      .map(({ id }) => ({ id }));
  }

  /** The listener answers how far the long hash may lie from now on. */
  #search(
    { hash64, hash256 }: HashPair,
    { maxDistance64, maxDistance256 }: MatchLimits,
    onNear: (neighbour: Neighbour) => number,
  ) {
    const { ids, short, long } = this.#hashes;
    const wanted = this.#long;
    writeBits(hash64, this.#short, 0, SHORT);
    writeBits(hash256, wanted, 0, LONG);
    const [first, second] = this.#short as unknown as [number, number];
    let reach = maxDistance256;
    for (let entry = 0, at = 0; entry < ids.length; entry++, at += SHORT) {
      const distance64 = ones(short[at]! ^ first) + ones(short[at + 1]! ^ second);
      if (distance64 > maxDistance64) continue;
      let distance256 = 0;
      for (let word = 0; word < LONG; word++) distance256 += ones(long[entry * LONG + word]! ^ wanted[word]!);
      if (distance256 <= reach) reach = onNear({ id: ids[entry]!, distance64, distance256 });
    }
  }
}

/** How many bits are set. */
function ones(word: number): number {
  let sum = word - ((word >>> 1) & 0x55555555);
  sum = (sum & 0x33333333) + ((sum >>> 2) & 0x33333333);
  return Math.imul((sum + (sum >>> 4)) & 0x0f0f0f0f, 0x01010101) >>> 24;
}
