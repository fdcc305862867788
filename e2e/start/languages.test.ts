// The app in the languages of its users.
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import arabic from '../../app/locales/ar/screens.json';
import german from '../../app/locales/de/screens.json';
import polish from '../../app/locales/pl/screens.json';
import { textsOf } from '../../app/lib/i18n/testing/rules';
import { signUp } from '../support/account';
import { expectFocus } from '../support/byKeyboard';
import { addCopies, startCollecting } from '../support/collector';
import { expectFits, expectWhole, onEach } from '../support/fit';
import { waitForRest } from '../support/motion';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

/**
 * Checks what users of other languages see: a German first start with and without a network,
 * Polish plural forms, an Arabic page that turns round, and words that must fit on small phones.
 * Titles and messages are mostly compared with the app's own locale files. Cards come from SQL
 * rows that the tests hand to the support code, and the page's globals app, device and backend
 * then change language, screens and data without taps.
 */
const address = inject('address');
const phones = phonesForThisFile();

const heading = (page: Page) => page.locator(':not([inert]) > main h1').textContent();
const language = (page: Page, name: string) => page.getByRole('radio', { name });

/** Collects all headings, also those that were there for a moment only. */
const collectHeadings = (page: Page) =>
  page.addInitScript(() => {
    // The set hangs on the global object so that a later evaluate can read it. The script runs
    // anew with each load, so after a reload it holds the headings of that load alone.
    const seen = (globalThis.headings = new Set<string>());
    // Every change of the document leads to a new look at all headings. Observers are called once
    // the running script has ended, so a heading that is replaced within the same script isn't
    // seen.
    new MutationObserver(() => {
      for (const { textContent } of document.querySelectorAll('h1')) seen.add(textContent);
    }).observe(document, { childList: true, subtree: true, characterData: true });
  });

declare global {
  var headings: Set<string>;
}

test('a German browser is greeted in German and nothing else, with or without a network', async () => {
  // The worker has to be allowed, since the reload without a network depends on it.
  const phone = await phones.start({ locale: 'de-DE', serviceWorkers: 'allow' });
  const page = await phone.newPage();
  await collectHeadings(page);
  // The poll waits for the German title; the set then shows that no other heading came before it.
  const greeted = async () => {
    await expect.poll(() => heading(page)).toBe(german.languageSelection.title);
    expect(await page.evaluate(() => [...headings])).toEqual([german.languageSelection.title]);
  };
  await page.goto(address);
  await greeted();

  // The texts were loaded before the service worker ran, and have to be kept all the same.
  const keptTexts = () =>
    page.evaluate(async () => {
      // Opening a cache that doesn't exist yet creates an empty one, so an early look counts 0 and
      // the poll goes on.
      const files = await (await caches.open('wanted files')).keys();
      return files.filter(({ url }) => url.includes('texts-de-')).length;
    });
  await expect.poll(keptTexts).toBe(3);
  // Only now may the network go: with fewer than three files kept, the reload could lack some of
  // its texts.
  await phone.setOffline(true);
  await page.reload();
  await greeted();

  // The present language stays if another one can't be loaded.
  await language(page, 'Polski').tap();
  await page.getByText(german.languageSelection.unavailable).waitFor();
  expect(await heading(page)).toBe(german.languageSelection.title);
  // The radio button has to fall back as well, not just the texts.
  expect(await language(page, 'Deutsch').isChecked()).toBe(true);

  // Moving to a language by the arrow keys doesn't choose it; Enter does.
  await language(page, 'Deutsch').press('ArrowDown');
  await expectFocus(page, /^English/);
  expect(await language(page, 'Deutsch').isChecked()).toBe(true);
  await page.keyboard.press('Enter');
  // The phone is still offline, so English has to be at hand without a download.
  await expect.poll(() => language(page, 'English').isChecked()).toBe(true);
});

/**
 * The id is the itemId '1' that later tests open and collect, and "n" is the variant their rows
 * name.
 */
const CARD = `
  INSERT INTO items (id, category_id, name, product_type, variants) VALUES (1, 3, 'Piplup', 1, '["n"]')`;

test('Polish is spoken at once and counts in its own forms; Arabic turns the page round with the next start', async () => {
  const page = await phones.open();
  await prepareCards(page, address, CARD);
  await signUp(page);
  await page.evaluate(async () => {
    const username = `ann${Math.floor(Math.random() * 1e9)}`;
    await (await backend()).invokeFunction('set-username', { username });
  });
  const firstTab = page.getByRole('tab').first();
  // The names of the tabs change with the language, so they are found by their position.
  const openCollection = () => page.getByRole('tab').last().press('Enter');
  const list = page.getByRole('button', { name: /^My Collection,/ });
  await page.goto(`${address}/e2e/app/`);
  await openCollection();
  await list.tap();
  // The change dispatched below needs the list's id, which the route of the opened list carries.
  const listId = await page.evaluate(async () => {
    const { params } = app.navigationRef.getCurrentRoute()!;
    return (params as { listId: string }).listId;
  });
  await page.evaluate(() => void device.send('back', undefined));
  const chooseLanguage = async (name: string) => {
    await page.evaluate(() => app.navigate('LanguageSelection'));
    await language(page, name).tap();
  };

  await chooseLanguage('Polski');
  await page.getByRole('heading', { name: polish.languageSelection.title }).waitFor();
  await page.evaluate(() => void device.send('back', undefined));
  // The clientId stays the same in all rounds, so each one changes the quantity of one row. Four
  // separate rows would end at 30 cards instead of 22.
  const row = { clientId: crypto.randomUUID(), itemId: '1', variant: 'n', condition: null };
  // Polish has one form for 1, another for numbers like 2 and 22, and a third for 5. The 22 shows
  // that the last digit counts, not the size.
  for (const words of ['1 karta', '2 karty', '5 kart', '22 karty']) {
    const change = { type: 'EDIT_ROWS_SAGA', listId, silent: true } as const;
    // parseInt reads the digits in front and stops at the space: '22 karty' gives 22.
    const rows = [{ ...row, quantity: parseInt(words) }];
    await page.evaluate((change) => void app.store.dispatch(change), { ...change, rows });
    await page.getByRole('button', { name: `My Collection, ${words}`, exact: true }).waitFor();
  }

  await chooseLanguage('العربية');
  await page.getByText(arabic.languageSelection.restartRequired).first().waitFor();
  await page.evaluate(() => void device.send('back', undefined));
  const startsAt = async () => (await firstTab.boundingBox())!.x;
  // The choice alone moves nothing: the first tab still begins at the left edge. After the reload
  // it stands on the right, beyond 300 pixels.
  expect(await startsAt()).toBe(0);
  await page.reload();
  await expect.poll(startsAt).toBeGreaterThan(300);
});

/**
 * Vite puts all locale files in at build time, keyed by path, so a new language is tested without
 * a change here.
 */
const files = import.meta.glob<object>('../../app/locales/*/*.json', { import: 'default', eager: true });

/** All texts of the app, by language. */
function wordsOfLanguages(): Map<string, Set<string>> {
  const words = new Map<string, Set<string>>();
  for (const [path, tree] of Object.entries(files)) {
    // The folder is the last part but one: '../../app/locales/de/screens.json' gives 'de'.
    const language = path.split('/').at(-2)!;
    // A language has several files, so each adds to what the earlier ones gave. Equal texts count
    // once.
    words.set(language, new Set([...(words.get(language) ?? []), ...textsOf({ tree }).values()]));
  }
  return words;
}

/**
 * The second entry doubles the text on the same small screen.
 */
const SMALL_PHONES = [
  { width: 320, height: 568 },
  { width: 320, height: 568, textScale: 2 },
];

test('small phones have room for the words of every language, also in large letters', async () => {
  const page = await phones.open();
  await startCollecting(page, address, CARD);
  for (const screen of ['PortfolioAnalytics', 'Card', 'Settings']) {
    // Playwright repeats the call until navigate returns true, so a screen that can't be opened
    // yet is tried again.
    await page.waitForFunction((screen) => app.navigate(screen, { itemId: '1' }), screen);
    await onEach(page, [{ width: 360, height: 740 }, ...SMALL_PHONES], async (phone) => {
      for (const [language, words] of wordsOfLanguages()) {
        await page.evaluate((data) => void app.store.dispatch({ type: 'SET_LANGUAGE', data }), language);
        // The attribute tells that the language has changed. Measuring earlier could compare the
        // texts of the previous one with the new words.
        await page.locator(`html[lang="${language}"]`).waitFor();
        await expectWhole(page, words, `${language}, ${phone}`);
      }
    });
  }
}, 240_000);

/**
 * Makes everything long at once: names, numbers and sums. The recursive query starts at 1 and adds
 * one while n is below 1083, so it yields the rows 1 to 1083. That many copies at 1234.5 come to
 * 1,336,963.5.
 */
const THOUSANDS = `
  INSERT INTO variant_types (code, name, sort_order) VALUES ('n', 'Normal', 1);
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Champions of the Wild Coast');
  WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 1083)
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants)
    SELECT n, 3, 1, 'Hisuian Typhlosion', n, 1, '["n"]' FROM numbers;
  INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 1234.5);`;

test.each(['en', 'ru'])(
  'the collection, settings and a filter fit on a small phone, also with large text (%s)',
  async (locale) => {
    const page = await phones.open({ locale });
    await startCollecting(page, address, THOUSANDS);
    await addCopies(page, [{ itemId: '1', quantity: 1083 }]);
    await page.getByRole('tab').last().tap();
    // English writes 1,083 and Russian puts a space there, often one that doesn't break; \s
    // matches both kinds of space. Waiting for the sum keeps the measuring from running on a
    // half-filled page.
    await page.getByRole('button', { name: /1[,\s]083 .*\$/ }).waitFor();
    await expectFits(page, SMALL_PHONES);

    await page.waitForFunction(() => app.navigate('Settings'));
    await page.getByRole('button', { name: /USD$/ }).waitFor();
    await expectFits(page, SMALL_PHONES);

    await page.evaluate(() => app.navigate('Set', { setId: '1' }));
    await page.getByRole('button', { name: /^(Filters|Фильтры)/ }).tap();
    await page.getByTestId('filter-sheet').getByRole('radio').first().waitFor();
    // A sheet that is still sliding in would be measured in the wrong place.
    await waitForRest(page);
    await expectFits(page, SMALL_PHONES);
  },
  240_000,
);
