import type { BrowserContext } from 'playwright-core';

/** Ends the browser at once, as a phone does that runs out of memory. */
export async function crashBrowser(browser: BrowserContext): Promise<void> {
  const session = await browser.browser()!.newBrowserCDPSession();
  const closed = browser.waitForEvent('close');
  session.send('Browser.crash').catch(() => {});
  await closed;
}
