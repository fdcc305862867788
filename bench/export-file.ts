/*
 * Compares turning 20,000 copies into CSV text with merely reading the same rows, cards and set.
 * All the work happens inside the page: the collection and the catalog are filled first, then both
 * ways take turns for five rounds, reading before writing in each. The medians of the two series
 * become the row's figures.
 */
import { median, phonePage, type Row } from './row';

type Db = typeof import('@app/lib/catalog/db');
type Queries = typeof import('@app/lib/catalog/queries');

const COPIES = 20_000;
const ROUNDS = 5;

export const row: Row = {
  name: 'A file of 20,000 copies',
  against: 'reading them and their cards',
  unit: 'ms',
  good: 1.3,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await page.goto(`${bench.address}/e2e/page/`);
    // The callback runs in the page, where this module's constants don't exist, so they are passed
    // as an argument.
    const times = await page.evaluate(
      async ({ copies, rounds }) => {
        const { buildExportRows, fill, jsonToCsv, reads, store } = await collection();
        fill('ann', copies);
        const writer = await (await catalog<Db>('db')).getWriterDb();
        // Card i costs i / 100, so card 250 is worth 2.5. Dividing by 100.0 keeps the fraction,
        // since SQLite would cut 250 / 100 down to 2.
        await writer.script(`
          INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
          WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${copies})
          INSERT INTO items (id, category_id, set_id, name, number, product_type, variants, rarity, artist, active)
            SELECT i, 3, 1, 'Card ' || i, i || '/20000', 1, '["n"]', 'Common', 'Somebody', 1 FROM n;
          INSERT INTO values_variants (item_id, variant_code, tcgp_market) SELECT id, 'n', id / 100.0 FROM items`);
        const { getItemsByIds, getSetsByIds } = await catalog<Queries>('queries');
        const { currency } = store.getState().loginReducer;

        const readAll = async () => {
          // Flattens the groups just as makeFile does, so that both ways bear this cost and the
          // difference lies in building the rows and the text.
          const rows = [...reads.getCardsRows('1').values()].flat();
          await getItemsByIds(rows.map(({ itemId }) => itemId));
          await getSetsByIds([1]);
        };
        const makeFile = async () => {
          const entries = [...reads.getCardsRows('1').values()].flat().map((row) => ({
            ...{ cardId: row.itemId, variant: row.variant, qty: row.quantity, condition: row.condition },
            ...{ language: row.language, grade: row.grade, worth: row, listName: 'List 1' },
          }));
          return jsonToCsv(await buildExportRows(entries, currency)).length;
        };
        const timed = async (work: () => Promise<unknown>) => {
          const start = performance.now();
          await work();
          return performance.now() - start;
        };
        const found = { measured: [] as number[], against: [] as number[] };
        for (let round = 0; round < rounds; round++) {
          found.against.push(await timed(readAll));
          found.measured.push(await timed(makeFile));
        }
        return found;
      },
      { copies: COPIES, rounds: ROUNDS },
    );
    await page.context().close();
    return { measured: median(times.measured), against: median(times.against) };
  },
};
