// A finger that goes its way over the glass. A tap needs none of this.
import type { Page } from 'playwright-core';

type Place = readonly [x: number, y: number];

/** Drags in steps as a screen reports them, and as fast on every machine: how fast a finger is decides what it does. */
export async function drag(page: Page, from: Place, to: Place): Promise<void> {
  const glass = await page.context().newCDPSession(page);
  let timestamp = Date.now() / 1000;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    glass.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: (timestamp += 0.016) });
  const at = (share: number) => ({
    x: from[0] + (to[0] - from[0]) * share,
    y: from[1] + (to[1] - from[1]) * share,
  });
  await touch('touchStart', at(0));
  for (let step = 1; step <= 10; step++) await touch('touchMove', at(step / 10));
  await touch('touchEnd');
  await glass.detach();
}
