// What this machine manages when a page does only plain work. Rows hold times and shares of late frames against it,
// since alone they would tell about the machine. Where the plain page keeps up with the screen, two of its frames are
// 33 ms, so the mark is as strict as that time. On a slower or busier machine the mark grows with the plain page's
// frames.
import type { Page } from 'playwright-core';
import { slowDown } from './row';

/** Few enough for a phone to keep up with its screen while it does nothing else. */
const ROWS = 50;
const TIME_MS = 5000;

export interface PlainFrames {
  /** How long a frame takes on average, in milliseconds. */
  time: number;
  /** The share of late frames in percent, but at least one in a hundred, which every page may have. */
  late: number;
}

/** Leaves the app for an empty page, slowed down as the app is, that draws some rows of text in every frame. */
export async function plainFrames(page: Page): Promise<PlainFrames> {
  await page.goto(new URL('/bench/empty.html', page.url()).href);
  await slowDown(page);
  const { time, late } = await page.evaluate(
    async ([rows, time]) => {
      const list = document.body.appendChild(document.createElement('div'));
      const frame = () => new Promise<number>(requestAnimationFrame);
      const start = await frame();
      let [frames, late, last] = [0, 0, start];
      for (; last - start < time; frames++) {
        list.replaceChildren(
          ...Array.from({ length: rows }, (_, place) => {
            const row = document.createElement('p');
            row.textContent = `Row ${place} of frame ${frames}`;
            return row;
          }),
        );
        const now = await frame();
        if (now - last > 32) late++;
        last = now;
      }
      return { time: (last - start) / frames, late: (100 * late) / frames };
    },
    [ROWS, TIME_MS] as const,
  );
  return { time, late: Math.max(1, late) };
}
