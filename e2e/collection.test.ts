// The user's collection in a real browser: seen at once, kept whatever happens, and shown to nobody else.
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { launch, PHONE } from './browser';

let browser: Browser;

beforeAll(async () => {
  browser = await launch();
});

afterAll(() => browser.close());

/**
 * Each phone has a context of its own and so its own storage. The tests close the context, not
 * just the page, to get rid of both.
 */
async function newPhone(): Promise<Page> {
  const page = await (await browser.newContext(PHONE)).newPage();
  await page.goto(`${inject('address')}/e2e/page/`);
  return page;
}

/** Two lists of the user "ann", with one copy of card 5 in the first and many cards in the second. */
const fill = (page: Page) =>
  page.evaluate(async () => {
    const { signIn, writes } = await collection();
    const list = { description: '', image: '', isPrivate: true, createdAt: 1, updatedAt: 1 };
    const row = (item: number) => ({
      clientId: crypto.randomUUID(),
      itemId: String(item),
      variant: 'n',
      condition: null,
      quantity: 1,
    });
    // The user is set before the lists are created, so that they are written as ann's. signIn
    // comes last, when everything is in place.
    writes.setSyncUser('ann', null);
    writes.createList({ id: '1', name: 'Binder', ...list }, [row(5)]);
    // The items run from 1 to 3000, so card 5 is in this list too and ann has 2 copies of it. The
    // many rows also spread over enough pages of the file for the damage test.
    writes.createList(
      { id: '2', name: 'Box', ...list },
      Array.from({ length: 3000 }, (_, item) => row(item + 1)),
    );
    signIn('ann');
  });

const textOf = (page: Page, id: string) => page.locator(`#${id}`).textContent();

test('an added copy shows at once, only where it matters, and is there after a reload', async () => {
  const page = await newPhone();
  await fill(page);
  await page.evaluate(async () => {
    const { getWriterDb } = await catalog<typeof import('@app/lib/catalog/db')>('db');
    const writer = await getWriterDb();
    // Only card 5 gets a price. That is why the Box, with 3000 copies, is worth just 4.
    await writer.script(`INSERT INTO items (id, category_id, name, variants) VALUES (5, 3, 'Card', '["n"]');
      INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (5, 'n', 4)`);
    (await collection()).draw(['5']);
  });
  await page.waitForSelector('text=Binder: 1 copies of 1 cards, worth 4');
  await page.waitForSelector('text=Box: 3000 copies of 3000 cards, worth 4');

  const seen = await page.evaluate(async () => {
    const box = document.querySelector<HTMLElement>('#list-2')!;
    // The mark changes when the list is drawn, so comparing it before and after shows whether the
    // Box was drawn again for a change in the Binder.
    const before = box.dataset.drawn;
    const card = document.querySelector<HTMLElement>('#card-5')!;
    card.click();
    // Gives way for a single microtask. The new count must be there by then, without a timer, a
    // frame or an answer from the database.
    await null;
    return { count: card.textContent, boxDrawnAgain: box.dataset.drawn !== before };
  });
  // One copy in the Binder, one in the Box and the added one make 3. The value of the Binder, 2
  // times 4, may follow later, so the next line waits for it.
  expect(seen).toEqual({ count: '3', boxDrawnAgain: false });
  await page.waitForSelector('text=Binder: 2 copies of 1 cards, worth 8');

  await page.reload();
  await page.evaluate(async () => {
    const { draw, signIn } = await collection();
    signIn('ann');
    draw();
  });
  // Leaves out the worth, which depends on the catalogue. The copies are what must have survived a
  // reload right after the tap.
  expect(await textOf(page, 'list-1')).toMatch('Binder: 2 copies');
  await page.context().close();
});

test('nobody sees what another user left on the device', async () => {
  const page = await newPhone();
  await fill(page);
  await page.evaluate(async () => (await collection()).draw(['5']));
  await page.waitForSelector('#list-1');
  const listsOf = (user: string | null) =>
    page.evaluate(async (user) => {
      (await collection()).signIn(user);
      // Waits for a frame, so that the new user's screen has been drawn before it is read.
      await new Promise(requestAnimationFrame);
      return [document.querySelectorAll('p').length, document.querySelector('#card-5')!.textContent];
    }, user);
  expect(await listsOf('bob')).toEqual([0, '0']);
  expect(await listsOf(null)).toEqual([0, '0']);
  // Ann's two lists and two copies come back, so the others saw nothing because it was hidden from
  // them, not because it was deleted.
  expect(await listsOf('ann')).toEqual([2, '2']);
  await page.context().close();
});

test('a damaged file gives way to a new one with all that could be read', async () => {
  const page = await newPhone();
  await fill(page);
  const place = await page.evaluate(async () => {
    const { db } = await collection();
    // The write has to be in the file before its pages are looked up, or the places found could
    // still change.
    await db.writerDb().saved();
    const reader = await db.getUserDataReader();
    // dbstat lists the pages of the file. OFFSET 9 takes the tenth leaf of the table, which holds
    // nothing but rows, so the damage costs some copies and leaves the structure above them whole.
    return reader.first<{ start: number; size: number }>(
      `SELECT pgoffset AS start, pgsize AS size FROM dbstat WHERE name = 'collection_items' AND pagetype = 'leaf'
       ORDER BY path LIMIT 1 OFFSET 9`,
    );
  });
  await page.reload();
  // Renames start to at, since start is used below for the first bytes of the file. With the
  // header in front, a page at 40960 in the database lies at 45056 in the file.
  await page.evaluate(async ({ start: at, size }) => {
    const root = await navigator.storage.getDirectory();
    const files = await (await root.getDirectoryHandle('.databases')).getDirectoryHandle('.opaque');
    for await (const file of files.values()) {
      if (!(file instanceof FileSystemFileHandle)) continue;
      const start = await (await file.getFile()).slice(0, 512).text();
      if (!start.startsWith('/userdata.db\0')) continue;
      const stream = await file.createWritable({ keepExistingData: true });
      // The browser's driver has a header of its own before the database.
      await stream.write({ type: 'write', position: 4096 + at, data: new Uint8Array(size).fill(7) });
      await stream.close();
    }
  }, place!);
  // The first call after the damage is also the one that meets it. It waits until everything is
  // saved before counting, so that the reload later on finds the rescued rows.
  const rows = () =>
    page.evaluate(async () => {
      const { db, reads } = await collection();
      await db.writerDb().saved();
      const { n } = db.writerDb().first<{ n: number }>('SELECT COUNT(*) AS n FROM collection_items')!;
      return { n, user: reads.getSyncState().userId, list: reads.getList('2')?.name };
    });
  const found = await rows();
  expect(found).toMatchObject({ user: 'ann', list: 'Box' });
  // There were 3001 rows, 3000 in the Box and 1 in the Binder. Fewer than that proves that the
  // damage hit, and more than 2500 that little beyond the broken page was lost.
  expect(found.n).toBeGreaterThan(2500);
  expect(found.n).toBeLessThan(3001);
  await page.reload();
  // The same answer after another reload shows that the rescued rows are in the new file and not
  // just in memory.
  expect(await rows()).toEqual(found);
  await page.context().close();
});
