export {
  getDeviceLanguage,
  isDeviceLanguageSupported,
  languageForLocale,
  resolveDeviceLanguage,
  supportedLanguages,
} from './languages';
export { fetchLanguage, i18n, loadLanguage, NUMBER_LOCALE_CHANGED } from './instance';
export type { Texts } from './instance';
export type { TextTree } from './files';
export type { TextOptions, Translate } from './translator';
export { setQuantityFormatter } from './placeholders';
export { applyLanguageDirection, directionOf } from './direction';
export { applyLanguage } from './applyLanguage';
export { switchLanguage } from './switchLanguage';
export { useTranslation } from './useTranslation';
export {
  convertUsd,
  formatConvertedPrice,
  formatLocaleNumber,
  formatNumber,
  formatUnit,
  getDecimalSeparator,
  getLocaleFromCurrency,
  usdFromDisplay,
} from './numbers';
