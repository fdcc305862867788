/*
 * Runs the delta syncs against a test database, with the service replaced by prepared answers.
 * Before each test the tables are refilled with two cards and both cursors set to minute 0. A test
 * then queues pages with serve(), starts a run and compares the stored names, the cursor and the
 * recorded errors. Together the tests pin down when a page is written, when the cursor moves and
 * how a run ends.
 */
import '@app/testing/browser';
import type { CatalogDeltaPage, ValuesDeltaPage } from '@formats/cardData';
import { columnsOf, type ContentRow } from '@formats/catalogSchema';
import { beforeEach, expect, test, vi } from 'vitest';
import { getWriterDb, readSyncState, writeSyncState } from '../../db';
import { getCatalogStatus } from '../../status';
import { fetchWithTimeout } from '../../service/transport';
import { runRepair, syncCatalog, syncValues } from '.';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/testing/sqlite'));
vi.mock('../../service/transport');
// Vitest hoists this call above the declaration of recorded, which works because the array is
// touched only when an error is recorded.
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: (error: Error) => recorded.push(error.message) }));

const recorded: string[] = [];
/**
 * The minute is padded to two digits, so 5 becomes 05 and the texts sort as the times do.
 */
const at = (minute: number) => `2026-12-24T10:${String(minute).padStart(2, '0')}:00.000000+00:00`;
const END = at(59);

/**
 * Every column of the table is present, as null unless given, so a test names only the values it
 * is about.
 */
const rowOf = <Table extends 'items' | 'sets'>(table: Table, values: object) =>
  ({
    ...Object.fromEntries(columnsOf(table).map((column) => [column, null])),
    ...values,
  }) as ContentRow<Table>;
const item = (id: number, name: string, values = {}) =>
  rowOf('items', { id, name, category_id: 3, set_id: 1, variants: ['n'], active: true, ...values });

/**
 * Without arguments this is an empty last page: nothing changed, nothing truncated.
 */
const catalogPage = (page: Partial<CatalogDeltaPage> = {}): CatalogDeltaPage => ({
  sets: [],
  items: [],
  variantTypes: [],
  deletedItems: [],
  truncated: false,
  nextCursor: null,
  ...page,
});
const valuesPage = (page: Partial<ValuesDeltaPage> = {}): ValuesDeltaPage => ({
  valuesSummary: [],
  valuesVariants: [],
  truncated: false,
  nextCursor: null,
  ...page,
});

/** Answers one after the other; a number is a status. Returns the addresses that were asked. */
function serve(...answers: unknown[]): string[] {
  const asked: string[] = [];
  vi.mocked(fetchWithTimeout).mockImplementation(async (address) => {
    asked.push(address);
    // The last answer stays in the queue and is repeated for any further request.
    const answer = answers.length > 1 ? answers.shift() : answers[0];
    return typeof answer === 'number' ? new Response('malformed', { status: answer }) : Response.json(answer);
  });
  return asked;
}

const cursor = async (resource: 'catalog_delta' | 'values_delta' = 'catalog_delta') =>
  readSyncState(await getWriterDb(), 3, resource);
const names = async () => {
  const writer = await getWriterDb();
  const rows = await writer.all<{ name: string }>('SELECT name FROM items ORDER BY id');
  return rows.map(({ name }) => name).join();
};
const finds = async (word: string) =>
  (await (await getWriterDb()).all('SELECT rowid FROM items_fts WHERE items_fts MATCH ?', [word])).length;

beforeEach(async () => {
  // Emptied in place, since the mocked log keeps pushing to this same array.
  recorded.length = 0;
  const writer = await getWriterDb();
  await writer.script(`DELETE FROM items; DELETE FROM sets; DELETE FROM variant_types;
    DELETE FROM values_summary; DELETE FROM values_variants; DELETE FROM sync_state;
    INSERT INTO items (id, category_id, name) VALUES (1, 3, 'Old'), (2, 3, 'Gone');
    INSERT INTO values_variants (item_id, variant_code, tcgp_market) VALUES (1, 'n', 1), (1, 'h', 2), (2, 'n', 3);`);
  await writeSyncState(writer, 3, 'catalog_delta', at(0));
  await writeSyncState(writer, 3, 'values_delta', at(0));
});

test('a run that breaks off goes on after its last whole page, and screens hear of it', async () => {
  // The counter lives in the module and isn't reset between tests, so only the difference counts.
  const versions = () => getCatalogStatus().catalogVersion[3];
  const before = versions();
  // Two pages are stored before the 503, so the cursor stands at minute 10, while the version
  // rises by 1 for the run and not by 2 for its pages.
  const asked = serve(
    catalogPage({ items: [item(1, 'New')], truncated: true, nextCursor: at(5) }),
    catalogPage({ deletedItems: [2], truncated: true, nextCursor: at(10) }),
    503,
  );
  await expect(syncCatalog(3, at(0), END)).rejects.toMatchObject({ status: 503 });
  expect([await names(), await cursor(), versions() - before]).toEqual(['New', at(10), 1]);
  // The search index has to follow the rows: the old name of card 1 and the deleted card 2 are no
  // longer found.
  expect([await finds('old'), await finds('new'), await finds('gone')]).toEqual([0, 1, 0]);
  expect(asked[2]).toContain(`categoryId=3&since=${encodeURIComponent(at(10))}&until=`);

  // The last page names no next cursor, so the cursor moves to the end of the requested range.
  serve(catalogPage({ items: [item(3, 'Later')] }));
  expect(await syncCatalog(3, at(10), END)).toEqual({ hitMaxPages: false });
  expect([await names(), await cursor()]).toEqual(['New,Later', END]);
});

test('nothing goes in that does not follow on what is there', async () => {
  // The run claims to start at minute 1 while the stored cursor is at 0. Applying the page would
  // skip what changed in between.
  serve(catalogPage({ items: [item(1, 'New')] }));
  expect(await syncCatalog(3, at(1), END)).toEqual({ hitMaxPages: false, aborted: true });
  expect(recorded).toEqual([
    `[sync] catalog 3: since "${at(1)}" is not the stored catalog_delta cursor "${at(0)}"; nothing applied`,
  ]);
  expect([await names(), await cursor()]).toEqual(['Old,Gone', at(0)]);
});

// Two of the pages pair a good card with a bad one. Old keeps its name there too, so a page goes
// in whole or not at all.
test.each([
  ['another category’s card', catalogPage({ items: [item(1, 'New', { category_id: 85 })] })],
  ['a card without a number', catalogPage({ items: [item(1, 'New'), item(null as never, 'Nameless')] })],
  ['a card without a name', catalogPage({ items: [item(1, 'New'), item(3, null as never)] })],
  ['no page at all', { message: 'malformed' }],
])('%s leaves the catalogue as it was', async (_, page) => {
  serve(page);
  await expect(syncCatalog(3, at(0), END)).rejects.toThrow();
  expect([await names(), await cursor()]).toEqual(['Old,Gone', at(0)]);
});

test('answers that lead nowhere end the run, with their rows in and the cursor where it was', async () => {
  // The page says that more follows, yet its next cursor is the minute the run started from.
  // Asking again would bring the same page for ever.
  serve(catalogPage({ items: [item(1, 'New')], truncated: true, nextCursor: at(0) }));
  expect(await syncCatalog(3, at(0), END)).toEqual({ hitMaxPages: false, aborted: true });
  expect([await names(), await cursor(), recorded.length]).toEqual(['New,Gone', at(0), 1]);
});

test('the printings of a card are those that a run brings, on whichever of its pages', async () => {
  const price = (variant_code: string, tcgp_market: number) => ({ item_id: 1, variant_code, tcgp_market });
  // Card 1 starts with the printings n and h. The first page has only its summary, the second
  // brings n and the third rh. In the end h is gone, but n has survived the third page, so the old
  // printings mustn't be cleared anew on each page.
  serve(
    valuesPage({ valuesSummary: [{ item_id: 1, tcgp_market: 5 }], truncated: true, nextCursor: at(5) }),
    valuesPage({ valuesVariants: [price('n', 5)], truncated: true, nextCursor: at(6) }),
    valuesPage({ valuesVariants: [price('rh', 6)] }),
  );
  await syncValues(3, at(0), END);
  const writer = await getWriterDb();
  const rows = await writer.all(
    'SELECT variant_code AS code, tcgp_market AS price FROM values_variants WHERE item_id = 1',
  );
  expect(rows).toEqual([
    { code: 'n', price: 5 },
    { code: 'rh', price: 6 },
  ]);
});

test('too many changes of prices ask for all of them at once', async () => {
  // Each answer moves on by one minute and promises more. The run gives up at minute 50, after 50
  // pages and short of the end at 59, and leaves a note that a full snapshot is due.
  let minute = 0;
  vi.mocked(fetchWithTimeout).mockImplementation(async () =>
    Response.json(valuesPage({ truncated: true, nextCursor: at(++minute) })),
  );
  expect(await syncValues(3, at(0), END)).toEqual({ hitMaxPages: true });
  const pending = await readSyncState(await getWriterDb(), 3, 'values_snapshot_pending');
  expect([await cursor('values_delta'), pending]).toEqual([at(50), '1']);
});

test('a repair brings changes again and leaves the cursor alone', async () => {
  const asked = serve(catalogPage({ items: [item(1, 'Mended')] }));
  // The range starts at minute 10 although the cursor is at 0, which an ordinary run would refuse.
  // With null as the last argument no prices are fetched.
  await runRepair(3, at(10), at(30), null);
  expect([await names(), await cursor()]).toEqual(['Mended,Gone', at(0)]);
  expect(asked[0]).toMatch(/&repair=1$/);
  expect(await readSyncState(await getWriterDb(), 3, 'repair_at')).toMatch(/Z$/);
});
