// The phones of a journey: one browser for the calling file, and as many fresh phones in it as a test opens.
import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest';
import { launch, PHONE } from './browser';

export interface Phones {
  readonly browser: Browser;
  /**
   * A phone with nothing stored. It goes when the test ends; one started before all tests stays for all of them. Without
   * service workers, so that a test can answer the app's requests itself.
   */
  start(options?: BrowserContextOptions): Promise<BrowserContext>;
  /** A page on a phone of its own. */
  open(options?: BrowserContextOptions): Promise<Page>;
}

export function phonesForThisFile(...args: string[]): Phones {
  let browser: Browser;
  let ofTheTest: BrowserContext[] = [];
  beforeAll(async () => void (browser = await launch(...args)));
  afterAll(() => browser.close());
  beforeEach(() => void (ofTheTest = []));
  afterEach(async () => void (await Promise.all(ofTheTest.map((context) => context.close()))));
  const start = async (options?: BrowserContextOptions) => {
    const context = await browser.newContext({ ...PHONE, serviceWorkers: 'block', ...options });
    ofTheTest.push(context);
    return context;
  };
  return {
    get browser() {
      return browser;
    },
    start,
    open: async (options) => (await start(options)).newPage(),
  };
}
