import { setPageLanguage } from '@platform/pageLanguage';
import { fetchLanguage, i18n, loadLanguage } from './instance';

let wanted = '';

/**
 * Switches all texts and the page to the language once its texts have been fetched. Throws when they can't be, and
 * returns false when another language has been chosen meanwhile: either way the current one stays.
 */
export async function applyLanguage(language: string): Promise<boolean> {
  wanted = language;
  await fetchLanguage(language);
  if (language !== wanted) return false;
  loadLanguage(language);
  if (i18n.language !== language) await i18n.changeLanguage(language);
  setPageLanguage(language);
  return true;
}
