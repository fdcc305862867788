// The browser that the journeys run in: a phone-sized window of the Chromium or Chrome that this machine has.
import { chromium, type BrowserContext, type BrowserContextOptions } from 'playwright-core';
import { findBrowser } from '../../scripts/browser.mjs';

// Without these the browser's own services keep calling hosts that a closed network refuses.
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

export const launch = (...args: string[]) =>
  chromium.launch({ executablePath: findBrowser(), args: [...QUIET, ...args] });

/** A browser whose profile outlives it, to see what a killed or restarted phone still has. */
export const launchWithProfile = (
  folder: string,
  options: BrowserContextOptions = {},
): Promise<BrowserContext> =>
  chromium.launchPersistentContext(folder, {
    executablePath: findBrowser(),
    args: QUIET,
    ...PHONE,
    ...options,
  });

/** Ends the browser at once, as a phone does that runs out of memory. */
export async function crashBrowser(browser: BrowserContext): Promise<void> {
  const session = await browser.browser()!.newBrowserCDPSession();
  const closed = browser.waitForEvent('close');
  session.send('Browser.crash').catch(() => {});
  await closed;
}
