/** Which language the page is in, and which way it runs: voices, fonts, hyphens and the layout depend on it. */

/** The key under which the next start finds the language before it can read anything else. */
const LANGUAGE = 'varnelle.language';

/** The language in which the app was last shown; null before its first start. */
export function lastLanguage(): string | null {
  try {
    return localStorage.getItem(LANGUAGE);
  } catch {
    // The browser lets this page store nothing.
    return null;
  }
}

export function setPageLanguage(language: string): void {
  document.documentElement.lang = language;
  try {
    localStorage.setItem(LANGUAGE, language);
  } catch {
    // The storage is full, so the next start learns the language a little later.
  }
}

export function setPageDirection(direction: 'ltr' | 'rtl'): void {
  document.documentElement.dir = direction;
}
