// The user's collection in a real browser: seen at once, kept whatever happens, and shown to nobody else.
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { phonesForThisFile } from '../support/phones';

const phones = phonesForThisFile();

async function newPhone(): Promise<Page> {
  const page = await phones.open();
  await page.goto(`${inject('address')}/e2e/page/`);
  return page;
}

/** The user "ann" has card 1 in the first list and 3000 others in the second. */
const fill = (page: Page) => page.evaluate(async () => (await collection()).fill('ann', 1, 3000));

const textOf = (page: Page, id: string) => page.locator(`#${id}`).textContent();

test('an added copy shows at once, only where it matters, and is there after a reload', async () => {
  const page = await newPhone();
  await fill(page);
  // Only card 1 gets a row and a price in the catalogue. One copy at 4 makes the first list worth
  // 4, while the 3000 cards of the second have no price and count as 0.
  await page.evaluate(async () => {
    const { getWriterDb } = await catalog<typeof import('@app/lib/catalog/db')>('db');
    const writer = await getWriterDb();
    await writer.script(`INSERT INTO items (id, category_id, name, variants) VALUES (1, 3, 'Card', '["n"]');
      INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 4)`);
    (await collection()).draw(['1']);
  });
  await page.waitForSelector('text=List 1: 1 copies of 1 cards, worth 4');
  await page.waitForSelector('text=List 2: 3000 copies of 3000 cards, worth 0');

  // `await null` gives way only to microtasks, not to a timer or a frame, so the count must have
  // changed practically within the click. The `data-drawn` mark of list 2 must stay the same: a
  // change in one list may not redraw the other.
  const seen = await page.evaluate(async () => {
    const other = document.querySelector<HTMLElement>('#list-2')!;
    const before = other.dataset.drawn;
    const card = document.querySelector<HTMLElement>('#card-1')!;
    card.click();
    await null;
    return { count: card.textContent, otherDrawnAgain: other.dataset.drawn !== before };
  });
  expect(seen).toEqual({ count: '2', otherDrawnAgain: false });
  await page.waitForSelector('text=List 1: 2 copies of 1 cards, worth 8');

  // Nothing waits for the copy to be saved before this reload, and the new page has to be told
  // again who is signed in before it draws.
  await page.reload();
  await page.evaluate(async () => {
    const { draw, signIn } = await collection();
    signIn('ann');
    draw();
  });
  expect(await textOf(page, 'list-1')).toMatch('List 1: 2 copies');
  await page.context().close();
});

test('nobody sees what another user left on the device', async () => {
  const page = await newPhone();
  await fill(page);
  await page.evaluate(async () => (await collection()).draw(['1']));
  await page.waitForSelector('#list-1');
  // Changes the user, lets one animation frame pass so that the page can redraw, and returns the
  // number of lists on it with the count shown for card 1.
  const listsOf = (user: string | null) =>
    page.evaluate(async (user) => {
      (await collection()).signIn(user);
      await new Promise(requestAnimationFrame);
      return [document.querySelectorAll('p').length, document.querySelector('#card-1')!.textContent];
    }, user);
  expect(await listsOf('bob')).toEqual([0, '0']);
  expect(await listsOf(null)).toEqual([0, '0']);
  // Ann comes back last to show that her rows were only hidden from the others, not deleted: both
  // lists and her one copy return.
  expect(await listsOf('ann')).toEqual([2, '1']);
  await page.context().close();
});

test('a damaged file gives way to a new one with all that could be read', async () => {
  const page = await newPhone();
  await fill(page);
  // Asks SQLite where the tenth leaf page of `collection_items` lies in the file; OFFSET 9 skips
  // the first nine. A leaf holds rows, so overwriting it destroys some of them but leaves the
  // table's other pages readable.
  const place = await page.evaluate(async () => {
    const { db } = await collection();
    await db.writerDb().saved();
    const reader = await db.getUserDataReader();
    return reader.first<{ start: number; size: number }>(
      `SELECT pgoffset AS start, pgsize AS size FROM dbstat WHERE name = 'collection_items' AND pagetype = 'leaf'
       ORDER BY path LIMIT 1 OFFSET 9`,
    );
  });
  // The reload lets go of the database file. It isn't opened again until `rows` calls
  // `collection()`, so the damage can be written in between.
  await page.reload();
  await page.evaluate(async ({ start: at, size }) => {
    const root = await navigator.storage.getDirectory();
    const files = await (await root.getDirectoryHandle('.databases')).getDirectoryHandle('.opaque');
    for await (const file of files.values()) {
      if (!(file instanceof FileSystemFileHandle)) continue;
      const start = await (await file.getFile()).slice(0, 512).text();
      // The file is recognised by the path at its start. The zero byte ends that path, so a file
      // whose path merely begins the same way, such as a journal, is skipped.
      if (!start.startsWith('/userdata.db\0')) continue;
      // Without `keepExistingData` the file would start out empty, and everything but the damaged
      // page would be gone too.
      const stream = await file.createWritable({ keepExistingData: true });
      // SQLite's driver for browsers keeps a header of 4096 bytes before the database.
      await stream.write({ type: 'write', position: 4096 + at, data: new Uint8Array(size).fill(7) });
      // What was written reaches the file only when the stream is closed.
      await stream.close();
    }
  }, place!);
  const rows = () =>
    page.evaluate(async () => {
      const { db, reads } = await collection();
      await db.writerDb().saved();
      const { n } = db.writerDb().first<{ n: number }>('SELECT COUNT(*) AS n FROM collection_items')!;
      return { n, user: reads.getSyncState().userId, list: reads.getList('2')?.name };
    });
  const found = await rows();
  expect(found).toMatchObject({ user: 'ann', list: 'List 2' });
  expect(found.n).toBeGreaterThan(2500);
  // There were 3001 rows, so fewer proves that the damage took effect, while the bound above
  // allows at most 500 to be lost.
  expect(found.n).toBeLessThan(3001);
  await page.reload();
  // After another reload the same rows must be found: the rescued data has itself been saved.
  expect(await rows()).toEqual(found);
  await page.context().close();
});
