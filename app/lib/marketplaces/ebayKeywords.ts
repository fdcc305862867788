/** Builds the keywords with which a search on eBay finds listings of exactly this card. */
import { splitPrintedNumber } from '@app/lib/catalog/categories';
import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import { resolveDefaultVariant, type VariantCode } from '@app/lib/catalog/variantTypes';
import {
  EBAY_FAKE_TERMS,
  EBAY_GRADE_NOISE_TERMS,
  EBAY_GRADED_TERMS,
  EBAY_NOISE_TERMS,
  EBAY_PSA_SYNONYMS,
  EBAY_SET_RULES,
  EBAY_SYMBOL_WORDS,
  MCDONALDS_SERIES,
  POP_SERIES,
  PRINTING_TERMS,
  TRAINER_KITS_SERIES,
  type EbayGrade,
} from './ebayTerms';

/** Longer groups and searches find nothing at all. */
export const MAX_TERM_LENGTH = 95;
/**
 * Counted before the keywords are encoded for the address, where a space alone takes three
 * characters.
 */
export const MAX_KEYWORDS_LENGTH = 400;

/**
 * Just the fields that the keywords depend on, so callers and tests need no complete catalogue
 * entry.
 */
type Item = Pick<CatalogItem, 'name' | 'number' | 'categoryId' | 'productType' | 'variants'>;
type ItemSet = Pick<CatalogSet, 'id' | 'name' | 'seriesName' | 'setType' | 'releaseDate'>;
type Maybe<Value> = Value | null | undefined;

const distinct = (terms: readonly string[]) => [...new Set(terms)];

/**
 * Splits accents from their letters, removes them and joins the rest again, so "Flabébé-GX"
 * becomes "flabebe" and "gx" while "ピ" stays whole. Curly apostrophes become straight ones, as
 * sellers' spelling may vary only in that sign.
 */
function normalizeEbayTokens(text: string): string[] {
  let plain = text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    // Other scripts keep their marks, and are written as everybody writes them.
    .normalize('NFC')
    .replace(/[\u2018\u2019]/g, "'");
  // The spaces around the word keep it apart from a name that the symbol directly follows.
  for (const [symbol, word] of Object.entries(EBAY_SYMBOL_WORDS))
    plain = plain.replaceAll(symbol, ` ${word} `);
  // Only a hyphen before "ex" or "gx" becomes a space; others inside a word stay. Brackets, quotes
  // and commas go because they have a meaning in the search, and so do hyphens at the start of a
  // word, which would turn it into an exclusion.
  return plain
    .replace(/-(?=(?:ex|gx)\b)/gi, ' ')
    .replace(/[()[\]",&\u2640\u2642\u2014\u2013:]/g, ' ')
    .toLowerCase()
    .split(/\s+/)
    .map((token) => token.replace(/^-+/, ''))
    .filter(Boolean);
}

/** The words of a card's name. A text in brackets is no part of it, unless there is nothing else. */
export function getNameTokens(name: string): string[] {
  // "Pikachu (Full Art)" gives just "pikachu". For "(Pikachu)" nothing is left, so the second
  // attempt keeps the text and loses only the brackets.
  const tokens = normalizeEbayTokens(name.replace(/\([^)]*\)|\[[^\]]*\]/g, ' '));
  return tokens.length > 0 ? tokens : normalizeEbayTokens(name);
}

const listed = (terms: readonly string[]) => `(${terms.join()})`;

/**
 * Shortens from the end, so callers must put the alternatives that matter most first. A single one
 * comes back without brackets and isn't shortened, and an empty list gives an empty text.
 */
export function orGroup(alternatives: readonly string[]): string {
  const kept = [...alternatives];
  while (kept.length > 1 && listed(kept).length > MAX_TERM_LENGTH) kept.pop();
  return kept.length > 1 ? listed(kept) : (kept[0] ?? '');
}

/** "4" is written "04" and "004" as well. */
export function getNumberForms(number: string): string[] {
  // At least one digit is left for the number itself, so "0" is read as the digit 0 without
  // leading zeros. "SWSH001" splits into "SWSH", "00" and "1".
  const parts = /^([a-z]*)(\s*)(0*)(\d+)([a-z]*)$/i.exec(number);
  // Reached by numbers such as "SM-P 001", whose hyphen the pattern doesn't allow. They get one
  // form, "sm-p001"; a number with nothing left gives none.
  if (!parts) {
    const rest = number.replace(/[()",\s]/g, '').toLowerCase();
    return rest ? [rest] : [];
  }
  const [, prefix = '', gap, zeros = '', digits = '', suffix = ''] = parts;
  const forms = distinct([digits, digits.padStart(2, '0'), digits.padStart(3, '0')]);
  // After a space the prefix may be missing in a listing: "SV 12" gives "12", "012" and "sv12".
  // Without a space it belongs to the number, so "SWSH001" gives "swsh1", "swsh01" and "swsh001".
  const written =
    prefix && gap
      ? [...forms.map((form) => form + suffix), prefix + zeros + digits + suffix]
      : forms.map((form) => prefix + form + suffix);
  return distinct(written.map((form) => form.toLowerCase()));
}

/** A set's name without the code that some names begin with. */
export const ebaySetName = (name: string): string =>
  name.replace(/^[A-Za-z]{1,6}\d{0,3}[A-Za-z]?(?::|\s+-)\s+/, '');

const isPromoSet = ({ setType, name }: ItemSet) => setType === 'promo' || name.includes('Promo');

/** Number and total as they are printed, or the set's name: either pins the card inside its set. */
export function getSetGroup(
  number: string,
  total: string | undefined,
  set: ItemSet,
  rules: Pick<typeof EBAY_SET_RULES, 'base1'> = EBAY_SET_RULES,
): string | null {
  // A total of "064" is reduced to "64", and both spellings are combined with each form of the
  // number: "4" then gives six, from "4/064" to "004/64". A missing total, or one of zeros only,
  // becomes empty and fails the check below.
  const count = (total ?? '').replace(/^0+/, '');
  if (!/^\d+$/.test(number) || isPromoSet(set) || !/^\d+$/.test(count)) return null;
  const numbers = getNumberForms(number);
  const printed = distinct([count.padStart(3, '0'), count]).flatMap((form) =>
    numbers.map((each) => `${each}/${form}`),
  );
  // The name for `base1` is fixed here, whatever the catalogue calls that set.
  const words = normalizeEbayTokens(set.id === rules.base1 ? 'Base Set' : ebaySetName(set.name));
  // Several words are quoted to be found as a phrase; a single word needs no quotes.
  const name = words.length > 1 ? [`"${words.join(' ')}"`] : words;
  // The name comes last, so it is the first to go when the group grows too long.
  return orGroup([...printed, ...name]);
}

export const basePrinting = (variants: readonly VariantCode[]): VariantCode | null =>
  resolveDefaultVariant({ variants }, 'primary');

/**
 * Not every code that turns up has an entry, "n" for instance, so the result can be undefined in
 * spite of the table's type.
 */
const termsOf = (code: VariantCode) =>
  Object.hasOwn(PRINTING_TERMS, code) ? PRINTING_TERMS[code] : undefined;

/** Whether a search for this printing finds anything else than one for the card. */
export function printingChangesEbay(variants: readonly VariantCode[], code: VariantCode): boolean {
  // A printing has words to ask for unless it is the base printing or has no entry with required
  // words. Failing that, it still makes a difference if another variant has marks to leave out:
  // "n" beside "rh" does, "n" beside "xx" doesn't.
  const needsNothing = code === basePrinting(variants) || !termsOf(code)?.require.length;
  return !needsNothing || variants.some((other) => other !== code && (termsOf(other)?.marks.length ?? 0) > 0);
}

interface Search {
  include: string[];
  exclude: string[];
}

function ofGrade(grade: EbayGrade): Search {
  if (grade === 'any') return { include: [], exclude: [] };
  if (grade === 'ungraded') return { include: [], exclude: EBAY_GRADED_TERMS };
  // Cuts off "psa", so "psa10" becomes 10.
  const number = Number(grade.slice(3));
  // Grade 8 leaves out "psa 8.5"; 9 and 10 have no such half grade to leave out.
  const half = number <= 8 ? [`"psa ${number}.5"`] : [];
  return {
    include: [orGroup([`"psa ${number}"`, grade, ...(EBAY_PSA_SYNONYMS[number] ?? [])])],
    exclude: [...half, ...EBAY_GRADE_NOISE_TERMS],
  };
}

function ofPrinting(variants: readonly VariantCode[], printing: Maybe<VariantCode>): Search {
  // A printing that the card doesn't have counts as none chosen, so the search stays that for the
  // card.
  if (!printing || !variants.includes(printing)) return { include: [], exclude: [] };
  const wanted = termsOf(printing);
  // The base printing asks for no words and relies on leaving out the marks of the others. For the
  // rest, each inner list becomes a group of its own, so "rch" needs a word for reverse and a word
  // for cosmos.
  const include = printing === basePrinting(variants) ? [] : (wanted?.require ?? []).map(orGroup);
  // The marks of "rh" are spared when the wanted printing lies on a reverse holo, since "reverse"
  // may well stand in its listings.
  const exclude = variants
    .filter((other) => other !== printing && !(other === 'rh' && wanted?.onReverse))
    .flatMap((other) => termsOf(other)?.marks ?? []);
  return { include, exclude };
}

/** How sellers name an English set that has a name of its own among them; null for all others. */
function ofNamedSet(set: ItemSet): Search | null {
  const { id, name, seriesName, releaseDate } = set;
  const rules = EBAY_SET_RULES;
  const only = (...include: string[]) => ({ include, exclude: [] });
  if (seriesName === MCDONALDS_SERIES) {
    // Takes the year from the set's name, then from the release date; with neither, the year is
    // left out.
    const year = /\b\d{4}\b/.exec(name)?.[0] ?? releaseDate?.slice(0, 4);
    return only('(mcdonalds,mcdonald)', ...(year ? [year] : []));
  }
  if (id === rules.jumbo) return only('jumbo');
  if (id === rules.best) return only('best');
  if (id === rules.ttbb) return { include: ['trick', 'trade'], exclude: ['cosmos', '2024'] };
  if (id === rules.ttbb24) return { include: ['trick', 'trade'], exclude: ['2022'] };
  if (seriesName === TRAINER_KITS_SERIES || name.includes('Trainer Kit')) return only('trainer', 'kit');
  if (seriesName === POP_SERIES || name.includes('POP Series')) return only('pop', 'series');
  return id === rules.cdc ? only('calendar') : null;
}

/** The words for sets whose cards have no number that would tell them apart. */
const SET_WORDS: Readonly<Record<number, readonly string[]>> = {
  [EBAY_SET_RULES.base1]: ['(base,base1)'],
  [EBAY_SET_RULES.ru1]: ['rumble'],
  [EBAY_SET_RULES.base6]: ['legendary'],
  [EBAY_SET_RULES.si1]: ['southern', 'islands'],
};

/**
 * "base set 2" keeps its quotes, so only the phrase is left out and not the words "base" and
 * "set", which the search itself needs.
 */
const LOOKALIKES: Readonly<Record<number, readonly string[]>> = {
  [EBAY_SET_RULES.base1]: ['"base set 2"', 'celebrations', '25th', 'classic'],
  [EBAY_SET_RULES.svp]: ['mcdonald', 'mcdonalds'],
};

/**
 * Where the catalogue's own split fails, the part before the first slash is used without a total,
 * so `getSetGroup` makes nothing of it. A blank number counts as none.
 */
function printedNumber(number: string | null): { num: string; total?: string } | null {
  const parts = splitPrintedNumber(number);
  if (parts) return parts;
  const num = number?.split('/')[0]!.trim();
  return num ? { num } : null;
}

function ofSet(item: Item, set: ItemSet): Search {
  // Sets listed under `noNumber` are treated as if the card had no number, which also rules out
  // the group of number and total.
  const number = EBAY_SET_RULES.noNumber.has(set.id) ? null : printedNumber(item.number);
  const forms = number ? getNumberForms(number.num) : [];
  const named = item.categoryId === 3 ? ofNamedSet(set) : null;
  // The set is named in just one way: by the sellers' name if it has one, else by number and
  // total, else by `SET_WORDS`. For `base1`, "4/102" gives the group, and a card without a number
  // gets "(base,base1)".
  const group = !named && number ? getSetGroup(number.num, number.total, set) : null;
  const isPromo = isPromoSet(set) && set.seriesName !== MCDONALDS_SERIES && item.productType !== 2;
  return {
    include: [
      ...(forms.length > 0 ? [orGroup(forms)] : []),
      ...(named?.include ?? (group ? [group] : (SET_WORDS[set.id] ?? []))),
      ...(isPromo ? ['promo'] : []),
    ],
    exclude: [
      ...(named?.exclude ?? []),
      ...(LOOKALIKES[set.id] ?? []),
      ...(set.id === EBAY_SET_RULES.jumbo ? [] : ['jumbo', 'oversized']),
    ],
  };
}

const JAPANESE = '(japanese,jp,jpn,japan)';
const CHINESE = '(chinese,simplified,cn)';

/**
 * Knows only lower-case letters, so the text must be lowered first. Brackets, commas and quotes
 * separate words just as spaces do.
 */
const wordsOf = (text: string) => text.split(/[^a-z0-9']+/).filter(Boolean);

/** Null where there is nothing to search for. */
export function buildEbayKeywords(
  item: Maybe<Item>,
  set: Maybe<ItemSet>,
  grade: EbayGrade = 'any',
  printing?: Maybe<VariantCode>,
): string | null {
  const name = item?.name ? getNameTokens(item.name) : [];
  if (!item || !set || name.length === 0) return null;
  // Grades and printings are ignored for product type 2, even if the caller passes them.
  const isSealed = item.productType === 2;
  const graded = ofGrade(isSealed ? 'any' : grade);
  const printed = ofPrinting(item.variants, isSealed ? null : printing);
  const inSet = ofSet(item, set);
  const { categoryId } = item;

  // Lowered before duplicates are removed, so a word that the name and the set share is asked for
  // once, at its first place.
  const include = distinct(
    [
      ...name,
      ...inSet.include,
      ...(categoryId === 85 ? [JAPANESE] : categoryId === 1001 ? [CHINESE] : []),
      ...printed.include,
      ...graded.include,
    ].map((term) => term.toLowerCase()),
  );
  // The order is a ranking: when the search is too long, words are dropped from the end. Those of
  // the grade and the printing therefore last longest, and those for other languages go first.
  const exclude = [
    ...graded.exclude,
    ...printed.exclude,
    ...EBAY_NOISE_TERMS,
    ...inSet.exclude,
    ...(categoryId === 3 ? ['jp', 'japanese'] : []),
    ...EBAY_FAKE_TERMS,
    ...(categoryId === 3 ? ['korean', 'chinese'] : categoryId === 1001 ? ['korean', 'japanese'] : []),
  ];
  // A search must not exclude a part of the card's own name.
  const wanted = new Set(wordsOf(include.join(' ')));
  // A mark of another printing goes only if all its words are wanted, so "master ball" is still
  // left out when "ball" alone is. Other phrases stay in any case, and other single words go as
  // soon as they are wanted: "Booster Pack" doesn't leave out "pack".
  const kept = distinct(exclude).filter((term) =>
    printed.exclude.includes(term)
      ? !wordsOf(term.replaceAll('"', '')).every((word) => wanted.has(word))
      : term.startsWith('"') || !wanted.has(term),
  );
  return assemble(include, kept);
}

/**
 * Fills one list after another in the given order, each up to the limit. If the whole is still too
 * long, it starts over without the last excluded word, which can also change the lists. The
 * included words are not shortened, so they alone may exceed the limit.
 */
function assemble(include: readonly string[], exclude: readonly string[]): string {
  const groups: string[][] = [];
  for (const term of exclude) {
    const last = groups.at(-1);
    // The minus sign counts towards the 95 characters here, unlike in `orGroup`. A term that
    // doesn't fit opens the next list.
    if (last && `-${listed([...last, term])}`.length <= MAX_TERM_LENGTH) last.push(term);
    else groups.push([term]);
  }
  const text = [...include, ...groups.map((group) => `-${listed(group)}`)].join(' ');
  // Once no excluded words are left, the text is returned at whatever length it has, which ends
  // the recursion.
  return text.length > MAX_KEYWORDS_LENGTH && exclude.length > 0
    ? assemble(include, exclude.slice(0, -1))
    : text;
}
