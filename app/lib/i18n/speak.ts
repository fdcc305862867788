import { setPageLanguage } from '@platform/pageLanguage';
import { recordErrorOnce } from '@app/utils/logs';
import { fetchLanguage, i18n, loadLanguage } from './instance';

const RIGHT_TO_LEFT = ['ar', 'he'];

let wanted = '';

/** Turns every text and the page itself to the language, once its texts are there. The last one wanted wins. */
export async function speak(language: string): Promise<void> {
  wanted = language;
  await fetchLanguage(language).catch(recordErrorOnce);
  if (!language || language !== wanted) return;
  loadLanguage(language);
  await i18n.changeLanguage(language);
  setPageLanguage(language, RIGHT_TO_LEFT.includes(language) ? 'rtl' : 'ltr');
}
