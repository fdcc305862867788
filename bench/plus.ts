/*
 * Times presses of a card's plus button, from the click until the new count is laid out. The
 * presses run inside the page, so the traffic with this process isn't part of a time. Their median
 * is then set against the frame time of a plain page.
 */
import { openOwnCard, prepareOwner } from '../e2e/support/ownCard';
import { plainFrames } from './plain';
import { median, phonePage, slowDown, type Row } from './row';

const PRESSES = 25;

export const row: Row = {
  name: 'From "+" on a card to the new count',
  against: 'a plain frame',
  unit: 'ms',
  good: 2,
  async measure(bench) {
    const { address } = bench;
    const { page } = await phonePage(bench);
    await prepareOwner(page, address);
    await openOwnCard(page, address);
    await slowDown(page);
    const times = await page
      .getByRole('button', { name: 'Add Normal' })
      .evaluate(async (plus: HTMLElement, presses) => {
        const count = plus.previousElementSibling!;
        const times: number[] = [];
        for (let press = 1; press <= presses; press++) {
          await new Promise(requestAnimationFrame);
          const began = performance.now();
          plus.click();
          // After this microtask, React has rendered the change.
          await null;
          // The count has to be 0 before the first press and grow by one with each, so press 3
          // must show "3". Otherwise the whole row fails.
          if (count.textContent !== String(press)) throw new Error(`The count is ${count.textContent}`);
          // Reading it makes the browser lay out the page, the last thing before it paints.
          count.getBoundingClientRect();
          times.push(performance.now() - began);
        }
        return times;
      }, PRESSES);
    // Has to come after the presses, since it leaves the app for another page.
    const plain = await plainFrames(page);
    await page.context().close();
    return { measured: median(times), against: plain.time };
  },
};
