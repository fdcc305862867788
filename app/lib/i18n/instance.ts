/**
 * The one place that holds the app's texts. Everything is looked up at once and never waits: English is always here,
 * and stands in for whatever another language lacks or hasn't brought yet.
 */
import { createInstance, type Module } from 'i18next';
import { SUPPORT_EMAIL, WEB_HOST } from '@app/config/product';
import { recordErrorOnce } from '@app/utils/logs';
import { englishFiles, fetchFiles, NAMESPACES, type LanguageFiles, type Namespace } from './files';
import { getDeviceLanguage, supportedLanguages } from './languages';

/** Values for a text's placeholders, and a few wishes about the lookup. */
export interface TextOptions {
  /** Chooses the plural form as well. A text stands for itself and chooses none. */
  count?: number | string;
  /** Shown where no language has the key. */
  defaultValue?: string;
  /** Leaves the placeholders in the text, for a caller that fills them itself. */
  skipInterpolation?: boolean;
  /** Looks in this language instead of the current one. */
  lng?: string;
  [placeholder: string]: unknown;
}

/** Gives the text of a key such as "screens:login.title"; the second argument may be a text for a missing key. */
export type Translate = (key: string, options?: TextOptions | string) => string;

export interface TextTree {
  readonly [name: string]: string | TextTree;
}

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

/** Tell the texts of it when numbers are to be written in another way. */
export const NUMBER_LOCALE_CHANGED = 'numberLocaleChanged';

/** Placeholders of these names hold amounts of things, which are written as the user's country writes numbers. */
// prettier-ignore
const QUANTITIES = new Set([
  'count', 'n', 'total', 'collected', 'owned', 'max', 'qty', 'toBuy', 'priced', 'done', 'shown', 'wins', 'losses',
  'even', 'added', 'times', 'limit', 'current', 'rank',
]);

let formatQuantity: ((quantity: number) => string) | undefined;

export function setQuantityFormatter(format: (quantity: number) => string): void {
  formatQuantity = format;
}

// A function given with the settings would be replaced by the library's own, without a word.
const formatter: Module & { type: 'formatter' } & Record<string, unknown> = {
  type: 'formatter',
  init: () => {},
  add: () => {},
  addCached: () => {},
  format: (value: unknown, _format: unknown, _language: unknown, options: { interpolationkey?: string }) =>
    formatQuantity && Number.isFinite(value) && QUANTITIES.has(options.interpolationkey ?? '')
      ? formatQuantity(value as number)
      : value,
};

const instance = createInstance();
void instance.use(formatter).init({
  initAsync: false,
  lng: getDeviceLanguage(),
  fallbackLng: 'en',
  ns: NAMESPACES,
  defaultNS: 'common',
  resources: { en: readTrees(englishFiles) },
  interpolation: {
    escapeValue: false,
    alwaysFormat: true,
    defaultVariables: { webHost: WEB_HOST, supportEmail: SUPPORT_EMAIL },
  },
});

export const i18n = instance as Texts;

function readTrees(files: LanguageFiles): Record<Namespace, TextTree> {
  const read = (namespace: Namespace) => JSON.parse(files[namespace] ?? '{}') as TextTree;
  return { common: read('common'), screens: read('screens'), toasts: read('toasts') };
}

const fetched = new Map<string, LanguageFiles>();
const fetching = new Map<string, Promise<void>>();

/** Brings a language's texts to the device's memory, so that `loadLanguage` has them at once. */
export function fetchLanguage(language: string): Promise<void> {
  if (language === 'en' || !supportedLanguages.includes(language)) return Promise.resolve();
  let running = fetching.get(language);
  if (!running) {
    running = fetchFiles(language).then(
      (files) => void fetched.set(language, files),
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
  if (instance.hasResourceBundle(language, 'common') || !supportedLanguages.includes(language)) return;
  const files = fetched.get(language);
  if (files) return addTexts(language, files);
  fetchLanguage(language).then(() => {
    loadLanguage(language);
    if (instance.language === language) instance.emit('languageChanged', language);
  }, recordErrorOnce);
}

function addTexts(language: string, files: LanguageFiles): void {
  const trees = readTrees(files);
  for (const namespace of NAMESPACES) instance.addResourceBundle(language, namespace, trees[namespace]);
  fetched.delete(language);
}
