import { useMemo, useSyncExternalStore } from 'react';
import {
  fetchLanguage,
  i18n,
  loadLanguage,
  NUMBER_LOCALE_CHANGED,
  type Texts,
  type Translate,
} from './instance';
import type { Namespace } from './files';

const EVENTS = ['languageChanged', NUMBER_LOCALE_CHANGED];

// Whatever is made from a text must be made again when the texts change, so each change brings a new number.
let version = 0;
for (const event of EVENTS) i18n.on(event, () => version++);

function subscribe(listener: () => void): () => void {
  for (const event of EVENTS) i18n.on(event, listener);
  return () => EVENTS.forEach((event) => i18n.off(event, listener));
}

/** Fails, and changes nothing, where the language's texts can't be had. */
async function changeLanguage(language: string): Promise<void> {
  await fetchLanguage(language);
  loadLanguage(language);
  await i18n.changeLanguage(language);
}

export interface Translation {
  /** A new function whenever texts or numbers read otherwise than before. */
  t: Translate;
  i18n: Texts;
  currentLanguage: string;
  changeLanguage: (language: string) => Promise<void>;
}

/** The app's texts for a component, which is drawn again when the language or the way of writing numbers changes. */
export function useTranslation(namespace: Namespace = 'common'): Translation {
  const current = useSyncExternalStore(subscribe, () => version);
  return useMemo(() => {
    void current;
    const t: Translate = i18n.getFixedT(null, namespace);
    return { t: (key, options) => t(key, options), i18n, currentLanguage: i18n.language, changeLanguage };
  }, [current, namespace]);
}
