/**
 * The languages that cards are printed in. The first of a category's languages is its default, and a copy in that
 * language stores none: null always means the default.
 */

/** Such as "en" or "zh-TW". */
export type CardLanguage = string;

export type LanguageList = readonly CardLanguage[];

/** An item that may come in languages of its own. Without any, its category's count. */
interface Printed {
  languages?: LanguageList | null;
}
type MaybePrinted = Printed | null | undefined;
type MaybeList = LanguageList | null | undefined;

const ENGLISH_NAMES: Readonly<Record<CardLanguage, string>> = {
  en: 'English',
  fr: 'French',
  de: 'German',
  it: 'Italian',
  es: 'Spanish',
  pt: 'Portuguese',
  nl: 'Dutch',
  pl: 'Polish',
  ru: 'Russian',
  ja: 'Japanese',
  ko: 'Korean',
  'zh-TW': 'Traditional Chinese',
  th: 'Thai',
  id: 'Indonesian',
};
const SHORT_LABELS: Readonly<Record<CardLanguage, string>> = { ja: 'JP', ko: 'KR', 'zh-TW': 'TC' };

export const isLanguageCode = (value: unknown): value is CardLanguage =>
  typeof value === 'string' && /^[a-z]{2}(-[A-Z]{2})?$/.test(value);

export function normalizeLanguageList(value: unknown): CardLanguage[] | null {
  const codes = Array.isArray(value) ? [...new Set(value.filter(isLanguageCode))] : [];
  return codes.length > 0 ? codes : null;
}

export const availableLanguages = (item: MaybePrinted, categoryList: MaybeList): LanguageList =>
  item?.languages?.length ? item.languages : (categoryList ?? []);

export const defaultLanguage = (categoryList: MaybeList): CardLanguage | null => categoryList?.[0] ?? null;

export const initialLanguage = (item: MaybePrinted, categoryList: MaybeList): CardLanguage | null =>
  availableLanguages(item, categoryList)[0] ?? null;

export const languageApplies = (item: MaybePrinted, categoryList: MaybeList): boolean =>
  availableLanguages(item, categoryList).length > 0;

export const storedLanguage = (categoryList: MaybeList, code: unknown): CardLanguage | null =>
  isLanguageCode(code) && code !== defaultLanguage(categoryList) ? code : null;

export const shownLanguage = (categoryList: MaybeList, stored: unknown): CardLanguage | null =>
  isLanguageCode(stored) ? stored : defaultLanguage(categoryList);

/** The languages that a copy can be changed to, with its present one even where that isn't offered any more. */
export function pickerLanguages(
  item: MaybePrinted,
  categoryList: MaybeList,
  stored: unknown,
): CardLanguage[] {
  const current = shownLanguage(categoryList, stored);
  return [...new Set([...availableLanguages(item, categoryList), ...(current === null ? [] : [current])])];
}

/** The language that a new copy stores when the user prefers one, which the item may not come in. */
export function preferredLanguage(
  item: MaybePrinted,
  categoryList: MaybeList,
  preference: unknown,
): CardLanguage | null {
  const offered = availableLanguages(item, categoryList);
  const wanted = shownLanguage(categoryList, preference);
  return storedLanguage(categoryList, wanted !== null && offered.includes(wanted) ? wanted : offered[0]);
}

export const sameLanguage = (
  a: CardLanguage | null | undefined,
  b: CardLanguage | null | undefined,
): boolean => (a ?? null) === (b ?? null);

export const languageShort = (code: CardLanguage): string =>
  Object.hasOwn(SHORT_LABELS, code) ? SHORT_LABELS[code]! : code.toUpperCase();

export const isKnownLanguage = (code: CardLanguage): boolean => Object.hasOwn(ENGLISH_NAMES, code);

export const languageEnglishName = (code: CardLanguage): string =>
  isKnownLanguage(code) ? ENGLISH_NAMES[code]! : code;
