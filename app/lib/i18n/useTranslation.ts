import { useSyncExternalStore } from 'react';
import { i18n, NUMBER_LOCALE_CHANGED, type Texts } from './instance';
import { applyLanguage } from './applyLanguage';
import type { Translate } from './translator';

interface Translation {
  /** A new function whenever texts or numbers read otherwise than before. */
  t: Translate;
  i18n: Texts;
  currentLanguage: string;
  changeLanguage: typeof applyLanguage;
}

const EVENTS = ['languageChanged', NUMBER_LOCALE_CHANGED];

// Dropped after a change, so that components compute anew whatever they make from texts.
let current: Translation | undefined;
for (const event of EVENTS) i18n.on(event, () => (current = undefined));

const currentTranslation = (): Translation =>
  (current ??= { t: withCache(i18n.t), i18n, currentLanguage: i18n.language, changeLanguage: applyLanguage });

/**
 * Caches texts without values: looking them up takes long enough to be felt in a list that flies by, whose cells all
 * say the same.
 */
function withCache(translate: Translate): Translate {
  const texts = new Map<string, string>();
  return (key, options) => {
    if (options !== undefined) return translate(key, options);
    let text = texts.get(key);
    if (text === undefined) texts.set(key, (text = translate(key)));
    return text;
  };
}

function subscribe(listener: () => void): () => void {
  for (const event of EVENTS) i18n.on(event, listener);
  return () => EVENTS.forEach((event) => i18n.off(event, listener));
}

/**
 * The app's texts for a component, which is drawn again when the language or the way of writing numbers changes. A key
 * names its file, as in "screens:login.title", unless that is the common one.
 */
export const useTranslation = (): Translation => useSyncExternalStore(subscribe, currentTranslation);
