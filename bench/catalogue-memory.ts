import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { launchWithProfile } from '../e2e/support/browser';
import { memoryOf, type Row } from './row';

export const memory: Row = {
  name: 'Memory once all catalogues are installed',
  against: 'with empty databases',
  unit: 'MB',
  good: 2,
  async measure({ address }) {
    const folder = await mkdtemp(join(tmpdir(), 'varnelle-memory-'));
    const browser = await launchWithProfile(folder);
    const page = await browser.newPage();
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
    await rm(folder, { recursive: true });
    return { measured, against };
  },
};
