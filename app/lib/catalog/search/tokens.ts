/** Splits a typed query into words and says what each may be. */
import { BETWEEN_WORDS, fold } from './text';

const MAX_SEARCH_WORDS = 32;
const MOST_SPELLINGS = 64;

export type SearchToken =
  /** Chinese, Japanese and Korean are written without gaps: such a word may stand anywhere in a name. */
  | { kind: 'name'; text: string; cjk: boolean }
  | { kind: 'digits'; value: number }
  /** A card number that isn't only digits, such as "swsh045" or "4/102". */
  | { kind: 'number'; text: string };

const CJK = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u;

export const tokenizeQuery = (query: string): SearchToken[] =>
  fold(query).split(/\s+/u).filter(Boolean).flatMap(tokensOf).slice(0, MAX_SEARCH_WORDS);

function tokensOf(word: string): SearchToken[] {
  if (CJK.test(word)) return [{ kind: 'name', text: word, cjk: true }];
  if (!/[0-9]/.test(word))
    return word
      .split(BETWEEN_WORDS)
      .filter(Boolean)
      .map((text) => ({ kind: 'name', text, cjk: false }));

  const text = word.replace(/[^\p{L}\p{N}/]/gu, '');
  // More digits than a number can hold exactly are no card's place in its set.
  const value = /^[0-9]+$/.test(text) ? Number(text) : NaN;
  return [Number.isSafeInteger(value) ? { kind: 'digits', value } : { kind: 'number', text }];
}

/** How a card number may be written in the catalogue: "tg5" also as "tg05" and "tg005". */
export function numberVariants(text: string): string[] {
  let variants = [''];
  for (const run of text.match(/[0-9]+|[^0-9]+/g) ?? []) {
    const spellings = /[0-9]/.test(run) ? spellingsOf(run.replace(/^0+(?=.)/, '')) : [run];
    variants = variants
      .flatMap((start) => spellings.map((spelling) => start + spelling))
      .slice(0, MOST_SPELLINGS);
  }
  return [...new Set(variants)];
}

const spellingsOf = (digits: string) => [
  ...new Set([digits, digits.padStart(2, '0'), digits.padStart(3, '0')]),
];
