/**
 * The texts as they stand in locales/<language>/<namespace>.json. A language is there as soon as its folder is. Only
 * English comes with the app's first script; the others are fetched when they are wanted.
 */
export const NAMESPACES = ['common', 'screens', 'toasts'] as const;
export type Namespace = (typeof NAMESPACES)[number];

export interface TextTree {
  readonly [name: string]: string | TextTree;
}

/** A language may lack some of them. */
export type Catalogue = Readonly<Partial<Record<Namespace, TextTree>>>;

const ENGLISH = import.meta.glob<TextTree>('../../locales/en/*.json', {
  import: 'default',
  eager: true,
});
const OTHERS = import.meta.glob<TextTree>(['../../locales/*/*.json', '!../../locales/en/*.json'], {
  import: 'default',
});

const pathOf = (language: string, namespace: Namespace) => `../../locales/${language}/${namespace}.json`;

export const englishTexts: Catalogue = Object.fromEntries(
  NAMESPACES.map((namespace) => [namespace, ENGLISH[pathOf('en', namespace)]]),
);

export const translatedLanguages: ReadonlySet<string> = new Set([
  'en',
  ...Object.keys(OTHERS).map((path) => path.split('/').at(-2)!),
]);

export async function fetchTexts(language: string): Promise<Catalogue> {
  const texts = await Promise.all(
    NAMESPACES.map(async (namespace) => [namespace, await OTHERS[pathOf(language, namespace)]?.()] as const),
  );
  return Object.fromEntries(texts);
}
