/*
 * Gathers the locale files into one tree per language and holds each language's texts against the
 * English ones with the rules from ./testing/rules. Faults fail the first test, while texts that
 * are merely missing or outdated are printed as warnings. The other tests try the same rules on a
 * small English catalogue and a German one that has no faults, altered a little for each case.
 */
import { expect, test } from 'vitest';
import { faultsIn, textsOf, untranslatedIn } from './testing/rules';

const files = import.meta.glob<object>('../../locales/*/*.json', { import: 'default', eager: true });
const trees: Record<string, Record<string, object>> = {};
for (const [path, tree] of Object.entries(files)) {
  // The last two parts of the path name the tree: "../../locales/de/screens.json" gives "de" and
  // "screens".
  const [language, namespace] = path.replace('.json', '').split('/').slice(-2);
  (trees[language!] ??= {})[namespace!] = tree;
}
/**
 * English is the measure, so it is taken out and not compared with itself.
 */
const { en, ...translations } = trees;

test('every translation has the values, limits and labels of the English text', () => {
  const english = textsOf(en!);
  const languages = Object.entries(translations).map(([language, own]) => [language, textsOf(own)] as const);
  report('Shown in English until they are translated', ({ missing }) => missing);
  report('To be removed, since English no longer has them', ({ outdated }) => outdated);
  expect(languages.flatMap(([language, texts]) => faultsIn(language, texts, english))).toEqual([]);

  /** Lists each text once with the languages that it concerns, so that one new text is one line. */
  function report(title: string, choose: (found: ReturnType<typeof untranslatedIn>) => string[]) {
    // Maps a key to its languages: a text that both "de" and "pl" lack becomes one entry with two
    // codes.
    const concerned = new Map<string, string[]>();
    for (const [language, texts] of languages)
      for (const key of choose(untranslatedIn(texts, english)))
        concerned.set(key, [...(concerned.get(key) ?? []), language]);
    if (concerned.size === 0) return;
    const lines = [...concerned].map(
      ([key, codes]) =>
        `  ${key} (${codes.length === languages.length ? 'all languages' : codes.join(', ')})`,
    );
    // A warning leaves the test green, so a new English text can go in before its translations do.
    console.warn([`${title}:`, ...lines].join('\n'));
  }
});

const english = textsOf({
  screens: {
    cards_one: '{{count}} card',
    cards_other: '{{count}} cards',
    shared_one: 'Your list is public.',
    shared_other: '{{count}} lists are public.',
    limit: 'A list holds up to 8,000 cards. You can create many lists.',
    hint: 'Tap "Mark as sold", or <link>ask {{name}}</link>.',
    sell: 'Mark as sold',
  },
});

/**
 * Must stay free of faults itself, since the cases below expect exactly the one fault that their
 * change brings in.
 */
const german = {
  cards_one: '{{count}} Karte',
  cards_other: '{{count}} Karten',
  shared_one: 'Deine Liste ist öffentlich.',
  shared_other: '{{count}} Listen sind öffentlich.',
  limit: 'Eine Liste fasst bis zu 8.000 Karten. Du kannst viele Listen anlegen.',
  hint: 'Tippe auf „Als verkauft markieren“ oder <link>frag {{name}}</link>.',
  sell: 'Als verkauft markieren',
};

const faultsWith = (language: string, changes: object) =>
  faultsIn(language, textsOf({ screens: { ...german, ...changes } }), english).map((fault) =>
    fault.replace(`${language} screens:`, ''),
  );

test('a translation may word things its own way', () => {
  expect(faultsWith('de', {})).toEqual([]);
  expect(faultsWith('de', { shared_one: '{{count}} Liste ist öffentlich.' })).toEqual([]);
  // Bengali digits count as the number 8000 too, and a number that English lacks, such as the 1
  // here, is no fault.
  expect(faultsWith('bn', { limit: 'একটি তালিকায় ৮,০০০টি কার্ড, দিনে 1 বার।' })).toEqual([]);
  // The Hebrew form for two stands for a single number, so it may say it in words and leave out
  // the count.
  const dual = { cards_one: 'קלף אחד', cards_two: 'שני קלפים', shared_two: 'שתי רשימות' };
  expect(faultsWith('he', dual)).toEqual([]);
});

test.each([
  ['nothing to read', { sell: ' ' }, 'sell: is empty'],
  ['a foreign plural form', { cards_few: '{{count}} Karten' }, 'cards_few: is no plural form'],
  [
    'a placeholder translated',
    { hint: german.hint.replace('name', 'Name') },
    'hint: has {{Name}} instead of {{name}}',
  ],
  ['a number lost', { cards_one: 'Eine Karte' }, 'cards_one: has no value instead of {{count}}'],
  ['a tag left open', { hint: german.hint.replace('</link>', '') }, 'hint: needs the tags'],
  ['another limit', { limit: 'Eine Liste fasst bis zu 800 Karten.' }, 'limit: lacks the number 8000'],
  [
    'a sentence in English',
    { limit: '8000 Karten. You can create many lists.' },
    'limit: is left in English',
  ],
  ['another name for a button', { sell: 'Verkauf eintragen' }, 'hint: quotes a label'],
])('%s is told', (_, changes, fault) => {
  // The list must hold this one fault and no other. It can fall on a key that wasn't changed:
  // renaming the button in "sell" is told of "hint", which still quotes the old label.
  expect(faultsWith('de', changes)).toEqual([expect.stringContaining(fault)]);
});

test('an English text that is new or gone is work for a translator, and no fault', () => {
  // Moving the two card forms to "old" makes one key missing and another outdated. Both are named
  // without their plural endings.
  const { cards_one, cards_other, ...others } = german;
  const texts = textsOf({ screens: { ...others, old_one: cards_one, old_other: cards_other } });
  expect(faultsIn('de', texts, english)).toEqual([]);
  expect(untranslatedIn(texts, english)).toEqual({ missing: ['screens:cards'], outdated: ['screens:old'] });
});

test('a form that stands for several numbers says which', () => {
  // In Russian the form "one" also serves 21 and 31, so "shared_one" must show its count there,
  // though English may leave it out.
  const forms = { cards_few: '{{count}} карточки', cards_many: '{{count}} карточек' };
  const shared = { shared_few: '{{count}} списка', shared_many: '{{count}} списков' };
  expect(faultsWith('ru', { ...forms, ...shared })).toEqual([
    expect.stringContaining('shared_one: has no value'),
  ]);
  // With the card forms left out, "shared_one" is still at fault as well, hence a search in the
  // list instead of a comparison with all of it.
  expect(faultsWith('ru', shared)).toContain('cards_few: is missing');
});
