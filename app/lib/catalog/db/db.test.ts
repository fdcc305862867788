import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import type { Connection } from '@platform/sqlite';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));

// The module is loaded anew for each test, since it remembers things such as that it has repaired once.
let db: typeof import('.');
let status: typeof import('../status');
beforeEach(async () => {
  vi.resetModules();
  db = await import('.');
  // Imported after the reset as well, so that the tests and the database code share one instance
  // of the status.
  status = await import('../status');
  // The category counts as installed before any file exists. The first opening by `getWriterDb`
  // therefore finds its tables lost and forgets the install, which is why some tests mark it
  // again.
  status.markBootstrapped(3, 6);
  // Vitest runs the returned function after the test, so the next one starts without a file.
  return () => db.deleteCatalogDb();
});

/** Lets a table begin beyond the end of the file. */
const damage = (writer: Connection) =>
  writer.script(`
    PRAGMA writable_schema = ON;
    UPDATE sqlite_schema SET rootpage = 9999 WHERE name = 'items';
    PRAGMA writable_schema = RESET;`);

const failureOf = (work: Promise<unknown>) =>
  work.then(
    () => undefined,
    (error: unknown) => error,
  );

test('a damaged catalogue is deleted once, and its categories are downloaded again', async () => {
  const writer = await db.getWriterDb();
  const repaired = vi.fn();
  db.onCatalogRepaired(repaired);
  await damage(writer);
  const failure = await failureOf(writer.all('SELECT * FROM items'));
  expect(db.isCatalogCorruption(failure)).toBe(true);

  // Several failures may tell of it, each in its own time.
  const first = db.recoverCorruptCatalog(failure);
  await Promise.resolve();
  // Both failures may pass the first look in `claimRepair`. The one that claims the repair sets
  // `repairableFrom` to Infinity, and the second look after the check turns the other away.
  await Promise.all([first, db.recoverCorruptCatalog(failure)]);
  expect(repaired).toHaveBeenCalledOnce();
  expect(db.getCatalogGeneration()).toBe(1);
  expect(status.isCategoryReady(3)).toBe(false);
  const next = await db.getReaderDb();
  expect(await next.all('SELECT * FROM items')).toEqual([]);

  await damage(next);
  // The one repair is spent, so the file stays as it is; another deletion would raise the
  // generation to 2.
  await db.recoverCorruptCatalog(await failureOf(next.all('SELECT * FROM items')));
  expect(db.getCatalogGeneration()).toBe(1);
});

test('an installed catalogue without its tables is downloaded again, whenever that is found', async () => {
  const repaired = vi.fn();
  db.onCatalogRepaired(repaired);
  const writer = await db.getWriterDb();
  // The opening itself noticed the loss and made the tables, without going through `claimRepair`.
  // That leaves `repairableFrom` at 0, so the table dropped next can be repaired at once.
  expect([repaired.mock.calls.length, status.isCategoryReady(3)]).toEqual([1, false]);

  status.markBootstrapped(3, 6);
  await writer.script('DROP TABLE items');
  const reader = await db.getReaderDb();
  await db.recoverCorruptCatalog(await failureOf(reader.all('SELECT * FROM items')));
  expect([repaired.mock.calls.length, status.isCategoryReady(3)]).toEqual([2, false]);
  expect(await (await db.getReaderDb()).all('SELECT * FROM items')).toEqual([]);
});

test('a healthy catalogue outlives every error that only sounds like damage', async () => {
  const { SqliteError } = await import('@platform/sqlite');
  const writer = await db.getWriterDb();
  status.markBootstrapped(3, 6);
  await writer.run("INSERT INTO items (id, category_id, name) VALUES (1, 3, 'Squirtle')");
  const errors = [
    new Error('The server answered: malformed request, not a database'),
    new SqliteError('SQLITE_ERROR: malformed JSON', 1),
    new SqliteError('SQLITE_ERROR: no such table: items', 1),
    new SqliteError('SQLITE_BUSY: database is locked', 5),
    // The file that a download brought may be damaged as well.
    new SqliteError('SQLITE_CORRUPT: database disk image is malformed', 11),
    new SqliteError('SQLITE_NOTADB: file is not a database', 26),
  ];
  // The made-up loss of `items` gets as far as the check of the real file, which finds it sound.
  // That result holds for a minute, so the later errors of codes 11 and 26 need no second check.
  for (const error of errors) await db.recoverCorruptCatalog(error);
  expect(db.getCatalogGeneration()).toBe(0);
  expect(status.isCategoryReady(3)).toBe(true);
  expect(await writer.first('SELECT name FROM items')).toEqual({ name: 'Squirtle' });
});

test('a catalogue found damaged when it is opened is made anew, and opens', async () => {
  const { openDatabase } = await import('@platform/sqlite');
  const file = await openDatabase('catalog.db');
  await file.script('CREATE TABLE items (id)');
  await damage(file);
  await file.close();
  const reader = await db.getReaderDb();
  // The table made by hand had just an `id`; reading `name_local` proves that the schema was run
  // on a new file.
  expect(await reader.all('SELECT name_local FROM items')).toEqual([]);
  expect(status.isCategoryReady(3)).toBe(false);
});

test('whoever asks while the catalogue is deleted gets the next one', async () => {
  const old = await db.getWriterDb();
  await old.run("INSERT INTO items (id, category_id, name) VALUES (1, 3, 'Squirtle')");
  const told: string[] = [];
  db.onBeforeCatalogClose(() => Promise.reject(new Error('of no consequence')));
  let early: Promise<Connection> | undefined;
  // The listener must not wait for `early`: the closing waits for the listener, while the reader
  // waits for the deletion to end, and neither would finish. It takes itself off the list so that
  // the deletion after the test doesn't call it again.
  const forget = db.onBeforeCatalogClose(() => {
    told.push(`closing ${db.getCatalogGeneration()}`);
    early = db.getReaderDb();
    forget();
  });

  await db.deleteCatalogDb(() => told.push('deleted'));
  expect(told).toEqual(['closing 0', 'deleted']);
  expect(await (await early!).all('SELECT * FROM items')).toEqual([]);
  expect(db.isCatalogResetting()).toBe(false);
});

test('an opening that a close overtakes is begun again, and all who wait share it', async () => {
  // Not awaited, so that the close raises the generation while the writer is still opening. The
  // overtaken opening throws, and `connection` starts over with the new generation, whose one
  // promise serves both callers.
  const asked = [db.getWriterDb(), db.getWriterDb()];
  await db.closeCatalogDb();
  const [one, other] = await Promise.all(asked);
  expect(one).toBe(other);
  expect(one).toBe(await db.getWriterDb());
});

test('writes follow each other, also after one that failed', async () => {
  const order: string[] = [];
  const slow = db.withWriteLock(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5));
    order.push('first');
    throw new Error('no');
  });
  // Asked for while the first write still sleeps; without the lock 'second' would come first.
  const next = db.withWriteLock(async () => order.push('second'));
  await expect(slow).rejects.toThrow('no');
  await next;
  expect(order).toEqual(['first', 'second']);
});
