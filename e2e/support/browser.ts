// The browser that the journeys run in: a phone-sized window of the Chromium or Chrome that this machine has.
import {
  chromium,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Locator,
  type Page,
} from 'playwright-core';
import { findBrowser } from '../../scripts/browser.mjs';

// Switches off the browser's own requests, which would fail again and again in a closed network.
const QUIET = [
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
];

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
};

/** Journeys look for English texts, whatever the language of this machine is. */
const ENGLISH = { locale: 'en-US' };

/** The timeout of everything that a journey waits for. It is long, since the machine may be busy. */
const PATIENCE_MS = 60_000;

const launched: (Browser | BrowserContext)[] = [];

/** Closes all browsers of this process, for a measurement that was given up and may have left one open. */
export async function closeBrowsers(): Promise<void> {
  await Promise.all(launched.splice(0).map((browser) => browser.close()));
}

export async function launch(...args: string[]): Promise<Browser> {
  const browser = await chromium.launch({ executablePath: findBrowser(), args: [...QUIET, ...args] });
  launched.push(browser);
  const newContext = browser.newContext.bind(browser);
  browser.newContext = async (options) => preparedForJourneys(await newContext({ ...ENGLISH, ...options }));
  return browser;
}

/**
 * Lets a page find nothing on screens that are covered. While one screen gives way to another, both are visible, and a
 * button that both of them have would otherwise be found twice.
 */
function withFrontScreenOnly(page: Page): Page {
  const onFrontScreen = page.locator(':not([data-scene][inert] *, [data-hidden][inert] *)');
  for (const name of ['getByRole', 'getByText', 'getByLabel', 'getByTestId'] as const) {
    const find = page[name].bind(page) as (...options: unknown[]) => Locator;
    page[name] = (...options: unknown[]) => find(...options).and(onFrontScreen);
  }
  return page;
}

export function preparedForJourneys(context: BrowserContext): BrowserContext {
  context.setDefaultTimeout(PATIENCE_MS);
  const newPage = context.newPage.bind(context);
  context.newPage = async () => withFrontScreenOnly(await newPage());
  return context;
}

/** A browser with a stored profile, to test what is left after a crash or restart. */
export async function launchWithProfile(
  folder: string,
  options: BrowserContextOptions = {},
): Promise<BrowserContext> {
  const browser = await chromium.launchPersistentContext(folder, {
    executablePath: findBrowser(),
    args: QUIET,
    ...ENGLISH,
    ...PHONE,
    ...options,
  });
  launched.push(browser);
  return preparedForJourneys(browser);
}

/** Crashes the browser, as when a phone runs out of memory. */
export async function crashBrowser(browser: BrowserContext): Promise<void> {
  const session = await browser.browser()!.newBrowserCDPSession();
  const closed = browser.waitForEvent('close');
  session.send('Browser.crash').catch(() => {});
  await closed;
}
