/** Tells the page which language its texts are in: voices, fonts, hyphens and the way it runs depend on it. */
export function setPageLanguage(language: string, direction: 'ltr' | 'rtl'): void {
  document.documentElement.lang = language;
  document.documentElement.dir = direction;
}
