// Phones for journeys: one browser for each test file, and in it a new phone (browser context) whenever a test wants
// one.
import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest';
import { launch, PHONE } from './browser';

export interface Phones {
  readonly browser: Browser;
  /**
   * A phone without any stored data, which is closed when the test ends. One that is started before all tests is shared
   * by them. Service workers are blocked, so that a test can answer the app's requests itself.
   */
  start(options?: BrowserContextOptions): Promise<BrowserContext>;
  /** A page on a new phone. */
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
