/*
 * Drives the item cache, and the row window built on it, against a mocked database whose loads end
 * only when a test says so. Each read puts its ids and a way to end it into a shared list, so a
 * test can change the data while a load is under way. The edition becomes part of every record's
 * name and shows whether a record was read before or after a change. Time is faked as well, and
 * idle reloads wait until a test runs the timers.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { CatalogItem } from './queries';

// The database holds these ids, of the category 85 where they are odd and 3 where they are even.
let stored: Set<number>;
let edition: number;
/** Every load, with the way to let it end. */
let loads: { ids: readonly number[]; end: (error?: Error) => void }[];

vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));
vi.mock('./queries', () => ({
  fetchItemRows: (ids: readonly number[]) =>
    new Promise((resolve, reject) => {
      // Worked out only when the load ends, so the result reflects what is stored at that moment,
      // not when the ids were asked for.
      const found = () =>
        ids
          .filter((id) => stored.has(id))
          .map((id) => ({ id, categoryId: id % 2 ? 85 : 3, name: `${id} of ${edition}` }));
      loads.push({ ids, end: (error) => (error ? reject(error) : resolve(found())) });
    }),
}));

let cache: typeof import('./itemCache');
beforeEach(async () => {
  // The cache keeps its records, pins and loads in module variables, which would otherwise carry
  // over into the next test.
  vi.resetModules();
  vi.useFakeTimers();
  cache = await import('./itemCache');
  stored = new Set(Array.from({ length: 20_000 }, (_, at) => at + 1));
  edition = 1;
  loads = [];
});

/** Lets all idle work begin and every load end. */
async function settle() {
  await vi.runAllTimersAsync();
  // Ending a load can schedule reloads that add further loads, so this goes on until none is left.
  while (loads.length) {
    loads.shift()!.end();
    await vi.runAllTimersAsync();
  }
}
const ensure = async (ids: unknown[]) => {
  const done = cache.ensureItems(ids);
  await settle();
  return done;
};
const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, at) => first + at);
const held = (ids: number[]) => ids.filter((id) => cache.peekItem(id)).length;
const nameOf = (id: number) => cache.peekItem(id)?.name;

test('an id is loaded once however many ask, and one that does not exist is remembered', async () => {
  // None of these is a valid id, so no load starts; if one did, this await would never end.
  await cache.ensureItems([0, -1, '01', 'abc', null]);
  const both = [cache.ensureItems([1, '2', 2, 99_999]), cache.ensureItems(['2', 99_999])];
  expect(loads.map(({ ids }) => ids)).toEqual([[1, 2, 99_999]]);
  await settle();
  await Promise.all(both);
  expect(cache.peekItem('2')?.id).toBe(2);

  await cache.ensureItems([99_999]);
  stored.add(99_999);
  // Clearing any category forgets all missing ids, since the category of an id that was not found
  // is unknown. That is why clearing 3 lets the odd 99,999 be asked for again.
  cache.clearCategory(3);
  await ensure([99_999]);
  expect(nameOf(99_999)).toBe('99999 of 1');
});

test('a failed load fails for all who wait, and can be tried again', async () => {
  const both = Promise.allSettled([cache.ensureItems([1]), cache.ensureItems([1])]);
  loads.shift()!.end(new Error('disk'));
  expect((await both).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  await ensure([1]);
  expect(held([1])).toBe(1);
});

test('the items used last and those pinned are kept', async () => {
  // With 12,000 pinned the limit rises to 13,000, so nothing is evicted.
  cache.pin('screen', range(1, 12_000));
  await ensure(range(1, 12_000));
  expect(held(range(1, 12_000))).toBe(12_000);
  await ensure([1]);
  cache.pin('other', [2]);
  const version = cache.getItemCacheVersion();
  // Now only 2 is pinned and the limit is 10,000 again, so 2,000 records must go. The oldest are
  // 2, 3, 4 and so on: 2 is skipped as pinned, 3 to 2,002 go, and 1 stays because it was used
  // last.
  cache.unpin('screen');
  expect(cache.getItemCacheVersion()).toBe(version + 1);
  expect([held(range(1, 12_000)), held([1]), held([2]), held([3])]).toEqual([10_000, 1, 1, 0]);
});

test('what changed in the database is read again when there is time, and one notice tells of each batch', async () => {
  await ensure(range(1, 1200));
  edition = 2;
  stored.delete(7);
  // The ids 1,201 to 1,300 were never cached, so only 1,200 are read again, in batches of at most
  // 500.
  cache.invalidateItems(range(1, 1300));
  const version = cache.getItemCacheVersion();
  expect(nameOf(1)).toBe('1 of 1');
  await vi.runAllTimersAsync();
  expect(loads.map(({ ids }) => ids.length)).toEqual([500, 500, 200]);
  await settle();
  expect(cache.getItemCacheVersion()).toBe(version + 3);
  expect([nameOf(1), nameOf(7), nameOf(1300)]).toEqual(['1 of 2', undefined, undefined]);
});

test('a replaced category goes at once, except for what is on screen', async () => {
  await ensure([1, 2, 3]);
  cache.pin('screen', [1, 2]);
  edition = 2;
  cache.clearCategory(85);
  // 1 is pinned and stays until its new record comes, 2 belongs to the other category, and 3 is
  // dropped and not read again.
  expect([1, 2, 3].map(nameOf)).toEqual(['1 of 1', '2 of 1', undefined]);
  await settle();
  expect([1, 2, 3].map(nameOf)).toEqual(['1 of 2', '2 of 1', undefined]);
});

test.each([
  ['the item', () => cache.invalidateItems([1, 99_999])],
  ['its category', () => cache.clearCategory(85)],
])('a change of %s during its load is not missed', async (_, change) => {
  const loading = cache.ensureItems([1, 99_999]);
  change();
  loads.shift()!.end();
  await loading;
  expect(nameOf(1)).toBe('1 of 1');
  edition = 2;
  // Because the change came during the load, 99,999 was not noted as missing, so asking for it now
  // starts a new read.
  stored.add(99_999);
  await settle();
  await ensure([99_999]);
  expect([1, 99_999].map(nameOf)).toEqual(['1 of 2', '99999 of 2']);
});

test('a long list holds the records around what is on screen', async () => {
  // Imported after the reset, so that it works with the same instance of the cache as this test.
  const { RowWindow, windowIds } = await import('./hooks/rowWindow');
  const rows = new RowWindow();
  const ids = range(1, 5000).map(String);
  const positions = () => [...rows.rows().keys()].map((id) => ids.indexOf(String(id))).sort((a, b) => a - b);
  let notices = 0;
  rows.subscribe(() => notices++);
  cache.subscribeItemCache(rows.refresh);
  // A list draws its rows, and asks for them, before the hook around it hears of its ids.
  rows.request(['1']);
  rows.show(ids);
  await settle();
  expect(positions()).toEqual([0]);
  const request = async (first: number, end: number) => {
    rows.request(ids.slice(first, end));
    const chunks = loads.map((load) => load.ids.length);
    await settle();
    return chunks;
  };

  expect(await request(400, 650)).toEqual([100, 100, 50]);
  await request(1000, 1050);
  // Rows from 500 to 1,549 may stay around this request: 150 of the earlier ones, at 500 to 649,
  // and the 50 new ones.
  expect([positions().at(0), rows.rows().size]).toEqual([500, 200]);
  await request(1500, 1600);
  await request(1000, 1050);
  // The jump to 1,500 dropped what lay before 1,000, and coming back drops what lies after 1,549,
  // which leaves 50 rows on each side.
  expect([positions().at(0), positions().at(-1), rows.rows().size]).toEqual([1000, 1549, 100]);

  // Another order of the list keeps what is still in it.
  rows.show(ids.slice(1010).reverse());
  expect(positions().at(0)).toBe(1010);
  const before = [rows.rows(), notices];
  rows.refresh();
  // Unchanged records keep the old map and send no notice.
  expect([rows.rows(), notices]).toEqual(before);

  const changed = rows.rows().get('1049') as CatalogItem;
  edition = 2;
  cache.invalidateItems([1049]);
  await settle();
  expect([changed.name, rows.rows().get('1049')?.name]).toEqual(['1049 of 1', '1049 of 2']);

  // A category that is replaced leaves no holes on the screen, until a card turns out to be gone.
  const names = () => ['1047', '1049'].map((id) => rows.rows().get(id)?.name);
  edition = 3;
  stored.delete(1047);
  // The window pins nothing, so the cache drops these records at once while the window holds on to
  // its own.
  cache.clearCategory(85);
  expect(names()).toEqual(['1047 of 1', '1049 of 2']);
  await settle();
  expect(names()).toEqual([undefined, '1049 of 3']);

  // Ten visible rows and twice as many after them make 30; near the end of the list there are
  // fewer.
  expect(windowIds(ids.slice(0, 100), 10, 19)).toEqual(ids.slice(10, 40));
  expect(windowIds(ids.slice(0, 100), 90, 99)).toEqual(ids.slice(90, 100));
  expect(windowIds(ids, 5, 4)).toEqual([]);
});
