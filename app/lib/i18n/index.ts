export {
  getDeviceLanguage,
  isDeviceLanguageSupported,
  languageForLocale,
  resolveDeviceLanguage,
  supportedLanguages,
} from './languages';
export { fetchLanguage, i18n, loadLanguage, NUMBER_LOCALE_CHANGED, setQuantityFormatter } from './instance';
export type { TextOptions, Texts, TextTree, Translate } from './instance';
export { speak } from './speak';
export { useTranslation } from './useTranslation';
export type { Translation } from './useTranslation';
export {
  convertUsd,
  formatConvertedPrice,
  formatLocaleNumber,
  formatNumber,
  getDecimalSeparator,
  getLocaleFromCurrency,
  usdFromDisplay,
} from './numbers';
