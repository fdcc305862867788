/** Finds texts by their keys and fills them in. English stands in for whatever another language lacks. */
import type { Catalogue, Namespace, TextTree } from './files';
import { fillIn } from './placeholders';

/** The values for a text's placeholders, and options of the lookup. */
export interface TextOptions {
  /** Chooses the plural form as well. A text stands for itself and chooses none. */
  count?: number | string;
  /** Shown where no language has the key. */
  defaultValue?: string;
  /** Leaves the placeholders in the text, for a caller that fills them itself. */
  skipInterpolation?: boolean;
  /** Looks in this language instead of the current one. */
  lng?: string;
  [placeholder: string]: unknown;
}

/** Gives the text of a key such as "screens:login.title"; the second argument may be a text for a missing key. */
export type Translate = (key: string, options?: TextOptions | string) => string;

export class Translator {
  readonly #catalogues = new Map<string, Catalogue>();
  readonly #listeners = new Map<string, Set<() => void>>();
  #language: string;

  constructor(language: string, english: Catalogue) {
    this.#language = language;
    this.add('en', english);
  }

  get language(): string {
    return this.#language;
  }

  async changeLanguage(language: string): Promise<void> {
    this.#language = language;
    this.emit('languageChanged');
  }

  add(language: string, catalogue: Catalogue): void {
    this.#catalogues.set(language, catalogue);
  }

  has(language: string): boolean {
    return this.#catalogues.has(language);
  }

  getResourceBundle(language: string, namespace: Namespace): TextTree | undefined {
    return this.#catalogues.get(language)?.[namespace];
  }

  /** A lookup with a namespace for keys that name none, and with its own language unless that is null. */
  getFixedT(language: string | null, defaultNamespace: Namespace = 'common'): Translate {
    return (key, options = {}) => {
      const values: TextOptions = typeof options === 'string' ? { defaultValue: options } : options;
      const colon = key.indexOf(':');
      const namespace = colon < 0 ? defaultNamespace : (key.slice(0, colon) as Namespace);
      const path = key.slice(colon + 1);
      const found = this.#find(values.lng ?? language ?? this.#language, namespace, path, values.count);
      const text = found ?? values.defaultValue ?? path;
      return values.skipInterpolation ? text : fillIn(text, values);
    };
  }

  readonly t = this.getFixedT(null);

  on(event: string, listener: () => void): void {
    const listeners = this.#listeners.get(event);
    if (listeners) listeners.add(listener);
    else this.#listeners.set(event, new Set([listener]));
  }

  off(event: string, listener: () => void): void {
    this.#listeners.get(event)?.delete(listener);
  }

  emit(event: string): void {
    // Listeners come and go while they are told.
    for (const listener of [...(this.#listeners.get(event) ?? [])]) listener();
  }

  #find(language: string, namespace: Namespace, path: string, count: unknown): string | undefined {
    for (const code of [language, language.split('-')[0]!, 'en']) {
      const tree = this.#catalogues.get(code)?.[namespace];
      if (!tree) continue;
      for (const ending of endingsFor(count, code)) {
        const text = textAt(tree, path + ending);
        if (text !== undefined) return text;
      }
    }
    return undefined;
  }
}

function textAt(tree: TextTree, path: string): string | undefined {
  let found: string | TextTree | undefined = tree;
  for (const name of path.split('.')) {
    if (typeof found !== 'object' || !Object.hasOwn(found, name)) return undefined;
    found = found[name];
  }
  return typeof found === 'string' ? found : undefined;
}

// Making the rules costs far more than asking them.
const pluralRules = new Map<string, Intl.PluralRules>();

/** The plural endings that a key may have, the most fitting first. */
function endingsFor(count: unknown, language: string): string[] {
  if (typeof count !== 'number') return [''];
  let rules = pluralRules.get(language);
  if (!rules) pluralRules.set(language, (rules = new Intl.PluralRules(language)));
  const endings = [`_${rules.select(count)}`, ''];
  return count === 0 ? ['_zero', ...endings] : endings;
}
