/*
 * Runs the same update on two databases with the same 20,000 rows, one opened as resident and one
 * as temporary, and compares the mean times. Both are filled by the same script before the first
 * update is timed.
 */
import { phonePage, type Row } from './row';

export const row: Row = {
  name: 'A synchronous write that is kept',
  against: 'the same statement, not kept',
  unit: 'ms',
  // A write then still takes less than a millisecond on a phone, so a frame has room for many.
  good: 9.5,
  async measure(bench) {
    const { page } = await phonePage(bench);
    await page.goto(`${bench.address}/e2e/page/`);
    const found = await page.evaluate(async () => {
      const sqlite = await platform<typeof import('@platform/sqlite')>('sqlite');
      const fill = (database: import('@platform/sqlite').ResidentDatabase) =>
        database.script(`
          CREATE TABLE IF NOT EXISTS copies (id INTEGER PRIMARY KEY, item INTEGER, quantity INTEGER, notes TEXT);
          WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 20000)
          INSERT INTO copies SELECT i, i * 7, 1, 'copy ' || i FROM n;`);
      await sqlite.prepareResident('bench.db');
      const kept = sqlite.openResident('bench.db', {
        setUp: fill,
        onTrouble: (error) => console.error(error),
      });
      const loose = await sqlite.openTemporary();
      fill(loose);

      // Nothing is awaited between the two readings, so a time covers just the call itself and no
      // other task of the page.
      const timed = (database: typeof kept, id: number) => {
        const start = performance.now();
        database.run('UPDATE copies SET quantity = quantity + 1 WHERE id = ?', [id]);
        return performance.now() - start;
      };
      const times = { measured: 0, against: 0 };
      for (let round = 1; round <= 1000; round++) {
        // Round and row number are the same, so rows 1 to 1000 are each updated once in either
        // database.
        times.measured += timed(kept, round);
        times.against += timed(loose, round);
        // Pauses, since users add copies one by one and not a thousand at once.
        if (round % 10 === 0) await new Promise((resolve) => setTimeout(resolve));
      }
      // Stands after the loop, so waiting here adds nothing to the measured times.
      await kept.saved();
      // The sums become means over the 1000 rounds, so a few slow writes count as well, which a
      // median would hide.
      return { measured: times.measured / 1000, against: times.against / 1000 };
    });
    await page.context().close();
    return found;
  },
};
