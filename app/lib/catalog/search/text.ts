/** Normalises names and splits them into words, so that "Pokémon" and "pokemon" are one word. */

/** Runs of anything that is neither a letter nor a number. */
export const BETWEEN_WORDS = /[^\p{L}\p{N}]+/u;

export const fold = (text: string): string => text.normalize('NFKC').toLowerCase();

export const withoutMarks = (text: string): string =>
  fold(text)
    .normalize('NFD')
    .replace(/\p{M}+/gu, '');
