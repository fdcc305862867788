import { execFileSync } from 'node:child_process';
import type { Browser } from 'playwright-core';
import { launch } from '../e2e/browser';
import { phonePage, type Row } from './row';

/** Of the largest page process, in MB: its scripts, their workers and the databases' caches. */
async function memoryOf(browser: Browser): Promise<number> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  const pages = processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => String(id));
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', pages.join()], { encoding: 'utf8' });
  return Math.max(...sizes.trim().split('\n').map(Number)) / 1024;
}

export const memory: Row = {
  name: 'Memory once all catalogues are installed',
  against: 'before, with the databases open',
  unit: 'MB',
  good: 2,
  async measure({ address }) {
    // A browser of its own, whose only page is this one.
    const browser = await launch();
    const { page } = await phonePage({ address, browser });
    await page.goto(`${address}/e2e/page/`);
    await page.evaluate(async () => {
      await (await platform<typeof import('@platform/keyValue')>('keyValue')).loadKeyValues();
      await (await catalog<typeof import('@app/lib/catalog/db')>('db')).getReaderDb();
    });
    const against = await memoryOf(browser);
    await page.evaluate(async () => {
      const { bootstrapMany } = await catalog<typeof import('@app/lib/catalog/bootstrap')>('bootstrap');
      await bootstrapMany([3, 85, 1001]);
    });
    const measured = await memoryOf(browser);
    await browser.close();
    return { measured, against };
  },
};
