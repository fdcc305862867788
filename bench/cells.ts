/*
 * Counts how many of 60 list cells are drawn again when one copy is written, against the single
 * cell that has to change. Made-up cards are installed and drawn first, then the record in `drawn`
 * is cleared, and what it holds after the write is the result.
 */
import { phonePage, type Row } from './row';

type Db = typeof import('@app/lib/catalog/db');
type KeyValue = typeof import('@platform/keyValue');

/** As many cells as a phone shows and keeps ready. */
const CELLS = 60;

export const cellsOfCopy: Row = {
  name: 'Cells drawn when a copy is added',
  against: "that card's own",
  unit: 'cells',
  good: 1,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await page.goto(`${bench.address}/e2e/page/`);
    const measured = await page.evaluate(async (count) => {
      await (await platform<KeyValue>('keyValue')).loadKeyValues();
      const ids = Array.from({ length: count }, (_, at) => String(at + 1));
      // The ids run from 1 to 60, so card 30, which gets the copy, is among the drawn ones.
      const items = ids.map((id) => `(${id}, 3, 'Card ${id}', '${id}', 1, '["n"]')`);
      await (
        await (await catalog<Db>('db')).getWriterDb()
      ).script(
        `INSERT INTO items (id, category_id, name, number, product_type, variants) VALUES ${items.join()}`,
      );
      const { drawCells, drawn, fill, writes } = await cells();
      fill('somebody', 1);
      await drawCells(ids, { mode: 'list' });
      const pause = () => new Promise((resolve) => setTimeout(resolve, 1000));
      // Without this pause, cells still being drawn for the first time would be counted after the
      // clearing.
      await pause();
      drawn.clear();
      const copy = { clientId: 'new', itemId: '30', variant: 'n', condition: null, quantity: 1 };
      writes.writeRows('1', [copy], { updatedAt: 1 });
      await pause();
      return drawn.size;
    }, CELLS);
    await page.context().close();
    return { measured, against: 1 };
  },
};
