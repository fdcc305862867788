import type { Page } from 'playwright-core';
import { prepareCards } from '../e2e/support/phoneWithCards';
import { median, phonePage, type Bench, type Row } from './row';

const ROUNDS = 7;

/** Prepares a phone in this language, whose first start is over. Returns a function that measures a start. */
async function phoneIn(language: string, bench: Bench): Promise<() => Promise<number>> {
  const { page } = await phonePage(bench, { locale: language });
  await prepareCards(page, bench.address, 'SELECT 1');
  await startUp(page, bench.address, language);
  return () => startUp(page, bench.address, language);
}

/** The time until the first screen is shown in the given language. */
async function startUp(page: Page, address: string, language: string): Promise<number> {
  await page.goto(address);
  const time = await page.evaluate(async (language) => {
    while (document.getElementById('splash')) await new Promise(requestAnimationFrame);
    if (document.documentElement.lang !== language) throw new Error(`The app doesn't speak ${language}`);
    return performance.now();
  }, language);
  // Closes the app, whose work after the start would slow down the other phone.
  await page.goto('about:blank');
  return time;
}

export const row: Row = {
  name: 'Opening the app in Japanese',
  against: 'in English',
  unit: 'ms',
  good: 1.15,
  async measure(bench) {
    const startJapanese = await phoneIn('ja', bench);
    const startEnglish = await phoneIn('en', bench);
    const japanese: number[] = [];
    const english: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      japanese.push(await startJapanese());
      english.push(await startEnglish());
    }
    return { measured: median(japanese), against: median(english) };
  },
};
