/** Guesses the user's language before any stored setting can be read. */
import { lastLanguage } from '@platform/pageLanguage';
import { getDeviceLanguage } from '../lib/i18n/languages';

/**
 * The last used language, or the device's. The guess is wrong only if the device's has changed since the last start.
 */
export const likelyLanguage = (): string => lastLanguage() ?? getDeviceLanguage();

/**
 * Prefetches the translation while the app's own scripts load, which would ask for it only when they are about to draw.
 */
export async function prefetchTexts(): Promise<void> {
  const language = likelyLanguage();
  if (language !== 'en') await (await import('../lib/i18n/translations')).fetchTranslation(language);
}
