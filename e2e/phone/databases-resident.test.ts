// The database in the page's memory: whatever a write returned from is there again, however the page or the browser
// ended.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject, test } from 'vitest';
import { crashBrowser, launchWithProfile } from '../support/browser';

type Sqlite = typeof import('@platform/sqlite');

declare global {
  // A callback given to evaluate runs in the page and sees nothing of the test's own scope. The
  // database therefore stands on the page's global object, where a later evaluate finds it again
  // until the page navigates or ends.
  var cards: import('@platform/sqlite').ResidentDatabase;
  var troubles: string[];
}

/**
 * One profile serves the whole file, so a database outlives its page and even its browser. What
 * keeps the tests apart is that each uses a database name of its own.
 */
let folder: string;
let browser: BrowserContext;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-resident-'));
  browser = await launchWithProfile(folder);
});

// A page that a failed test left open would keep the files from the next.
afterEach(async () => {
  // The oldest page in the list is spared, so that the browser keeps a page between tests.
  for (const page of browser.pages().slice(1)) await page.close();
});

afterAll(async () => {
  // The browser goes first, because it still has files of the profile open while it runs.
  await browser.close();
  await rm(folder, { recursive: true, force: true });
});

const SCHEMA = 'CREATE TABLE IF NOT EXISTS cards (id INTEGER PRIMARY KEY, name TEXT)';
/**
 * Works on a new file as well as on one that already has the table. ALTER TABLE would fail on a
 * second run, as the column would exist by then, and the UPDATE would overwrite notes written
 * since. The version, set last, is what lets setUp skip the script the next time.
 */
const NEWER = `${SCHEMA};
  ALTER TABLE cards ADD COLUMN note TEXT;
  UPDATE cards SET note = 'migrated';
  PRAGMA user_version = 2`;

interface Circumstances {
  schema?: string;
  /**
   * Gives the worker a query without end, so that it doesn't get to save what the page writes
   * afterwards. What such a page leaves behind must then survive by other means than the file.
   */
  workerHangs?: boolean;
  /**
   * For a test that has to prepare the page before anything is loaded in it.
   */
  page?: Page;
}

/** A page with the database open, a new one unless it is given. */
async function live(
  name: string,
  { schema = SCHEMA, workerHangs = false, page: given }: Circumstances = {},
): Promise<Page> {
  const page = given ?? (await browser.newPage());
  await page.goto(`${inject('address')}/e2e/page/`);
  await page.evaluate(
    async ({ name, schema, workerHangs }) => {
      const { openDatabase, openResident, prepareResident } = await platform<Sqlite>('sqlite');
      // Has to be awaited before openResident, which returns its database at once and so has no
      // chance to wait for anything. It also comes before the endless query, while the worker is
      // still free.
      await prepareResident(name);
      if (workerHangs) {
        const busy = await openDatabase('busy.db');
        // Each step of the recursion adds another 1, and UNION ALL drops no duplicates, so the
        // count never comes to an end. Its promise never settles either, hence no await. The
        // connection is awaited above, so the query is all that is left to send.
        void busy.first('WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT 1 FROM n) SELECT count(*) FROM n');
      }
      // Must exist before the database is opened, since onTrouble appends to it.
      globalThis.troubles = [];
      globalThis.cards = openResident(name, {
        setUp(database) {
          const { user_version } = database.first<{ user_version: number }>('PRAGMA user_version')!;
          if (user_version < 2) database.script(schema);
        },
        onTrouble: (error) => troubles.push(String(error)),
      });
    },
    { name, schema, workerHangs },
  );
  return page;
}

/** Crashes the page right after the writes. */
async function writeAndDie(page: Page, ...writes: string[]): Promise<void> {
  // The writes follow each other in one synchronous run and nobody calls saved(), so a write has
  // only its own return as a promise that it will last.
  await page.evaluate((writes) => writes.forEach((sql) => cards.run(sql)), writes);
  // Listening starts before the command is sent, or the event could pass unnoticed.
  const crashed = page.waitForEvent('crash');
  const session = await browser.newCDPSession(page);
  // The page may die before it answers, so the command isn't awaited. The empty catch keeps its
  // failure from surfacing as an unhandled rejection.
  session.send('Page.crash').catch(() => {});
  await crashed;
  await page.close();
}

/** The page's rows, once the file holds the same. */
async function safe(page: Page, name: string): Promise<unknown[]> {
  const [here, there, waiting] = await page.evaluate(async (name) => {
    await cards.saved();
    const { openDatabase } = await platform<Sqlite>('sqlite');
    // A connection of its own reads the file, not the memory, so the two results can be compared.
    // Without ORDER BY in the query, equal rows could still come in a different order.
    const copy = await openDatabase(name, { readOnly: true });
    const all = 'SELECT * FROM cards ORDER BY id';
    // Keys in localStorage that begin with the database's name are changes not yet in the file.
    // Once saved() has resolved, none may be left.
    const waiting = Object.keys(localStorage).filter((key) => key.startsWith(name));
    return [cards.all(all), await copy.all(all), waiting];
  }, name);
  expect(there).toEqual(here);
  expect(waiting).toEqual([]);
  // Frees the files for the next page, so a caller can't use this page any more.
  await page.close();
  return here!;
}

test('a page that dies right after a write, and again while that is recovered, loses nothing', async () => {
  // Row 1 gets into the file the regular way. The next page changes it and adds row 2, but dies
  // with a hanging worker, so both changes exist only outside the file. The third page has to take
  // them over, adds row 3 and dies in the same state. The last one, with a free worker, must end
  // up with all three. The accented and the Chinese letter show that text comes through the
  // journal unchanged.
  const first = await live('write.db');
  await first.evaluate(async () => {
    cards.run("INSERT INTO cards VALUES (1, 'saved')");
    await cards.saved();
  });
  await first.close();
  await writeAndDie(
    await live('write.db', { workerHangs: true }),
    "INSERT INTO cards VALUES (2, 'journalled é 漢')",
    "UPDATE cards SET name = 'changed' WHERE id = 1",
  );
  await writeAndDie(await live('write.db', { workerHangs: true }), "INSERT INTO cards VALUES (3, 'after')");
  expect(await safe(await live('write.db'), 'write.db')).toEqual([
    { id: 1, name: 'changed' },
    { id: 2, name: 'journalled é 漢' },
    { id: 3, name: 'after' },
  ]);
});

test('rows that exchange their unique values are patched like any others', async () => {
  const unique = { schema: 'CREATE TABLE IF NOT EXISTS cards (id INTEGER PRIMARY KEY, place UNIQUE)' };
  const first = await live('places.db', unique);
  await first.evaluate(async () => {
    cards.run('INSERT INTO cards VALUES (1, 1), (2, 2), (3, 3)');
    await cards.saved();
  });
  await first.close();
  // Turns the places 1, 2, 3 into 2, 3, 1. SQLite checks UNIQUE row by row, so going there
  // directly would fail when row 1 takes the 2 that row 2 still has. The first statement makes
  // room with -1, -2, -3; the second computes, for row 3, 3 % 3 + 1 = 1.
  const turn = ['UPDATE cards SET place = -place', 'UPDATE cards SET place = -place % 3 + 1'];
  const hanging = await live('places.db', { ...unique, workerHangs: true });
  // In one transaction, so what has to be carried over is the exchange as a whole. Whoever applies
  // it row by row meets the same conflict that the detour over negative numbers avoids here.
  await hanging.evaluate((turn) => cards.transaction(() => turn.forEach((sql) => cards.run(sql))), turn);
  await hanging.close();
  const next = await live('places.db', unique);
  // Read before the rows are compared, because a failed recovery could be made good by a later
  // full save and would show only here.
  expect(await next.evaluate(() => troubles)).toEqual([]);
  expect(await safe(next, 'places.db')).toEqual([
    { id: 1, place: 2 },
    { id: 2, place: 3 },
    { id: 3, place: 1 },
  ]);
});

test('a page that dies after a migration keeps what was written before and since', async () => {
  await writeAndDie(await live('migration.db'), "INSERT INTO cards VALUES (1, 'before')");
  const newer = { schema: NEWER, workerHangs: true };
  // The insert has three values, so it works only after the migration has added the column. Were
  // the migration repeated on the next page, its UPDATE would turn 'mine' back into 'migrated';
  // the final rows would show that.
  await writeAndDie(await live('migration.db', newer), "INSERT INTO cards VALUES (2, 'since', 'mine')");
  await writeAndDie(await live('migration.db', newer), "UPDATE cards SET note = 'mine too' WHERE id = 1");
  expect(await safe(await live('migration.db', { schema: NEWER }), 'migration.db')).toEqual([
    { id: 1, name: 'before', note: 'mine too' },
    { id: 2, name: 'since', note: 'mine' },
  ]);
});

/** For a worker that can't open its files: resolves at its next attempt. */
const untilRefused = () =>
  new Promise<void>((resolve) => {
    const files = FileSystemFileHandle.prototype as unknown as Record<
      'createSyncAccessHandle',
      () => Promise<unknown>
    >;
    // Runs inside the worker, so it can use nothing from this file. The original is called on the
    // same handle and its error is thrown on, so the worker notices no difference. A successful
    // attempt resolves nothing, and later refusals no longer matter.
    const open = files.createSyncAccessHandle;
    files.createSyncAccessHandle = function () {
      return open.call(this).catch((error: unknown) => {
        resolve();
        throw error;
      });
    };
  });

test('a page that finds the files still held waits for them, and they are whole', async () => {
  const old = await live('held.db');
  await old.evaluate(async () => {
    cards.run("INSERT INTO cards VALUES (1, 'one')");
    await cards.saved();
  });
  // Both waits begin before their result is needed: the page event must be listened for before
  // live() opens the page, and live() can't be awaited here, as it finishes only once the old page
  // has let go of the files.
  const coming = browser.waitForEvent('page');
  const opening = live('held.db');
  const worker = await (await coming).waitForEvent('worker');
  // Only after a refused attempt does the old page close. Otherwise the new one might find the
  // files free at once, and the test would pass without any waiting.
  await worker.evaluate(untilRefused);
  await old.close();
  expect(await safe(await opening, 'held.db')).toEqual([{ id: 1, name: 'one' }]);
});

test('a browser killed once the worker has confirmed has everything', async () => {
  const page = await live('killed.db');
  await page.evaluate(async () => {
    cards.transaction(() => {
      for (let id = 1; id <= 3; id++) cards.run('INSERT INTO cards VALUES (?, ?)', [id, `Card ${id}`]);
    });
    await cards.saved();
  });
  await crashBrowser(browser);
  // The same folder, so the new browser finds the files of the killed one. The shared variable is
  // replaced too, because the hooks and the later tests go on with it.
  browser = await launchWithProfile(folder);
  expect(await safe(await live('killed.db'), 'killed.db')).toEqual(
    [1, 2, 3].map((id) => ({ id, name: `Card ${id}` })),
  );
});

test('a failed transaction changes nothing and leaves nothing to save', async () => {
  const page = await live('failed.db', { workerHangs: true });
  const seen = await page.evaluate(() => {
    // Pages of one origin share localStorage, so only the difference counts. With the worker
    // hanging, an entry left by the transaction would still be there when the keys are counted
    // again.
    const before = Object.keys(localStorage);
    let error = '';
    try {
      cards.transaction(() => {
        cards.run("INSERT INTO cards VALUES (1, 'one')");
        // Repeats the primary key and throws, which has to undo the first insert as well: no row
        // and no new key remain.
        cards.run("INSERT INTO cards VALUES (1, 'another')");
      });
    } catch (caught) {
      error = String(caught);
    }
    return {
      error,
      rows: cards.all('SELECT * FROM cards'),
      more: Object.keys(localStorage).length - before.length,
    };
  });
  expect(seen).toEqual({
    error: 'SqliteError: SQLITE_CONSTRAINT_PRIMARYKEY: UNIQUE constraint failed: cards.id',
    rows: [],
    more: 0,
  });
  await page.close();
});

test('a file that the worker fails to check opens all the same', async () => {
  const first = await live('unchecked.db');
  await first.evaluate(async () => {
    cards.run("INSERT INTO cards VALUES (1, 'kept')");
    await cards.saved();
  });
  await first.close();
  const page = await browser.newPage();
  // An init script runs before the page's own scripts, so the replacement is in place before a
  // worker gets its first message. That is why the page is made here and handed to live().
  await page.addInitScript(() => {
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (this: Worker, question: { call: string }, options?: object) {
      // No connection has this number, so the answer is a failure.
      const fails = { ...question, call: 'close', details: [0] };
      // Only the question 'verify' is exchanged. The copy keeps its other fields, so the failure
      // comes back as the answer to that very question, and all other messages pass as they are.
      postMessage.call(this, question.call === 'verify' ? fails : question, options);
    };
  });
  expect(await safe(await live('unchecked.db', { page }), 'unchecked.db')).toEqual([{ id: 1, name: 'kept' }]);
});

test('when the durable copy has gone astray, it is replaced as a whole', async () => {
  const page = await live('astray.db');
  await page.evaluate(async () => {
    cards.script("INSERT INTO cards VALUES (1, 'one'), (2, 'two')");
    await cards.saved();
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const copy = await openDatabase('astray.db');
    // Empties the file behind the resident database's back, while its memory still has both rows.
    // The update that follows finds no row 1 in the file to change. Row 2 hasn't been touched
    // since, so it can return only if the whole content is written again.
    await copy.run('DELETE FROM cards');
    cards.run("UPDATE cards SET name = 'changed' WHERE id = 1");
  });
  expect(await safe(page, 'astray.db')).toEqual([
    { id: 1, name: 'changed' },
    { id: 2, name: 'two' },
  ]);
});

test('changes that go on keep nobody waiting for earlier ones, and arrive as well', async () => {
  const page = await live('steady.db');
  await page.evaluate(async () => {
    // Adds 5000 rows of 100 random characters, about half a megabyte, so that saving takes a
    // while.
    const insert = () =>
      cards.run(`
        WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 5000)
        INSERT INTO cards (name) SELECT hex(randomblob(50)) FROM n`);
    insert();
    let isSafe = false;
    void cards.saved().then(() => (isSafe = true));
    // Writes go on until the first saved() resolves. If that promise also waited for later
    // changes, the loop would feed it for ever and the test would time out. The timeout between
    // two rounds lets the worker's messages in.
    for (; !isSafe; await new Promise((resolve) => setTimeout(resolve))) insert();
  });
  await safe(page, 'steady.db');
});

test('what was too large for the journal breaks it off, and nothing old comes back later', async () => {
  // The second row is a text of 12,000,000 characters, more than localStorage takes. The third
  // would fit again, but rests on a state that was lost with the second, so it must not return
  // without it. Of this page only row 1 remains.
  await writeAndDie(
    await live('gap.db', { workerHangs: true }),
    "INSERT INTO cards VALUES (1, 'first')",
    'INSERT INTO cards VALUES (2, hex(zeroblob(6000000)))',
    "INSERT INTO cards VALUES (3, 'old')",
  );
  // Row 4 is journalled after the gap. The next page must take over this one without bringing row
  // 3 along.
  await writeAndDie(await live('gap.db', { workerHangs: true }), "INSERT INTO cards VALUES (4, 'new')");
  expect(await safe(await live('gap.db'), 'gap.db')).toEqual([
    { id: 1, name: 'first' },
    { id: 4, name: 'new' },
  ]);
});

test('a damaged file is reported as such, and what takes its place is kept', async () => {
  const page = await live('damaged.db');
  await page.evaluate(() => cards.saved());
  // Ends the page's hold on the file, which is about to be overwritten.
  await page.reload();
  const seen = await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    const files = await (await root.getDirectoryHandle('.databases')).getDirectoryHandle('.opaque');
    for await (const file of files.values()) {
      if (!(file instanceof FileSystemFileHandle)) continue;
      const start = await (await file.getFile()).slice(0, 512).text();
      // The database's path stands at the start of its file. The closing zero is part of the
      // comparison, so that a longer name with the same beginning doesn't match.
      if (!start.startsWith('/damaged.db\0')) continue;
      // Without keepExistingData the stream would begin with an empty file, and the name at its
      // start would be lost along with the rest. The change reaches the file when the stream is
      // closed.
      const stream = await file.createWritable({ keepExistingData: true });
      await stream.write({ type: 'write', position: 4096, data: new Uint8Array(4096).fill(7) });
      await stream.close();
    }
    const { discardResident, openResident, prepareResident } = await platform<Sqlite>('sqlite');
    await prepareResident('damaged.db');
    const open = () =>
      openResident('damaged.db', {
        setUp: (database) =>
          database.script('CREATE TABLE IF NOT EXISTS cards (id INTEGER PRIMARY KEY, name)'),
        onTrouble: (error) => troubles.push(String(error)),
      });
    let failure: unknown;
    try {
      open();
    } catch (error) {
      // Only these two plain values are taken from the error, since the result has to be
      // serialised on its way back to the test.
      const { message, damaged } = error as import('@platform/sqlite').SqliteError;
      failure = { message, damaged };
    }
    // The same open() that just threw succeeds after this, with setUp creating the table anew. The
    // row written then has to reach the file.
    discardResident('damaged.db');
    globalThis.cards = open();
    cards.run("INSERT INTO cards VALUES (1, 'new')");
    return failure;
  });
  expect(seen).toEqual({ message: 'SQLITE_NOTADB: file is not a database', damaged: true });
  expect(await safe(page, 'damaged.db')).toEqual([{ id: 1, name: 'new' }]);
});

test('a full device is told at once, and the commits are saved as soon as there is room', async () => {
  const page = await live('full.db');
  await page.evaluate(() => cards.saved());
  const session = await browser.newCDPSession(page);
  const origin = inject('address');
  const { usage } = await session.send('Storage.getUsageAndQuota', { origin });
  // Leaves room for 100,000 bytes, while the row below has a text of 2,000,000 characters. The
  // usage is measured after saved(), when the empty database is already in its file.
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage + 100_000 });
  const seen = await page.evaluate(async () => {
    cards.run('INSERT INTO cards VALUES (1, hex(zeroblob(1000000)))');
    // The same error has to arrive twice, through the rejected promise and through onTrouble,
    // while the row stays readable in memory.
    const error = await cards.saved().catch(String);
    return { error, troubles, rows: cards.all('SELECT id FROM cards') };
  });
  const full = 'StorageFullError: SQLITE_FULL: database or disk is full';
  expect(seen).toEqual({ error: full, troubles: [full], rows: [{ id: 1 }] });

  await session.send('Storage.overrideQuotaForOrigin', { origin });
  // The page is told that it is hidden, as when the user leaves it to delete other files.
  await page.evaluate(async () => {
    document.dispatchEvent(new Event('visibilitychange'));
    const { openDatabase } = await platform<Sqlite>('sqlite');
    const copy = await openDatabase('full.db', { readOnly: true });
    // The second row is written only once the first is in the file. That shows that the event set
    // off the saving, and not the next write.
    while (!(await copy.first('SELECT * FROM cards')))
      await new Promise((resolve) => setTimeout(resolve, 50));
    cards.run("INSERT INTO cards VALUES (2, 'more')");
  });
  // The name of row 1 is left out of the comparison because of its length.
  expect(await safe(page, 'full.db')).toMatchObject([{ id: 1 }, { id: 2, name: 'more' }]);
});
