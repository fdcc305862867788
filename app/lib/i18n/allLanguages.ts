/*
 * Joins each code of `supportedLanguages` with its row in a table of names and with a flag, once
 * at import. The list keeps the order of `supportedLanguages`, so the order of the table has no
 * effect.
 */
import { deviceLocales } from '@platform/locale';
import { supportedLanguages } from '@app/lib/i18n';

export interface UiLanguage {
  code: string;
  name: string;
  /** The name in the language itself, so that users find theirs whatever the current language is. */
  nativeName: string;
  flag: string;
}

/**
 * Each supported code needs a row here. The region is two capital letters, which `flagOf` shifts
 * by 0x1f1a5: "G" is 0x47 and becomes 0x1f1ec, the regional indicator G.
 */
const NAMES: Readonly<Record<string, readonly [name: string, nativeName: string, region: string]>> = {
  en: ['English', 'English', 'GB'],
  es: ['Spanish', 'Español', 'ES'],
  fr: ['French', 'Français', 'FR'],
  de: ['German', 'Deutsch', 'DE'],
  it: ['Italian', 'Italiano', 'IT'],
  pt: ['Portuguese', 'Português', 'PT'],
  ja: ['Japanese', '日本語', 'JP'],
  ko: ['Korean', '한국어', 'KR'],
  zh: ['Chinese (Simplified)', '中文 (简体)', 'CN'],
  'zh-TW': ['Chinese (Traditional)', '中文 (繁體)', 'TW'],
  th: ['Thai', 'ไทย', 'TH'],
  id: ['Indonesian', 'Bahasa Indonesia', 'ID'],
  nl: ['Dutch', 'Nederlands', 'NL'],
  ru: ['Russian', 'Русский', 'RU'],
  vi: ['Vietnamese', 'Tiếng Việt', 'VN'],
  pl: ['Polish', 'Polski', 'PL'],
  da: ['Danish', 'Dansk', 'DK'],
  tr: ['Turkish', 'Türkçe', 'TR'],
  cs: ['Czech', 'Čeština', 'CZ'],
  sv: ['Swedish', 'Svenska', 'SE'],
  he: ['Hebrew', 'עברית', 'IL'],
  no: ['Norwegian', 'Norsk', 'NO'],
  fi: ['Finnish', 'Suomi', 'FI'],
  hu: ['Hungarian', 'Magyar', 'HU'],
  ar: ['Arabic', 'العربية', 'SA'],
  el: ['Greek', 'Ελληνικά', 'GR'],
  ro: ['Romanian', 'Română', 'RO'],
  uk: ['Ukrainian', 'Українська', 'UA'],
  ms: ['Malay', 'Bahasa Melayu', 'MY'],
  tl: ['Tagalog', 'Tagalog', 'PH'],
  bn: ['Bengali', 'বাংলা', 'BD'],
  hi: ['Hindi', 'हिन्दी', 'IN'],
};

/** A flag's emoji is its region in letters of their own. */
const flagOf = (region: string) =>
  String.fromCodePoint(...[...region].map((letter) => letter.charCodeAt(0) + 0x1f1a5));

/** The languages that the app has texts for. */
export const allLanguages: readonly UiLanguage[] = supportedLanguages.map((code) => {
  // The `!` only quiets the type check: a code without a row would throw here while the module
  // loads.
  const [name, nativeName, region] = NAMES[code]!;
  // Only the device's first locale counts, and it is read at import, so a later change of region
  // doesn't reach the list.
  const isAmerican = code === 'en' && deviceLocales()[0]?.region === 'US';
  return { code, name, nativeName, flag: flagOf(isAmerican ? 'US' : region) };
});
