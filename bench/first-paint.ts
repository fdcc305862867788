/*
 * Compares the first paint of the app with that of an empty page. Each reading gets a page of its
 * own from phonePage, whose context is closed before the next one opens.
 */
import { median, phonePage, type Bench, type Row } from './row';

const ROUNDS = 15;

async function firstPaint(bench: Bench, path: string): Promise<number> {
  const { page } = await phonePage(bench);
  await page.goto(bench.address + path);
  const time = await page.evaluate(async () => {
    const painted = () => performance.getEntriesByName('first-paint')[0]?.startTime;
    // The paint may come after goto has resolved. Waiting doesn't distort the result, since
    // startTime is the moment of the paint itself.
    while (painted() === undefined) await new Promise(requestAnimationFrame);
    return painted()!;
  });
  await page.context().close();
  return time;
}

export const row: Row = {
  name: 'First paint',
  against: 'an empty page',
  unit: 'ms',
  good: 1.5,
  async measure(bench) {
    const app: number[] = [];
    const empty: number[] = [];
    // In turns, so that whatever else the machine does meets both.
    for (let round = 0; round < ROUNDS; round++) {
      app.push(await firstPaint(bench, '/'));
      empty.push(await firstPaint(bench, '/bench/empty.html'));
    }
    return { measured: median(app), against: median(empty) };
  },
};
