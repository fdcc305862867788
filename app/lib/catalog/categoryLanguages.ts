import { getManifestCategory } from './dataManifest';
import type { CardLanguage, LanguageList } from './languages';
import { CATEGORY_IDS, type CategoryId } from './regions';

/** Stands in until the card-data service has said what it offers. */
export const FALLBACK_CATEGORY_LANGUAGES: Readonly<Record<CategoryId, LanguageList | null>> = {
  3: ['en', 'fr', 'de', 'it', 'es', 'pt', 'nl', 'pl', 'ru'],
  85: ['ja', 'ko', 'zh-TW', 'th', 'id'],
  1001: null,
};

/** The languages that a category's cards come in, its default first; null where there is nothing to choose. */
export function categoryLanguages(category: CategoryId | null | undefined): LanguageList | null {
  if (category == null) return null;
  // Null from the service switches the choice off, so only silence leaves it to the app.
  const published = getManifestCategory(category)?.languages;
  return published === undefined ? (FALLBACK_CATEGORY_LANGUAGES[category] ?? null) : published;
}

/** The languages as the categories list them; those that none lists come last. */
export function languageOrder(codes: readonly CardLanguage[]): CardLanguage[] {
  const wanted = new Set(codes);
  const listed = new Set(CATEGORY_IDS.flatMap((category) => categoryLanguages(category) ?? []));
  return [...new Set([...[...listed].filter((code) => wanted.has(code)), ...wanted])];
}
