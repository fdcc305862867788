import { median, phonePage, type Row } from './row';

const ACTIONS = 100;
const FRAME_MS = 1000 / 60;

/** A phone that says again which language it speaks makes the app ask its store, which finds nothing new. */
export const row: Row = {
  name: `${ACTIONS} store actions that change nothing`,
  against: 'a frame',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await page.goto(bench.address);
    await page.waitForSelector('#splash', { state: 'detached' });
    // On to the tabs, where the most components follow the store.
    while (!(await page.locator('[role="tablist"]').count())) {
      await page.locator('main button').first().click();
      await page.waitForTimeout(1000);
    }
    const times = await page.evaluate(async (actions) => {
      const times: number[] = [];
      for (let round = 0; round < 25; round++) {
        const start = performance.now();
        for (let action = 0; action < actions; action++) dispatchEvent(new Event('languagechange'));
        // Whatever had to be drawn anew would be drawn before the next message.
        await new Promise((resolve) => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = resolve;
          port2.postMessage(null);
        });
        times.push(performance.now() - start);
      }
      return times;
    }, ACTIONS);
    await page.context().close();
    return { measured: median(times), against: FRAME_MS };
  },
};
