/**
 * Compares a device that installed a catalogue and then took every update with one that installed the newest catalogue.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import load, { type Database } from '@sqlite.org/sqlite-wasm';
import { afterAll, expect, test, vi } from 'vitest';
import type { CatalogDeltaPage, ValuesDeltaPage } from '@formats/cardData';
import { columnsOf, CONTENT_TABLES, isJsonColumn, type ContentTable } from '@formats/catalogSchema';
import { publishedCards, setsOf } from '../cards/catalogue.ts';
import { Corrections } from '../corrections.ts';
import { DAY, HOUR, momentText, readMoment, type Moment } from '../moments.ts';
import { Pace } from '../pace.ts';
import { Prices } from '../prices.ts';
import { contentsOf } from './contents.ts';
import { catalogueWatermark, Feed, valuesWatermark } from './feed.ts';

const CHINESE = 1001;
/**
 * The corrections are kept in a folder of their own, which is removed at the end.
 */
const folder = await mkdtemp(join(tmpdir(), 'varnelle-feed-'));
afterAll(() => rm(folder, { recursive: true }));
const sqlite = await load();
const corrections = await Corrections.open(folder);
const prices = new Prices(corrections);

// Chooses weeks in which a set appears and a mistaken entry is deleted.
const mistake = setsOf(CHINESE)
  .flatMap((set) => (set.day > 20_000 ? set.items() : []))
  .find(({ removed }) => removed)!;
/**
 * The device is installed 1.3 days after the mistaken entry appears and followed for 75 days.
 */
const start = mistake.appears + 1.3 * DAY;
const end = start + 75 * DAY;

/**
 * Builds the catalogue file as it would be at `now` and opens it as a database in memory.
 */
async function install(now: Moment): Promise<Database> {
  const content = contentsOf(corrections, prices).catalog({
    category: CHINESE,
    now,
    edition: start,
    pace: new Pace(new AbortController().signal),
    replaced: async () => undefined,
  });
  const database = new sqlite.oo1.DB();
  for await (const bytes of content.write()) {
    const { capi, wasm } = sqlite;
    // The bytes have to lie in SQLite's own memory. `FREEONCLOSE` hands that memory over to the
    // database, so it isn't freed here, and `RESIZEABLE` lets the database grow when updates add
    // rows.
    const at = wasm.allocFromTypedArray(bytes as Uint8Array);
    const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
    capi.sqlite3_deserialize(database, 'main', at, bytes.length, bytes.length, flags);
  }
  return database;
}

/**
 * Writes rows the way a device would, replacing those with the same key. The statement names no
 * columns, so `columnsOf` must give them in the table's own order.
 */
function put(database: Database, table: ContentTable, rows: object[]) {
  const columns: string[] = columnsOf(table);
  const insert = database.prepare(
    `INSERT OR REPLACE INTO ${table} VALUES (${columns.map(() => '?').join()})`,
  );
  for (const row of rows as Record<string, unknown>[]) {
    const values = columns.map((column) => {
      // A column that the page leaves out is stored as null, and lists or objects are stored as
      // JSON text.
      const value = row[column] ?? null;
      return value !== null && isJsonColumn(column) ? JSON.stringify(value) : value;
    });
    insert.bind(values as (string | number | null)[]).stepReset();
  }
  insert.finalize();
}

/**
 * Passing the ids as one JSON text needs a single parameter, however many there are.
 */
const drop = (database: Database, table: ContentTable, column: string, ids: number[]) =>
  database.exec({
    sql: `DELETE FROM ${table} WHERE ${column} IN (SELECT value FROM json_each(?))`,
    bind: [JSON.stringify(ids)],
  });

/**
 * Prices of deleted cards go along with the cards, or the device would keep rows that a new
 * install doesn't have.
 */
function applyCatalogue(database: Database, page: CatalogDeltaPage) {
  put(database, 'sets', page.sets);
  put(database, 'items', page.items);
  put(database, 'variant_types', page.variantTypes);
  drop(database, 'values_variants', 'item_id', page.deletedItems);
  drop(database, 'values_summary', 'item_id', page.deletedItems);
  drop(database, 'items', 'id', page.deletedItems);
}

/**
 * All printings of a card in the page are removed before the new ones are put in. If a card had
 * prices for two printings and the page brings only one, the other must not stay behind.
 */
function applyValues(database: Database, page: ValuesDeltaPage) {
  put(database, 'values_summary', page.valuesSummary);
  drop(
    database,
    'values_variants',
    'item_id',
    page.valuesSummary.map((row) => row.item_id),
  );
  put(database, 'values_variants', page.valuesVariants);
}

/**
 * Follows the pages of an update as the app does. `pages` makes it stop early, like an interrupted update, and return
 * the cursor that it has reached.
 */
async function follow<Page extends { truncated: boolean; nextCursor: string | null }>(
  since: Moment,
  until: Moment,
  load: (since: Moment) => Promise<Page>,
  apply: (page: Page) => void,
  pages = Infinity,
): Promise<Moment> {
  for (let count = 0; count < pages; count++) {
    const page = await load(since);
    apply(page);
    // The last page covers everything up to `until`, so that becomes the new cursor.
    if (!page.truncated) return until;
    const next = readMoment(page.nextCursor)!;
    // A cursor that stood still would make this loop ask for the same page without end.
    expect(next, 'every page must bring the reader further').toBeGreaterThan(since);
    since = next;
  }
  // Reached only when `pages` runs out first; the next update goes on from here.
  return since;
}

/**
 * Sorting by the first two columns makes the comparison independent of the order in which rows
 * were written.
 */
const contentOf = (database: Database) =>
  Object.fromEntries(
    CONTENT_TABLES.map((table) => [
      table,
      database.selectObjects(`SELECT * FROM ${table} ORDER BY 1, 2`).map((row) => JSON.stringify(row)),
    ]),
  );

// How long a test may take on a busy machine.
const PATIENCE = 60_000;

test(
  'a catalogue kept up to date is the one that would be installed today',
  { timeout: PATIENCE },
  async () => {
    const device = await install(start);
    // Both cursors start at the watermarks with which the installed file was made, so that no
    // change falls between the file and the first update.
    let catalogueCursor = catalogueWatermark(start, start, corrections);
    let valuesCursor = valuesWatermark(start, corrections);
    const { signal: stop } = new AbortController();
    const feed = new Feed({ corrections, prices, edition: start, stop });
    // Brings the device up to `now`, first the catalogue and then the prices, and keeps both
    // cursors for the next call.
    const update = async (now: Moment, pages?: number) => {
      const until = catalogueWatermark(now, start, corrections);
      catalogueCursor = await follow(
        catalogueCursor,
        until,
        (since) => feed.cataloguePage({ category: CHINESE, since, until, now }, ['a phone']),
        (page) => applyCatalogue(device, page),
        pages,
      );
      const valuesUntil = valuesWatermark(now, corrections);
      valuesCursor = await follow(
        valuesCursor,
        valuesUntil,
        (since) => feed.valuesPage({ category: CHINESE, since, until: valuesUntil, now }, ['a phone']),
        (page) => applyValues(device, page),
        pages,
      );
    };

    const [renamed, repriced] = publishedCards(CHINESE, start).map(({ id }) => id);
    // Corrections take milliseconds while a `Moment` counts microseconds, so the moments are
    // divided by 1000.
    await corrections.add(renamed!, { name: 'Corrected by hand' }, (start + 30 * DAY) / 1000);
    // One minute before the end, so this price is among the last changes that the device must
    // receive.
    await corrections.add(repriced!, { price: 1234.5 }, end / 1000 - 60_000);
    // One update is interrupted after its first page, in the middle of the morning's changes, and resumed later.
    // Another one comes when a card with a new price has been deleted already.
    const [gone, later] = [mistake.removed!, start + 60 * DAY].map((at) => Math.floor(at / DAY) * DAY);
    // `gone` is the start of the day on which the entry is deleted, so this price is dated 21:00
    // on the day before.
    await corrections.add(mistake.id, { price: 9 }, (gone! - 3 * HOUR) / 1000);
    await update(gone! + 4.7 * HOUR);
    // The limit of one page applies to the catalogue and the prices separately.
    await update(later! + 6 * HOUR, 1);
    await update(end);

    const fresh = await install(end);
    // The fresh install has never seen an update, so any row that the updates missed, kept too
    // long or wrote differently shows up here.
    expect(contentOf(device)).toEqual(contentOf(fresh));

    // Checks that these weeks contain every kind of change, since the comparison would prove little otherwise.
    const one = (sql: string) => fresh.selectValue(sql);
    const since = momentText(start);
    // The entry was there after the first install, so its absence shows that a deletion took place
    // in these weeks.
    expect(one(`SELECT count(*) FROM items WHERE id = ${mistake.id}`)).toBe(0);
    expect(one(`SELECT count(*) FROM sets WHERE updated_at > '${since}'`)).toBeGreaterThan(1);
    expect(one(`SELECT name FROM items WHERE id = ${renamed}`)).toBe('Corrected by hand');
    expect(one(`SELECT pc_market FROM values_summary WHERE item_id = ${repriced}`)).toBe(1234.5);
  },
);

test('a device that has everything costs nothing, and one that lacks much holds up nobody', async () => {
  const feed = new Feed({ corrections, prices, edition: start, stop: new AbortController().signal });
  const until = valuesWatermark(end, corrections);
  // Starting from 0 asks for every price there is, which is more than one page holds.
  const asked = { category: CHINESE, since: 0, until, now: end } as const;
  let others = 0;
  // The timer can only count when the feed gives way to other work, so more than two ticks show
  // that the page was made with pauses.
  const other = setInterval(() => others++, 0);
  expect((await feed.valuesPage(asked, ['a stranger'])).truncated).toBe(true);
  clearInterval(other);
  expect(others).toBeGreaterThan(2);

  const lookUp = vi.spyOn(prices, 'lastPriced');
  // Here `since` equals `until`, an empty stretch. The spy on the shared `prices` shows that the
  // feed answers without looking up any card.
  expect((await feed.valuesPage({ ...asked, since: until }, ['a phone'])).valuesSummary).toEqual([]);
  expect(lookUp).not.toHaveBeenCalled();
});
