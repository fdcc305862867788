/** Style rules that the app works out itself, for the whole page. */

/** Adds rules after those of the page's style files, so that they win where both are equally specific. */
export function addPageStyles(rules: string): void {
  // Workers and tests have no page to style.
  if (typeof CSSStyleSheet === 'undefined') return;
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(rules);
  document.adoptedStyleSheets.push(sheet);
}
