/*
 * Compares the memory of a browser context before and after three catalogues are installed from
 * one page. The first reading follows the opening of the key-value store and the reader database,
 * so both figures contain their cost.
 */
import { memoryOf, withPageOnDisk, type Row } from './row';

export const memory: Row = {
  name: 'Memory once all catalogues are installed',
  against: 'with empty databases',
  unit: 'MB',
  good: 2,
  measure: (bench) =>
    withPageOnDisk(bench, async (page) => {
      await page.evaluate(async () => {
        await (await platform<typeof import('@platform/keyValue')>('keyValue')).loadKeyValues();
        await (await catalog<typeof import('@app/lib/catalog/db')>('db')).getReaderDb();
      });
      const against = await memoryOf(page.context());
      await page.evaluate(async () => {
        const { bootstrapMany } = await catalog<typeof import('@app/lib/catalog/bootstrap')>('bootstrap');
        await bootstrapMany([3, 85, 1001]);
      });
      return { measured: await memoryOf(page.context()), against };
    }),
};
