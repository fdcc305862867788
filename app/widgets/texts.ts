/** The texts of the home-screen widgets, in the language that the app has told them. */
import { fetchLanguage, getDeviceLanguage, i18n, loadLanguage } from '@app/lib/i18n';
import { widgetStorage } from '@app/lib/widgets/storage';
import type common from '@app/locales/en/common.json';
import { recordErrorOnce } from '@app/utils/logs';

type Texts = (typeof common)['components']['widgets'];
export type WidgetText = Exclude<keyof Texts, 'config'> | `config.${keyof Texts['config']}`;

let language: string | null = null;

/**
 * Loads the widgets' language, which may have changed since the last drawing, and returns its code. To be awaited
 * before anything is drawn.
 */
export async function ensureWidgetLanguage(): Promise<string> {
  // Until the app has been opened for the first time, widgets speak the phone's language.
  const current = widgetStorage.getLanguage() || getDeviceLanguage();
  language = current;
  // English stands in for a language that can't be fetched.
  await fetchLanguage(current).catch(recordErrorOnce);
  loadLanguage(current);
  return current;
}

export const wt = (key: WidgetText, values?: Readonly<Record<string, string | number>>): string =>
  i18n.getFixedT(language)(`components.widgets.${key}`, values);
