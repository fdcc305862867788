import type { Page } from 'playwright-core';
import { prepareCards } from '../e2e/support/phoneWithCards';
import { median, phonePage, type Row } from './row';

const ROUNDS = 8;

/** The time from a tap in the card list until the card has been painted; each card is opened once. */
export const row: Row = {
  name: 'A card from the list',
  against: 'a screen with one sentence',
  unit: 'ms',
  good: 1.15,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await openList(page, bench.address);
    const times = await page.evaluate(async (rounds) => {
      const heading = () => document.querySelector('[data-scene]:not([inert]) [data-scene]:not([inert]) h1');
      const untilPainted = () =>
        new Promise<void>((resolve) =>
          requestAnimationFrame(() => {
            // A message that is sent in a frame's callback arrives after the frame is painted.
            const { port1, port2 } = new MessageChannel();
            port1.onmessage = () => resolve();
            port2.postMessage(null);
          }),
        );
      const pause = () => new Promise((resolve) => setTimeout(resolve, 700));
      const timeOf = async (work: () => void, title: string) => {
        const start = performance.now();
        work();
        do await untilPainted();
        while (!heading()?.textContent?.startsWith(title));
        const time = performance.now() - start;
        await pause();
        app.navigationRef.goBack();
        await pause();
        return time;
      };
      const times: { card: number[]; sentence: number[] } = { card: [], sentence: [] };
      for (let round = 0; round <= rounds; round++) {
        const name = `Card ${round + 1}`;
        const cell = document.querySelector<HTMLElement>(`[data-testid=rows] button[aria-label^="${name}"]`)!;
        const card = await timeOf(() => cell.click(), name);
        const sentence = await timeOf(() => void app.navigate('Pokedex'), 'Pokédex');
        // The first round is ignored, since it also downloads the scripts.
        if (round === 0) continue;
        times.card.push(card);
        times.sentence.push(sentence);
      }
      return times;
    }, ROUNDS);
    await page.context().close();
    return { measured: median(times.card), against: median(times.sentence) };
  },
};

const CATALOGUE = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 30)
  INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, types, rarity, artist)
  SELECT i, 3, 1, 'Card ' || i, i || '/30', 1, '["n"]', '["Water"]', 'Rare', 'Ada' FROM n`;

async function openList(page: Page, address: string): Promise<void> {
  await prepareCards(page, address, CATALOGUE);
  await page.goto(`${address}/e2e/app/?real-card`);
  await page.waitForSelector('#splash', { state: 'detached' });
  await page.evaluate(() => void app.navigate('SearchAttributes', { searchQuery: 'Rarity: Rare' }));
  await page.getByText('Items: 30').waitFor();
  // Waits for the app's remaining work after its start, which isn't measured here.
  await page.waitForTimeout(3000);
}
