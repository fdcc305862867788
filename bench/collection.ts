// A large collection: 20,000 cards in ten lists, on a phone.
import { plainFrames } from './plain';
import { median, phonePage, type Bench, type Row } from './row';

/** The page with the collection, and a catalogue that knows its cards. */
async function collectorsPage(bench: Bench) {
  const { page } = await phonePage(bench);
  await page.goto(`${bench.address}/e2e/page/`);
  await page.evaluate(async () => {
    const { db, fill } = await collection();
    // Ten lists of 2,000 copies each. The cards installed below have the ids 1 to 20,000.
    fill('ann', ...Array<number>(10).fill(2000));
    const { getWriterDb } = await catalog<typeof import('@app/lib/catalog/db')>('db');
    const writer = await getWriterDb();
    // Each card gets a price of its own, a hundredth of its id: card 1 has 0.01 and card 20,000
    // has 200.
    await writer.script(`
      WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 20000)
      INSERT INTO items (id, category_id, name, variants, rarity, product_type)
        SELECT i, 3, 'Card ' || i, '["n"]', 'Common', 1 FROM n;
      INSERT INTO values_variants (item_id, variant_code, tcgp_market) SELECT id, 'n', id * 0.01 FROM items;`);
    // Waits for the collection to be saved, so that this writing doesn't run into what the callers
    // measure.
    await db.writerDb().saved();
  });
  return page;
}

export const addedCopy: Row = {
  name: 'A copy added to 20,000, until it is drawn',
  against: 'two plain frames',
  unit: 'ms',
  good: 1,
  async measure(bench) {
    const page = await collectorsPage(bench);
    const times = await page.evaluate(async () => {
      const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
      const { draw } = await collection();
      const cards = Array.from({ length: 30 }, (_, place) => String(place + 1));
      draw(cards);
      // Lets the first drawing of the thirty cards come to an end, so that the first click isn't
      // timed along with it.
      await pause(5000);
      const times: number[] = [];
      // Every card is clicked just once, which gives thirty independent times for the median.
      for (const card of cards) {
        const button = document.querySelector<HTMLElement>(`#card-${card}`)!;
        const start = performance.now();
        button.click();
        // A timer that is started in a frame's callback fires after the frame has been drawn.
        await new Promise<void>((resolve) =>
          requestAnimationFrame(() => void pause(0).then(() => resolve())),
        );
        times.push(performance.now() - start);
        // Checked after the clock has stopped. One click makes 2 only if the card had one copy, so
        // any other text means that the change wasn't drawn in time or the collection was filled
        // differently.
        if (button.textContent !== '2')
          throw new Error(`${button.textContent} copies are drawn instead of 2`);
        // Keeps work that follows one click out of the time of the next.
        await pause(500);
      }
      return times;
    });
    const plain = await plainFrames(page);
    await page.context().close();
    return { measured: median(times), against: 2 * plain.time };
  },
};

export const listValues: Row = {
  name: 'The value of 20,000 copies',
  against: 'grouping them, without prices',
  unit: 'ms',
  // All prices have to be sent to the page, which takes longer than grouping them in the worker.
  good: 6,
  async measure(bench) {
    const page = await collectorsPage(bench);
    const found = await page.evaluate(async () => {
      const { db, joins } = await collection();
      // Goes the whole way that a caller in the page would go, from the query to the finished sum
      // over all lists.
      const value = async () => (await joins.fetchUserListValues('all')).get(joins.ALL_LISTS)!.totalValue;
      // Turns down NaN as well as 0. This call isn't among the timed ones, so the cost of a first
      // query stays out of the figures.
      if (!((await value()) > 0)) throw new Error('The collection is worth nothing');
      const reader = await db.getUserDataReader();
      // Joins the price tables and groups the copies, but sends back a single number, so the
      // transfer of the groups isn't part of this time.
      const count = () =>
        reader.first(`SELECT COUNT(*) FROM (
          SELECT SUM(ci.quantity), i.id, vs.tcgp_market, vv.tcgp_market FROM main.collection_items ci
          LEFT JOIN cat.items i ON i.id = ci.item_id LEFT JOIN cat.values_summary vs ON vs.item_id = ci.item_id
          LEFT JOIN cat.values_variants vv ON vv.item_id = ci.item_id AND vv.variant_code = ci.variant
          GROUP BY ci.item_id, ci.variant, ci.condition, ci.custom_value, ci.grading_company)`);
      // Runs the work nine times in a row. The median is then the fifth of the sorted times, which
      // a few slow runs can't move far.
      const timed = async (work: () => Promise<unknown>) => {
        const times: number[] = [];
        for (let round = 0; round < 9; round++) {
          const start = performance.now();
          await work();
          times.push(performance.now() - start);
        }
        return times;
      };
      return { value: await timed(value), count: await timed(count) };
    });
    await page.context().close();
    return { measured: median(found.value), against: median(found.count) };
  },
};
