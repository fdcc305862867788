/** Whether two cards are printings of the same one: by name, and by how alike their pictures are. */
import type { CategoryId, ItemId } from '../regions';

export interface PrintingCandidate {
  id: ItemId;
  categoryId: CategoryId;
  /** In US dollars. */
  value: number | null;
  setId: number | null;
  name: string;
  artist: string | null;
  number: string | null;
  supertype: string | null;
  releaseDate: string | null;
  /** In hexadecimal digits, as is the other. */
  hash64: string;
  hash256: string;
}

/** How many bits of each hash may differ. */
interface DistanceLimit {
  d64: number;
  d256: number;
}

/** The limits for cards by the same artist. */
const LOOSE: readonly DistanceLimit[] = [
  { d64: 12, d256: 96 },
  { d64: 16, d256: 64 },
];
const STRICT: readonly DistanceLimit[] = [{ d64: 12, d256: 64 }];
/** Promos of one set with other numbers are other cards, unless their pictures are nearly the same. */
const PROMO_WAIVE: readonly DistanceLimit[] = [{ d64: 6, d256: 40 }];
export const MAX_TILES = 20;

const isWithin = (limits: readonly DistanceLimit[], d64: number, d256: number) =>
  limits.some((limit) => d64 <= limit.d64 && d256 <= limit.d256);

/** The name without additions that tell printings apart, as in "Pikachu (Staff) - 58/102". */
export function baseName(name: string): string {
  let base = name.trim();
  for (let before = ''; base !== before;) {
    before = base;
    base = base.replace(/\s*\([^()]*\)$/, '').trim();
  }
  return base.replace(/\s-\s.*$/s, '').trim();
}

const plain = (text: string) => text.replaceAll('é', 'e').replaceAll('\u2019', "'");

export const foldName = (name: string): string => plain(baseName(name).normalize('NFC').toLowerCase());

/** The spellings to search for, since the database tells "é" from "e", and one apostrophe from the other. */
export function nameQueryVariants(name: string): string[] {
  const base = baseName(name);
  return [...new Set([base, plain(base), base.replaceAll('Poke', 'Poké').replaceAll("'", '\u2019')])];
}

const BASIC_ENERGY =
  /^(basic )?(grass|fire|water|lightning|psychic|fighting|darkness|metal|fairy|dragon) energy$/i;

/** Basic energies are left out: there are hundreds of each, and nobody looks for another one. */
export const isBasicEnergy = (name: string, supertype: string | null): boolean =>
  (supertype === null || supertype.toLowerCase() === 'energy') && BASIC_ENERGY.test(baseName(name));

export function isPromoStyleNumber(number: string | null): boolean {
  const text = number?.trim();
  if (!text) return false;
  const slash = text.indexOf('/');
  return !/^\d+$/.test(slash < 0 ? text : text.slice(slash + 1).trim());
}

const HEX = /^[0-9a-f]+$/i;

function bitsOf(word: number): number {
  let bits = word - ((word >>> 1) & 0x55555555);
  bits = (bits & 0x33333333) + ((bits >>> 2) & 0x33333333);
  return (((bits + (bits >>> 4)) & 0x0f0f0f0f) * 0x01010101) >>> 24;
}

/** How many bits differ; infinitely many where the two can't be compared. */
export function hamming(a: string, b: string): number {
  if (a.length !== b.length || !HEX.test(a) || !HEX.test(b)) return Infinity;
  let distance = 0;
  // In steps of 32 bits, since the bit operators take no more.
  for (let at = 0; at < a.length; at += 8)
    distance += bitsOf(parseInt(a.slice(at, at + 8), 16) ^ parseInt(b.slice(at, at + 8), 16));
  return distance;
}

const artistOf = ({ artist }: PrintingCandidate) => artist?.trim().toLowerCase() ?? '';

function isOtherPromo(base: PrintingCandidate, other: PrintingCandidate): boolean {
  return (
    base.setId !== null &&
    base.setId === other.setId &&
    isPromoStyleNumber(base.number) &&
    isPromoStyleNumber(other.number) &&
    base.number !== other.number
  );
}

/** The ids of the other printings, the most valuable first. */
export function matchPrintings(base: PrintingCandidate, candidates: readonly PrintingCandidate[]): ItemId[] {
  const name = foldName(base.name);
  if (!name || isBasicEnergy(base.name, base.supertype)) return [];
  const artist = artistOf(base);
  return candidates
    .filter((other) => {
      if (other.id === base.id || foldName(other.name) !== name) return false;
      if (isBasicEnergy(other.name, other.supertype)) return false;
      const d64 = hamming(base.hash64, other.hash64);
      const d256 = hamming(base.hash256, other.hash256);
      const limits = artist && artist === artistOf(other) ? LOOSE : STRICT;
      return isWithin(limits, d64, d256) && (!isOtherPromo(base, other) || isWithin(PROMO_WAIVE, d64, d256));
    })
    .sort(compareCandidates)
    .slice(0, MAX_TILES)
    .map(({ id }) => id);
}

const byNumber = new Intl.Collator('en', { numeric: true });

/** Compares two values. Missing ones come last. */
function compare<Value>(a: Value | null, b: Value | null, order: (a: Value, b: Value) => number): number {
  if (a === null || b === null) return Number(a === null) - Number(b === null);
  return order(a, b);
}

const compareCandidates = (a: PrintingCandidate, b: PrintingCandidate): number =>
  compare(a.value, b.value, (one, other) => other - one) ||
  compare(a.releaseDate, b.releaseDate, (one, other) => (one < other ? 1 : one > other ? -1 : 0)) ||
  a.categoryId - b.categoryId ||
  compare(a.number, b.number, byNumber.compare) ||
  a.id - b.id;
