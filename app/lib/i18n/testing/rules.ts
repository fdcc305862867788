/**
 * The rules that translations are checked by against the English texts. This imports nothing, so that translations can
 * also be checked before they come to app/locales.
 */

/** Texts by their keys, such as "screens:login.title". */
export type Texts = ReadonlyMap<string, string>;

/** Takes the trees of all namespaces. What is no text counts as an empty one. */
export function textsOf(trees: Readonly<Record<string, unknown>>): Texts {
  const texts = new Map<string, string>();
  const collect = (path: string, value: unknown): void => {
    if (typeof value === 'object' && value !== null)
      for (const [name, inner] of Object.entries(value)) collect(`${path}.${name}`, inner);
    else texts.set(path.replace('.', ':'), typeof value === 'string' && value.trim() ? value : '');
  };
  for (const [namespace, tree] of Object.entries(trees)) collect(namespace, tree);
  return texts;
}

export const placeholdersOf = (text: string): string[] =>
  [...text.matchAll(/\{\{(.*?)\}\}/g)].map(([, name]) => name!);

const tagsOf = (text: string): string[] =>
  [...text.matchAll(/<(\/?)(\w+)>/g)].map(([, end, name]) => end + name!);

/** A text has no tags, or one pair. */
export function hasBrokenTags(text: string): boolean {
  const tags = tagsOf(text);
  return tags.length > 0 && (tags.length !== 2 || tags[1] !== `/${tags[0]}`);
}

/** A text's key without the ending of a plural form, so that all forms of one text are the same. */
const withoutForm = (key: string): string => key.replace(/_(zero|one|two|few|many|other)$/, '');

const keysWithoutForms = (texts: Texts) => new Set([...texts.keys()].map(withoutForm));

/**
 * The texts that stand in one of two languages alone. They are work for a translator and no fault: the app shows English
 * for a missing translation, and never looks at one whose English text is gone.
 */
export function untranslatedIn(texts: Texts, english: Texts): { missing: string[]; outdated: string[] } {
  const translated = keysWithoutForms(texts);
  const wanted = keysWithoutForms(english);
  return {
    missing: [...wanted].filter((key) => !translated.has(key)),
    outdated: [...translated].filter((key) => !wanted.has(key)),
  };
}

/** The faults of a language's translations, one line for each. */
export function faultsIn(language: string, texts: Texts, english: Texts): string[] {
  const wanted = originals(language, english);
  const { missing, outdated } = untranslatedIn(texts, english);
  const unknown = [...texts.keys()].filter((key) => !wanted.has(key) && !outdated.includes(withoutForm(key)));
  return [
    ...unknown.map((key) => `${language} ${key}: is no plural form that this language asks for`),
    ...[...wanted].flatMap(([key, original]) => {
      if (missing.includes(withoutForm(key))) return [];
      const text = texts.get(key);
      if (text === undefined) return [`${language} ${key}: is missing`];
      if (text === '') return [`${language} ${key}: is empty`];
      return [
        placeholderFault(text, original),
        tagsOf(text).join() !== tagsOf(original.text).join() && 'needs the tags of the English text',
        numberFault(text, original.text),
        leftInEnglish(text, original.text),
        labelFault(text, original.text, texts, english),
      ].flatMap((fault) => (fault ? [`${language} ${key}: ${fault}`] : []));
    }),
  ];
}

interface Original {
  text: string;
  /** A form for a single number may say it in words, or not at all. */
  countIsOptional?: boolean;
}

/** Every key that a language needs, with its own plural forms in the place of the English ones. */
function originals(language: string, english: Texts): Map<string, Original> {
  const rules = new Intl.PluralRules(language);
  const forms = rules.resolvedOptions().pluralCategories;
  // Languages with a form for two say one and two without a numeral.
  const hasDual = forms.includes('two');
  const numbers = Array.from({ length: 200 }, (_, index) => rules.select(index + 1));
  const isForOneNumber = (form: string) => numbers.filter((other) => other === form).length <= 1;

  return new Map(
    [...english].flatMap(([key, text]): [string, Original][] => {
      const [, family, form] = /^(.*)_(one|other)$/.exec(key) ?? [];
      if (family === undefined) return [[key, { text }]];
      if (form === 'one') return [];
      const singularCounts = placeholdersOf(english.get(`${family}_one`) ?? text).includes('count');
      return forms.map((own) => [
        `${family}_${own}`,
        { text, countIsOptional: isForOneNumber(own) && (hasDual || !singularCounts) },
      ]);
    }),
  );
}

const written = (names: string[]) => names.map((name) => `{{${name}}}`).join(' ') || 'no value';

function placeholderFault(text: string, { text: original, countIsOptional }: Original): string | undefined {
  const given = placeholdersOf(text);
  const isCounted = given.includes('count') || !countIsOptional;
  const wanted = placeholdersOf(original).filter((name) => isCounted || name !== 'count');
  if (given.sort().join() === wanted.sort().join()) return undefined;
  return `has ${written(given)} instead of ${written(wanted)}`;
}

const DIGITS = new Map(
  ['arab', 'beng', 'deva', 'thai'].flatMap((numberingSystem) =>
    Array.from({ length: 10 }, (_, digit) => [digit.toLocaleString('en', { numberingSystem }), digit]),
  ),
);

function numbersIn(text: string): number[] {
  const plain = text
    .replace(/\{\{.*?\}\}/g, ' ')
    .replace(/\p{Nd}/gu, (digit) => String(DIGITS.get(digit) ?? digit))
    .replace(/(?<=\d)[.,'’٬\s](?=\d{3}(?!\d))/g, '');
  return (plain.match(/\d+/g) ?? []).map(Number);
}

/** Limits must agree. Small numbers stand in digits in one language and in words in another: "once", "1回". */
function numberFault(text: string, original: string): string | undefined {
  const given = numbersIn(text);
  const wanted = numbersIn(original);
  const missing = wanted.filter((number) => number > 2 && !given.includes(number));
  const added = given.filter((number) => number > 12 && !wanted.includes(number));
  if (missing.length > 0) return `lacks the number ${missing.join(', ')}`;
  return added.length > 0 ? `says ${added.join(', ')}, which English doesn't` : undefined;
}

const sentencesOf = (text: string): string[] => text.split(/(?<=[.!?])\s+/);

/** Names and borrowed words may be the same. Whole sentences never are. */
function leftInEnglish(text: string, original: string): string | undefined {
  const same = sentencesOf(text).find((sentence) => {
    const words = sentence.replace(/\{\{.*?\}\}|<.*?>/g, ' ').match(/\p{L}+/gu) ?? [];
    return words.length > 3 && sentencesOf(original).includes(sentence);
  });
  return same && `is left in English: ${same}`;
}

/**
 * A quoted label must be translated like the button itself: who reads 'tap "Mark as sold"' looks for a button that says
 * just that.
 */
function labelFault(text: string, original: string, texts: Texts, english: Texts): string | undefined {
  for (const [, label] of original.matchAll(/(?<!\p{L})["']([^"'{}]+)["'](?!\p{L})/gu)) {
    const named = [...english].flatMap(([key, other]) => (other === label ? (texts.get(key) ?? []) : []));
    const isNamed = named.some((name) => text.toLowerCase().includes(name.toLowerCase()));
    if (named.length > 0 && !isNamed) return `quotes a label that reads ${named.join(' or ')}`;
  }
  return undefined;
}
