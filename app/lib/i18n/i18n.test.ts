/*
 * Checks language lookup, the filling of texts, counts and late loading through the real `i18n`
 * instance, with the store, the device's locale and the fetched translations replaced. The tests
 * share that instance: loaded languages and the quantity formatter last from one test to the next,
 * and only the currency and the current language are reset. The test of late texts therefore needs
 * a language that no earlier test has loaded.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';

/**
 * The `vi.mock` factories are moved above the imports, so what they use must be hoisted, too.
 * Tests change `code` in place, and the next number written follows it.
 */
const currency = vi.hoisted(() => ({ code: 'USD' }));
const device = vi.hoisted(() => ({ locales: [{ tag: 'en-US', language: 'en' }] }));
vi.mock('@platform/reports', () => ({ reports: { error: vi.fn() } }));
vi.mock('@platform/locale', () => ({ deviceLocales: () => device.locales }));
vi.mock('@app/store/handle', () => ({ store: { getState: () => ({ loginReducer: { currency } }) } }));
// Partly translated, and with three plural forms.
vi.mock('./translations', () => ({
  // Every language gets these same texts, which is why Hebrew answers in Romanian below.
  fetchTranslation: async () => ({
    common: {
      buttons: { save: 'Salvează' },
      components: { exportModal: { cardCount_one: '{{count}} carte', cardCount_few: '{{count}} cărți' } },
    },
  }),
}));

import {
  fetchLanguage,
  formatLocaleNumber,
  i18n,
  languageForLocale,
  loadLanguage,
  setQuantityFormatter,
} from './index';

beforeEach(async () => {
  currency.code = 'USD';
  await i18n.changeLanguage('en');
});

test('a locale of the device finds its language', () => {
  const found = [
    ['nb-NO', 'nb'],
    ['fil-PH', 'fil'],
    ['iw-IL', 'iw'],
    ['in-ID', 'in'],
    ['zh-Hant-TW', 'zh'],
    ['zh-HK', 'zh'],
    ['zh-Hans-HK', 'zh'],
    ['zh-Hans-CN', 'zh'],
    ['zh', 'zh'],
    ['pt-BR', 'pt'],
    ['ca-ES', 'ca'],
    ['de-DE', 'de'],
    ['toString', 'toString'],
  ].map(([tag, language]) => languageForLocale({ tag, language }));
  // "zh-Hans-HK" becomes "zh-TW", since HK in the tag is enough. "toString" gives null because
  // only the alias table's own keys count.
  expect(found).toEqual([
    ...['no', 'tl', 'he', 'id', 'zh-TW', 'zh-TW', 'zh-TW', 'zh', 'zh', 'pt'],
    ...[null, 'de', null],
  ]);
});

test('texts take plurals, values and a text for a missing key', () => {
  const cards = (count: number | string) => i18n.t('components.exportModal.cardCount', { count });
  expect([cards(1), cards(0), cards(1.5)]).toEqual(['1 card', '0 cards', '1.5 cards']);
  expect(i18n.t('screens:download.status.downloading', { percent: 1234.5 })).toBe('Downloading 1234.5%');
  // A value goes in as it is: the braces inside it aren't filled in turn.
  expect(i18n.t('screens:search.noResultsTitle', { query: '<b> & {{x}} $t(y)' })).toContain(
    '"<b> & {{x}} $t(y)"',
  );
  expect(i18n.t('components.nothing', 'Nothing here')).toBe('Nothing here');
  expect(i18n.t('components.headerScannerStats.totalValueAmount', { skipInterpolation: true })).toBe(
    'Total Value: <amount>{{value}}</amount>',
  );
  expect(i18n.t('screens:contact.connectionError')).toMatch(/at \S+@\S+\.$/);
});

test('counts follow the currency, other numbers stay as they are', () => {
  setQuantityFormatter(formatLocaleNumber);
  const items = () => i18n.t('components.listPickerModal.itemCount', { count: 1500 });
  expect(items()).toBe('1,500 items');
  currency.code = 'EUR';
  expect(items()).toBe('1.500 items');
  // `status` isn't among the names that hold quantities, so 1500 gets no separator even with the
  // euro.
  expect(i18n.t('screens:download.errors.httpFailed', { status: 1500 })).toContain('(1500)');
});

test('a language that has come is spoken, and English helps out', async () => {
  await fetchLanguage('ro');
  loadLanguage('ro');
  await i18n.changeLanguage('ro');
  const card = (count: number) => i18n.t('components.exportModal.cardCount', { count });
  expect([i18n.t('buttons.save'), i18n.t('buttons.cancel')]).toEqual(['Salvează', 'Cancel']);
  // Romanian takes the form "other" for 20, which the mock lacks, so the English text stands in.
  expect([card(1), card(3), card(20)]).toEqual(['1 carte', '3 cărți', '20 cards']);
  expect(i18n.t('toasts:catalog.updated')).toBe('Catalog updated');
});

test('texts that are late are shown once they are here', async () => {
  const redrawn = new Promise<void>((resolve) => {
    loadLanguage('he');
    // Listens only after the switch is done, so that the arrival of the texts is what resolves the
    // promise.
    void i18n.changeLanguage('he').then(() => i18n.on('languageChanged', resolve));
  });
  expect(i18n.t('buttons.save')).toBe('Save');
  await redrawn;
  expect(i18n.t('buttons.save')).toBe('Salvează');
  loadLanguage('xx');
  expect(i18n.getResourceBundle('xx', 'common')).toBeUndefined();
});
