/** Style rules that the app works out itself, for the whole page. */

/** They come after the rules of the page's style files, and win where both are equally specific. */
export function addPageStyles(rules: string): void {
  // Where there is no page, in a worker or a test, nothing is drawn either.
  if (typeof CSSStyleSheet === 'undefined') return;
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(rules);
  document.adoptedStyleSheets.push(sheet);
}
