/*
 * Checks the helpers that recognise, store, choose, order and name languages, together with the
 * list each category offers. A map stands in for the published manifest and is emptied before each
 * test, so a test sees the built-in lists unless it publishes an entry itself.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/**
 * Mocks are moved above the imports, so the map they read has to be hoisted with them.
 */
const published = vi.hoisted(() => new Map<number, { languages?: string[] | null }>());
vi.mock('./dataManifest', () => ({
  getManifestCategory: (category: number) => published.get(category) ?? null,
}));

import { categoryLanguages, languageOrder } from './categoryLanguages';
import {
  isLanguageCode,
  languageApplies,
  languageEnglishName,
  languageShort,
  normalizeLanguageList,
  pickerLanguages,
  preferredLanguage,
  shownLanguage,
  storedLanguage,
} from './languages';

beforeEach(() => published.clear());

test('codes are told from other texts', () => {
  const codes = ['pt', 'zh-TW', 'EN', 'zh-tw', 'zh_TW', 'eng', '', 7];
  expect(codes.map(isLanguageCode)).toEqual([true, true, ...Array<boolean>(6).fill(false)]);
  // A well-formed code is kept even when it is unknown, while repeats and other values are
  // dropped.
  expect(normalizeLanguageList(['en', 'en', 'xx-YY', 7, 'fr'])).toEqual(['en', 'xx-YY', 'fr']);
  expect([normalizeLanguageList([]), normalizeLanguageList('en')]).toEqual([null, null]);
});

test('the default language is never stored', () => {
  const english = categoryLanguages(3);
  expect([storedLanguage(english, 'en'), storedLanguage(english, 'de')]).toEqual([null, 'de']);
  expect([shownLanguage(english, null), shownLanguage(null, null), storedLanguage(null, 'en')]).toEqual([
    'en',
    null,
    'en',
  ]);
});

test('a new copy takes the preferred language where the card has it', () => {
  const english = categoryLanguages(3);
  const item = { languages: ['fr', 'de'] };
  // A wish that the card lacks, or no wish, gives the card's first language.
  expect(['de', 'it', null].map((wish) => preferredLanguage(item, english, wish))).toEqual([
    'de',
    'fr',
    'fr',
  ]);
  expect(['en', null].map((wish) => preferredLanguage(null, english, wish))).toEqual([null, null]);
  expect(pickerLanguages({ languages: ['ja', 'ko'] }, categoryLanguages(85), 'th')).toEqual([
    'ja',
    'ko',
    'th',
  ]);
});

test('the service can name the languages of a category, or that there is no choice', () => {
  published.set(3, {});
  expect(categoryLanguages(3)![0]).toBe('en');
  // An explicit null means that there is no choice, whereas an entry without the field leaves the
  // built-in list in force.
  published.set(3, { languages: null });
  expect([categoryLanguages(3), languageApplies(null, categoryLanguages(3))]).toEqual([null, false]);
  published.set(3, { languages: ['fr', 'en'] });
  // The published order comes first, other codes follow, and each appears once.
  expect(languageOrder(['id', 'xx', 'en', 'fr', 'en'])).toEqual(['fr', 'en', 'id', 'xx']);
  expect([categoryLanguages(1001), categoryLanguages(null)]).toEqual([null, null]);
});

test('languages have names', () => {
  expect([languageShort('ko'), languageShort('pt')]).toEqual(['KR', 'PT']);
  expect([languageEnglishName('zh-TW'), languageEnglishName('xx')]).toEqual(['Traditional Chinese', 'xx']);
});
