/**
 * The texts as they stand in locales/<language>/<namespace>.json. Only English comes with the app's first script; the
 * others are fetched when they are wanted.
 */
const NAMESPACES = ['common', 'screens', 'toasts'] as const;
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

export const englishTexts: Catalogue = Object.fromEntries(
  NAMESPACES.map((namespace) => [namespace, ENGLISH[`../../locales/en/${namespace}.json`]]),
);
