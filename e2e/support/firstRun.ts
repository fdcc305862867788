import type { Page } from 'playwright-core';

/** Waits until the next page of the first run has arrived. Its heading then has the focus. */
export const arriveAtPage = (page: Page) => page.waitForSelector(':not([inert]) > main h1:focus');
