/** The user's language before anything that is stored has been read. */
import { lastLanguage } from '@platform/pageLanguage';
import { getDeviceLanguage } from '../lib/i18n/languages';

/** Wrong only when the device speaks another language since the last start. */
export const likelyLanguage = (): string => lastLanguage() ?? getDeviceLanguage();

/** Brings its texts beside the app itself, which would ask for them only when it is about to draw. */
export async function fetchTextsAhead(): Promise<void> {
  const language = likelyLanguage();
  if (language !== 'en') await (await import('../lib/i18n/translations')).fetchTranslation(language);
}
