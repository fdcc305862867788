/*
 * Measures how long 100 dispatches take when the action sets a value that the store should already
 * have, and checks that no screen is drawn for them. The median round is compared with the time of
 * a plain frame on the same page.
 */
import type {} from '../e2e/app/app';
import { plainFrames } from './plain';
import { median, phonePage, type Row } from './row';

const ACTIONS = 100;
const ROUNDS = 25;

export const row: Row = {
  name: `${ACTIONS} store actions that change nothing`,
  against: 'a plain frame',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await page.goto(`${bench.address}/e2e/app/`);
    await page.waitForSelector('#splash', { state: 'detached' });
    const { times, drawn } = await page.evaluate(
      async ([actions, rounds]) => {
        // Kept as text, so that later changes to the object can't alter the snapshot.
        const before = JSON.stringify(app.drawn);
        const times: number[] = [];
        for (let round = 0; round < rounds; round++) {
          const start = performance.now();
          for (let action = 0; action < actions; action++) {
            app.store.dispatch({ type: 'SET_OFFLINE', offline: false });
          }
          times.push(performance.now() - start);
          // Leaves time for a drawing that the actions may have caused, outside the measured span.
          await new Promise(requestAnimationFrame);
        }
        return { times, drawn: before !== JSON.stringify(app.drawn) };
      },
      [ACTIONS, ROUNDS] as const,
    );
    const plain = await plainFrames(page);
    await page.context().close();
    if (drawn) throw new Error('A screen was drawn again though nothing had changed');
    return { measured: median(times), against: plain.time };
  },
};
