/** Sets as words of a search may name them. */
import { numberVariants, type SearchToken } from './tokens';
import { BETWEEN_WORDS, fold, withoutMarks } from './text';

export interface SearchSet {
  id: number;
  /**
   * Folded, but with its marks: without them "ガ" would become "カ".
   */
  name: string;
  words: readonly string[];
  /** Its code and abbreviation. */
  codes: readonly string[];
}

export interface SetNames {
  id: number;
  name: string;
  code: string | null;
  abbreviation: string | null;
}

export function toSearchSet({ id, name, code, abbreviation }: SetNames): SearchSet {
  // "sv-01" becomes "sv01", as a typed number does too; a missing text becomes empty and is
  // dropped below.
  const codes = [code, abbreviation].map((text) => withoutMarks(text ?? '').replace(/[^\p{L}\p{N}]+/gu, ''));
  return {
    id,
    name: fold(name),
    words: withoutMarks(name).split(BETWEEN_WORDS).filter(Boolean),
    codes: [...new Set(codes.filter(Boolean))],
  };
}

/** The sets that the word names. */
export function matchSetIds(token: SearchToken, sets: readonly SearchSet[]): number[] {
  const names = matcherOf(token);
  return sets.filter(names).map(({ id }) => id);
}

function matcherOf(token: SearchToken): (set: SearchSet) => boolean {
  if (token.kind === 'name') {
    if (token.cjk) return ({ name }) => name.includes(token.text);
    const text = withoutMarks(token.text);
    // A code must be typed in full, a word of the name only begun: "sw" names "Sword & Shield
    // Promos", but "sws" doesn't name the code "SWSH".
    return ({ words, codes }) => codes.includes(text) || words.some((word) => word.startsWith(text));
  }
  // A number must be a whole word or code: "151" names "Pokémon 151", "15" doesn't. The padded
  // spellings let 7 match "007".
  const spellings = new Set(numberVariants(token.kind === 'digits' ? String(token.value) : token.text));
  return ({ words, codes }) => [...codes, ...words].some((word) => spellings.has(word));
}
