/** The texts of the home-screen widgets, in the language that the app has told them. */
import { fetchLanguage, i18n, loadLanguage } from '@app/lib/i18n';
import { widgetStorage } from '@app/lib/widgets/storage';
import type common from '@app/locales/en/common.json';
import { recordErrorOnce } from '@app/utils/logs';

type Texts = (typeof common)['components']['widgets'];
export type WidgetText = Exclude<keyof Texts, 'config'> | `config.${keyof Texts['config']}`;

let language: string | null = null;

/** To be awaited before anything is drawn: the app may speak another language by now. */
export async function ensureWidgetLanguage(): Promise<void> {
  language = widgetStorage.getLanguage() || null;
  if (!language) return;
  // English stands in for a language that can't be fetched.
  await fetchLanguage(language).catch(recordErrorOnce);
  loadLanguage(language);
}

export const wt = (key: WidgetText, values?: Readonly<Record<string, string | number>>): string =>
  i18n.getFixedT(language)(`components.widgets.${key}`, values);
