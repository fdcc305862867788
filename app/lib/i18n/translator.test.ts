/*
 * Tries the translator on a handful of small catalogues, each of which lacks something, so that a
 * lookup has to fall back. A table of cases covers the choice of language and plural form and the
 * filling in of values, including the invisible marks around numbers and names in text that runs
 * from right to left. The last two tests cover bound lookups and the listeners to a change of
 * language.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { Translator, type TextOptions } from './translator';

const card = { plain: 'Cards', plain_one: '{{count}} card', plain_other: '{{count}} cards' };
let texts: Translator;

// Made anew for each test, because changing the language and adding listeners alter the
// translator.
beforeEach(() => {
  texts = new Translator('en', {
    common: {
      card,
      none: { cards_zero: 'No cards', cards_other: '{{count}} cards' },
      hello: 'Hello {{name}}',
    },
    screens: { title: 'Title' },
  });
  // Polish has only the form for "few": 3 finds it, while 5 asks for "many" and gets the plain
  // text.
  texts.add('pl', { common: { card: { plain_few: '{{count}} karty', plain: 'Karty' } } });
  texts.add('zh', { common: { card: { plain: '卡' }, hello: '你好' } });
  texts.add('he', { common: { hello: 'שלום {{name}}.', months: 'ב-12 ל-{{n}}' } });
  texts.add('ar', {
    common: {
      rising: '{{pct}}% صاعدة',
      limits: 'بين -20 و 0° و 55% و +{{n}}',
      share: 'انظر {{name}}: {{webHost}}/set/{{setId}} {{url}}',
    },
  });
  texts.add('de', { common: { rarer: 'Seltener als {{pct}} % aller Karten' } });
  texts.add('zh-TW', { common: { card: { plain: '卡片' } } });
});

// Endings are tried within one language before the next language is. For "zh-TW" that is "zh-TW",
// then "zh", then "en", so "hello" is found in "zh" and "screens:title" only in "en". Where
// nothing is found, the path comes back without its namespace.
test.each<[language: string, key: string, options: TextOptions | undefined, text: string]>([
  ['en', 'card.plain', undefined, 'Cards'],
  ['en', 'card.plain', { count: 1 }, '1 card'],
  ['en', 'card.plain', { count: '1' }, 'Cards'],
  ['en', 'none.cards', { count: 0 }, 'No cards'],
  ['en', 'none.cards', { count: 1 }, 'none.cards'],
  ['pl', 'card.plain', { count: 3 }, '3 karty'],
  // The language's own plain text comes before another language's plural.
  ['pl', 'card.plain', { count: 5 }, 'Karty'],
  ['pl', 'none.cards', { count: 3 }, '3 cards'],
  ['zh-TW', 'card.plain', undefined, '卡片'],
  ['zh-TW', 'hello', { name: 'Ann' }, '你好'],
  ['zh-TW', 'screens:title', undefined, 'Title'],
  ['en', 'card.plain', { lng: 'zh' }, '卡'],
  // An unknown language falls back to English.
  ['not_a_language', 'card.plain', { count: 2 }, '2 cards'],
  ['en', 'card', { defaultValue: 'Hi {{name}}', name: 'Ann' }, 'Hi Ann'],
  ['en', 'card.toString', undefined, 'card.toString'],
  ['en', 'nowhere:title', undefined, 'title'],
  ['en', 'hello', { name: "$& {{name}} $'" }, "Hello $& {{name}} $'"],
  // Signs stay where they are among letters that run the other way, and addresses without any mark.
  ['he', 'hello', { name: '$5' }, 'שלום \u2068$5\u2069.'],
  [
    'ar',
    'share',
    { name: 'Ann', webHost: 'w.example', setId: 7, url: 'u' },
    'انظر \u2068Ann\u2069: w.example/set/7 u',
  ],
  ['ar', 'rising', { pct: 41 }, '\u206841%\u2069 صاعدة'],
  ['ar', 'limits', { n: 3 }, 'بين \u2068-20\u2069 و \u20680°\u2069 و \u206855%\u2069 و \u2068+3\u2069'],
  ['he', 'months', { n: 3 }, 'ב-12 ל-\u20683\u2069'],
  ['de', 'rarer', { pct: 90 }, 'Seltener als 90\u00a0% aller Karten'],
  ['en', 'hello', { name: null }, 'Hello '],
  ['en', 'hello', undefined, 'Hello {{name}}'],
])('in %s, %s with %j reads as %s', async (language, key, options, text) => {
  await texts.changeLanguage(language);
  expect(texts.t(key, options)).toBe(text);
});

test('a bound lookup keeps its language and namespace', async () => {
  // Bound to "zh", this one ignores the later change to Polish, whereas null below follows the
  // current language.
  const inChinese = texts.getFixedT('zh');
  const onScreens = texts.getFixedT(null, 'screens');
  await texts.changeLanguage('pl');
  // A namespace written in the key wins over the bound one, so "common:card.plain" is found from
  // "screens" too.
  expect([inChinese('hello'), onScreens('title'), onScreens('common:card.plain')]).toEqual([
    '你好',
    'Title',
    'Karty',
  ]);
});

test('listeners hear of a change once it holds, until they leave', async () => {
  // Notes the language at the moment of the call, which shows that it is already set when
  // listeners are told.
  const heard = vi.fn(() => texts.language);
  // Takes itself off while the listeners are being told, which must not keep the next one from its
  // turn.
  const leaving = () => texts.off('languageChanged', leaving);
  texts.on('languageChanged', leaving);
  texts.on('languageChanged', heard);
  await texts.changeLanguage('pl');
  texts.emit('numberLocaleChanged');
  texts.off('languageChanged', heard);
  await texts.changeLanguage('en');
  // A single "pl" is left: the other event never reached this listener, and it had gone before the
  // change to English.
  expect(heard.mock.results.map(({ value }) => value)).toEqual(['pl']);
});
