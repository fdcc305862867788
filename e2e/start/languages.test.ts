// The app in the languages of its users.
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import arabic from '../../app/locales/ar/screens.json';
import german from '../../app/locales/de/screens.json';
import polish from '../../app/locales/pl/screens.json';
import { textsOf } from '../../app/lib/i18n/testing/rules';
import { signUp } from '../support/account';
import { expectFocus } from '../support/byKeyboard';
import { startCollecting } from '../support/collector';
import { expectWhole } from '../support/fit';
import { phonesForThisFile } from '../support/phones';
import { prepareCards } from '../support/phoneWithCards';

const address = inject('address');
const phones = phonesForThisFile();

const heading = (page: Page) => page.locator(':not([inert]) > main h1').textContent();
const language = (page: Page, name: string) => page.getByRole('radio', { name });

/** Collects all headings, also those that were there for a moment only. */
const collectHeadings = (page: Page) =>
  page.addInitScript(() => {
    const seen = (globalThis.headings = new Set<string>());
    new MutationObserver(() => {
      for (const { textContent } of document.querySelectorAll('h1')) seen.add(textContent);
    }).observe(document, { childList: true, subtree: true, characterData: true });
  });

declare global {
  var headings: Set<string>;
}

test('a German browser is greeted in German and nothing else, with or without a network', async () => {
  const phone = await phones.start({ locale: 'de-DE', serviceWorkers: 'allow' });
  const page = await phone.newPage();
  await collectHeadings(page);
  const greeted = async () => {
    await expect.poll(() => heading(page)).toBe(german.languageSelection.title);
    expect(await page.evaluate(() => [...headings])).toEqual([german.languageSelection.title]);
  };
  await page.goto(address);
  await greeted();

  // The texts were loaded before the service worker ran, and have to be kept all the same.
  const keptTexts = () =>
    page.evaluate(async () => {
      const files = await (await caches.open('wanted files')).keys();
      return files.filter(({ url }) => url.includes('texts-de-')).length;
    });
  await expect.poll(keptTexts).toBe(3);
  await phone.setOffline(true);
  await page.reload();
  await greeted();

  // The present language stays if another one can't be loaded.
  await language(page, 'Polski').tap();
  await page.getByText(german.languageSelection.unavailable).waitFor();
  expect(await heading(page)).toBe(german.languageSelection.title);
  expect(await language(page, 'Deutsch').isChecked()).toBe(true);

  // Moving to a language by the arrow keys doesn't choose it; Enter does.
  await language(page, 'Deutsch').press('ArrowDown');
  await expectFocus(page, /^English/);
  expect(await language(page, 'Deutsch').isChecked()).toBe(true);
  await page.keyboard.press('Enter');
  await expect.poll(() => language(page, 'English').isChecked()).toBe(true);
});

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
  const openCollection = () => page.getByRole('tab').last().press('Enter');
  const list = page.getByRole('button', { name: /^My Collection,/ });
  await page.goto(`${address}/e2e/app/`);
  await openCollection();
  await list.tap();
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
  const row = { clientId: crypto.randomUUID(), itemId: '1', variant: 'n', condition: null };
  for (const words of ['1 karta', '2 karty', '5 kart', '22 karty']) {
    const change = { type: 'EDIT_ROWS_SAGA', listId, silent: true } as const;
    const rows = [{ ...row, quantity: parseInt(words) }];
    await page.evaluate((change) => void app.store.dispatch(change), { ...change, rows });
    await page.getByRole('button', { name: `My Collection, ${words}`, exact: true }).waitFor();
  }

  await chooseLanguage('العربية');
  await page.getByText(arabic.languageSelection.restartRequired).first().waitFor();
  await page.evaluate(() => void device.send('back', undefined));
  const startsAt = async () => (await firstTab.boundingBox())!.x;
  expect(await startsAt()).toBe(0);
  await page.reload();
  await expect.poll(startsAt).toBeGreaterThan(300);
});

const files = import.meta.glob<object>('../../app/locales/*/*.json', { import: 'default', eager: true });

/** All texts of the app, by language. */
function wordsOfLanguages(): Map<string, Set<string>> {
  const words = new Map<string, Set<string>>();
  for (const [path, tree] of Object.entries(files)) {
    const language = path.split('/').at(-2)!;
    words.set(language, new Set([...(words.get(language) ?? []), ...textsOf({ tree }).values()]));
  }
  return words;
}

test('a small phone has room for the words of every language', async () => {
  const page = await phones.open({ viewport: { width: 360, height: 740 } });
  await startCollecting(page, address, CARD);
  for (const screen of ['PortfolioAnalytics', 'Card', 'Settings']) {
    await page.waitForFunction((screen) => app.navigate(screen, { itemId: '1' }), screen);
    for (const [language, words] of wordsOfLanguages()) {
      await page.evaluate((data) => void app.store.dispatch({ type: 'SET_LANGUAGE', data }), language);
      await page.locator(`html[lang="${language}"]`).waitFor();
      await expectWhole(page, words);
    }
  }
}, 240_000);
