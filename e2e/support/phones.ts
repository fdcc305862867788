// The phones of a journey: one browser for the calling file, and as many fresh phones in it as a test opens.
import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest';
import { launch, PHONE } from './browser';

export interface Phones {
  readonly browser: Browser;
  /**
   * A page on a phone of its own, with nothing stored. It goes when the test ends; one opened before all tests stays for
   * all of them. Without service workers, so that a test can answer the app's requests itself.
   */
  open(options?: BrowserContextOptions): Promise<Page>;
}

export function usePhones(...args: string[]): Phones {
  let browser: Browser;
  let ofTheTest: BrowserContext[] = [];
  beforeAll(async () => void (browser = await launch(...args)));
  afterAll(() => browser.close());
  beforeEach(() => void (ofTheTest = []));
  afterEach(async () => void (await Promise.all(ofTheTest.map((context) => context.close()))));
  return {
    get browser() {
      return browser;
    },
    async open(options) {
      const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block', ...options });
      ofTheTest.push(context);
      return context.newPage();
    },
  };
}
