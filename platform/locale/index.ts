/** The languages and the place that the device is set to. */

interface DeviceLocale {
  /** The whole tag, such as "zh-Hant-TW". */
  tag: string;
  language: string;
  /** Missing where the user chose a language alone. */
  region?: string;
}

/** The languages that the device is set to, the preferred one first. */
export function deviceLocales(): DeviceLocale[] {
  return navigator.languages.flatMap((tag) => {
    try {
      const { language, region } = new Intl.Locale(tag);
      return [{ tag, language, region }];
    } catch {
      // Some systems hand over names of their own, such as "en-US@posix".
      return [];
    }
  });
}

/** Calls the watcher when the user has set other languages; returns an unsubscribe function. */
export function watchLocales(watcher: () => void): () => void {
  addEventListener('languagechange', watcher);
  return () => removeEventListener('languagechange', watcher);
}

/** Such as "Europe/Berlin". */
export const deviceTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;
