import { deviceLocales } from '@platform/locale';

/** In the order in which users choose from them. */
// prettier-ignore
export const supportedLanguages: readonly string[] = [
  'en', 'es', 'fr', 'de', 'it', 'pt', 'ja', 'ko', 'zh', 'zh-TW', 'th', 'id', 'nl', 'ru', 'vi', 'pl',
  'da', 'tr', 'cs', 'sv', 'he', 'no', 'fi', 'hu', 'ar', 'el', 'ro', 'uk', 'ms', 'tl', 'bn', 'hi',
];

/** Devices name some languages otherwise than the app does. */
const ALIASES: Readonly<Record<string, string>> = { nb: 'no', nn: 'no', fil: 'tl', iw: 'he', in: 'id' };

interface LocaleName {
  language?: string | null;
  /** The whole tag, such as "zh-Hant-TW". */
  tag?: string | null;
}

/** The app's language for a locale of the device, or null where it doesn't speak it. */
export function languageForLocale({ language, tag }: LocaleName): string | null {
  if (!language) return null;
  let code = Object.hasOwn(ALIASES, language) ? ALIASES[language]! : language;
  if (code === 'zh' && /TW|HK|Hant/.test(tag ?? '')) code = 'zh-TW';
  return supportedLanguages.includes(code) ? code : null;
}

export function resolveDeviceLanguage(): string | null {
  const [favourite] = deviceLocales();
  return favourite ? languageForLocale(favourite) : null;
}

export const getDeviceLanguage = (): string => resolveDeviceLanguage() ?? 'en';

export const isDeviceLanguageSupported = (): boolean => resolveDeviceLanguage() !== null;
