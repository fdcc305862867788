// Screens, sheets and dialogs are animated. Their positions can only be checked once they have arrived.
import type { Page } from 'playwright-core';

/** Waits until all animations have ended, except for endless ones. */
export const waitForRest = (page: Page): Promise<void> =>
  page.evaluate(async () => {
    const moving = document
      .getAnimations()
      .filter(({ effect }) => effect?.getTiming().iterations !== Infinity);
    await Promise.allSettled(moving.map(({ finished }) => finished));
  });
