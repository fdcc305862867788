// Screens, sheets and dialogs move when they come. Their places mean something only once they have arrived.
import type { Page } from 'playwright-core';

/** Waits until nothing on the page moves but what always does. */
export const waitForRest = (page: Page): Promise<void> =>
  page.evaluate(async () => {
    const moving = document
      .getAnimations()
      .filter(({ effect }) => effect?.getTiming().iterations !== Infinity);
    await Promise.allSettled(moving.map(({ finished }) => finished));
  });
