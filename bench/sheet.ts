/*
 * Compares a press that opens a sheet with one that opens nothing. Both go through the same timing
 * function in the page, so the waiting for frames is part of both times. Each round closes the
 * sheet again before the next begins.
 */
import { median, phonePage, type Row } from './row';

const ROUNDS = 15;

export const row: Row = {
  name: 'Opening a sheet',
  against: 'a press that opens nothing',
  unit: 'ms',
  good: 5,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await page.goto(`${bench.address}/e2e/page/gallery.html`, { waitUntil: 'networkidle' });
    const times = await page.evaluate(async (rounds) => {
      const frame = () => new Promise(requestAnimationFrame);
      const buttons = [...document.querySelectorAll('button')];
      const press = (name: string) => buttons.find(({ textContent }) => textContent === name)!.click();
      const sheet = () => document.querySelector('[data-testid=sheet]');
      // Without a sheet its top counts as the window's height, which isn't in sight. The same goes
      // for a sheet that is still below the edge.
      const inSight = () => (sheet()?.getBoundingClientRect().top ?? innerHeight) < innerHeight;

      /** The time from the press to the end of the frame that shows what it did. */
      async function time(name: string, shows: () => boolean) {
        await frame();
        const began = performance.now();
        press(name);
        // Waits for at least one frame, even where the condition holds at once, as it does for the
        // press that opens nothing.
        do await frame();
        while (!shows());
        // A frame's callback runs before that frame is painted, so only the next one marks its
        // end.
        await frame();
        return performance.now() - began;
      }

      const opening: number[] = [];
      const nothing: number[] = [];
      for (let round = 0; round < rounds; round++) {
        nothing.push(await time('Add card', () => true));
        opening.push(await time('Sheet', inSight));
        device.send('back', undefined);
        // A sheet left over from this round would satisfy the next one's condition at once.
        while (sheet()) await frame();
      }
      return { opening, nothing };
    }, ROUNDS);
    await page.context().close();
    return { measured: median(times.opening), against: median(times.nothing) };
  },
};
