/*
 * Adds up the transferred bytes of the scripts that the app requests before its splash goes.
 * Network events collect start times, script ids and sizes here, all under the request's id, while
 * the page writes the moment the splash went onto its root element. Only once that mark is read
 * can the requests be split into earlier and later ones.
 */
import { phonePage, type Row } from './row';

const LIMIT_KB = 250;

export const row: Row = {
  name: 'Script before the first screen, compressed',
  against: 'what a phone may load',
  unit: 'KB',
  good: 1,
  async measure(bench) {
    const { page, session } = await phonePage(bench);
    await session.send('Network.enable');
    const begun = new Map<string, number>();
    const scripts = new Set<string>();
    const sizes = new Map<string, number>();
    // The browser gives wallTime in seconds. In milliseconds it can be compared with the page's
    // Date.now().
    session.on('Network.requestWillBeSent', ({ requestId, wallTime }) =>
      begun.set(requestId, wallTime * 1000),
    );
    session.on('Network.responseReceived', ({ requestId, response }) => {
      if (response.mimeType === 'text/javascript') scripts.add(requestId);
    });
    session.on('Network.loadingFinished', ({ requestId, encodedDataLength }) =>
      sizes.set(requestId, encodedDataLength),
    );
    // The page itself notes when its first screen is shown: it then loads more at once, before this process could
    // react.
    await page.addInitScript(() => {
      new MutationObserver((_, observer) => {
        // An absent splash alone proves nothing, because it is also absent before the body is
        // parsed. So the body and the root element must be there too.
        if (!document.body || document.getElementById('splash') || !document.getElementById('root')) return;
        observer.disconnect();
        document.documentElement.dataset.splashGone = String(Date.now());
      }).observe(document, { childList: true, subtree: true });
    });
    await page.goto(bench.address);
    const gone = Number(
      await (await page.waitForSelector('html[data-splash-gone]')).getAttribute('data-splash-gone'),
    );
    await page.context().close();
    // The start of a request decides, not its end: a script requested just before the splash went
    // counts in full. One without a size by now adds 0.
    const bytes = [...scripts]
      .filter((id) => begun.get(id)! < gone)
      .reduce((sum, id) => sum + (sizes.get(id) ?? 0), 0);
    return { measured: bytes / 1000, against: LIMIT_KB };
  },
};
