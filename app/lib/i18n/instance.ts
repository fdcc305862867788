/**
 * The one place that holds the app's texts. Everything is looked up at once and never waits: English is always here,
 * and stands in for whatever another language lacks or hasn't brought yet.
 */
import { recordErrorOnce } from '@app/utils/logs';
import { englishTexts, type Catalogue, type Namespace, type TextTree } from './files';
import { supportedLanguages } from './languages';
import { Translator, type Translate } from './translator';

export interface Texts {
  t: Translate;
  readonly language: string;
  changeLanguage(language: string): Promise<unknown>;
  getFixedT(language: string | null, namespace?: Namespace): Translate;
  getResourceBundle(language: string, namespace: Namespace): TextTree | undefined;
  emit(event: string): void;
  on(event: string, listener: () => void): void;
  off(event: string, listener: () => void): void;
}

/** Emit this event when numbers are to be written in another way. */
export const NUMBER_LOCALE_CHANGED = 'numberLocaleChanged';

const translator = new Translator('en', englishTexts);

export const i18n: Texts = translator;

const fetchTexts = async (language: string): Promise<Catalogue> =>
  (await import('./translations')).fetchTranslation(language);

const fetched = new Map<string, Catalogue>();
const fetching = new Map<string, Promise<void>>();

/** Fetches a language's texts, so that `loadLanguage` has them at once. */
export function fetchLanguage(language: string): Promise<void> {
  if (language === 'en' || !supportedLanguages.includes(language)) return Promise.resolve();
  let running = fetching.get(language);
  if (!running) {
    running = fetchTexts(language).then(
      (texts) => void fetched.set(language, texts),
      (error: unknown) => {
        fetching.delete(language);
        throw error;
      },
    );
    fetching.set(language, running);
  }
  return running;
}

/** Makes a language's texts available. Those still on their way are shown as soon as they arrive. */
export function loadLanguage(language: string): void {
  if (translator.has(language) || !supportedLanguages.includes(language)) return;
  const texts = fetched.get(language);
  if (texts) {
    translator.add(language, texts);
    fetched.delete(language);
    return;
  }
  fetchLanguage(language).then(() => {
    loadLanguage(language);
    if (i18n.language === language) i18n.emit('languageChanged');
  }, recordErrorOnce);
}
