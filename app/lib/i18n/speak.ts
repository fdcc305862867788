import { setPageLanguage } from '@platform/pageLanguage';
import { fetchLanguage, i18n, loadLanguage } from './instance';

let wanted = '';

/**
 * Turns every text and the page itself to the language, once its texts are there. Fails where they can't be had, and
 * false when another language has been wanted meanwhile: either way the present one stays.
 */
export async function speak(language: string): Promise<boolean> {
  wanted = language;
  await fetchLanguage(language);
  if (language !== wanted) return false;
  loadLanguage(language);
  if (i18n.language !== language) await i18n.changeLanguage(language);
  setPageLanguage(language);
  return true;
}
