/*
 * Compares how soon the app shows its sets with how soon a plain list appears, both on the same
 * slowed page. The catalogue is put in place first, then one opening goes unmeasured so that the
 * app can store the sets. After that both addresses are opened in turn, and the medians are
 * compared.
 */
import type { Page } from 'playwright-core';
import { prepareCards } from '../e2e/support/phoneWithCards';
import { median, phonePage, type Row } from './row';

const ROUNDS = 7;
/**
 * Rows 1 to 16 become series without a parent. The 240 after them are spread evenly, 15 to a
 * series: row 17 gets parent 17 % 16 + 1 = 2, and row 32 gets 1.
 */
const SERIES = 16;
const SETS = 240;

/** A catalogue with as many sets as the largest region has. */
const CATALOGUE = `
  WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${SERIES + SETS})
  INSERT INTO sets (id, category_id, parent_set_id, name, set_type, release_date, active, item_count_cards)
  SELECT i, 3, iif(i > ${SERIES}, i % ${SERIES} + 1, NULL), 'Set ' || i, iif(i > ${SERIES}, 'expansion', 'series'),
    2000 + i % 25 || '-03-10', 1, iif(i > ${SERIES}, 200, 0) FROM n`;

/** The time until an element that matches the selector is shown. */
async function timeToShow(page: Page, address: string, selector: string): Promise<number> {
  await page.goto(address);
  return page.evaluate(async (selector) => {
    while (document.getElementById('splash') || !document.querySelector(selector))
      await new Promise(requestAnimationFrame);
    // The page's clock starts with its navigation, so this number is already the whole time since
    // the opening began.
    return performance.now();
  }, selector);
}

export const row: Row = {
  name: 'Opening the app on its sets, a later time',
  against: 'on a plain list, without a database',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await prepareCards(page, bench.address, CATALOGUE);
    const openSets = () => timeToShow(page, `${bench.address}/`, 'section [aria-expanded]');
    const openPlain = () => timeToShow(page, `${bench.address}/e2e/app/`, '[data-scene] button');
    await openSets();
    // Waits until the app has stored the sets, which it does when idle.
    await page.waitForTimeout(3000);
    const sets: number[] = [];
    const plain: number[] = [];
    // Taking turns lets a slow spell of the machine affect both sides alike.
    for (let round = 0; round < ROUNDS; round++) {
      sets.push(await openSets());
      plain.push(await openPlain());
    }
    await page.context().close();
    return { measured: median(sets), against: median(plain) };
  },
};
