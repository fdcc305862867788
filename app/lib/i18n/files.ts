/**
 * The texts as they stand in locales/<language>/<namespace>.json, unread. A language is there as soon as its folder
 * is. Only English comes with the app's first script; the others are fetched when they are wanted.
 */
export const NAMESPACES = ['common', 'screens', 'toasts'] as const;
export type Namespace = (typeof NAMESPACES)[number];

export type LanguageFiles = Partial<Record<Namespace, string>>;

const ENGLISH = import.meta.glob<string>('../../locales/en/*.json', {
  query: '?raw',
  import: 'default',
  eager: true,
});
const OTHERS = import.meta.glob<string>(['../../locales/*/*.json', '!../../locales/en/*.json'], {
  query: '?raw',
  import: 'default',
});

const pathOf = (language: string, namespace: Namespace) => `../../locales/${language}/${namespace}.json`;

export const englishFiles: LanguageFiles = Object.fromEntries(
  NAMESPACES.map((namespace) => [namespace, ENGLISH[pathOf('en', namespace)]]),
);

export const translatedLanguages: ReadonlySet<string> = new Set([
  'en',
  ...Object.keys(OTHERS).map((path) => path.split('/').at(-2)!),
]);

export async function fetchFiles(language: string): Promise<LanguageFiles> {
  const texts = await Promise.all(
    NAMESPACES.map(async (namespace) => [namespace, await OTHERS[pathOf(language, namespace)]?.()] as const),
  );
  return Object.fromEntries(texts);
}
