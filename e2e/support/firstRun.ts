import type { Page } from 'playwright-core';

/** Done once another page of the first run has come to rest; one that is still leaving may keep the focus for a moment. */
export const arriveAtPage = (page: Page) => page.waitForSelector(':not([inert]) > main h1:focus');
