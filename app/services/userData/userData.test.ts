// Tests both sides at once: the calls, over the real client, on the server's own tables and procedures.
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { clientOf, openTestBackend, type TestBackend } from '../../../server/backend/testing';
import { typed, type Client } from '@app/lib/supabase/queries';
import { compareServerTs, lastPosition } from '@app/store/sync/cursor';
import { recordErrorOnce } from '@app/utils/logs';
import { toUserDataError } from './errors';
import * as lists from './lists';
import * as reads from './reads';
import * as sales from './sales';
import type { RowInput, ServerItemRow, WatchEntryInput } from './types';
import * as users from './users';
import * as watchlists from './watchlists';

// Vitest moves this above the imports, so the modules under test get the mock too. It lets the
// last test read which rows were reported as left out.
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: vi.fn() }));

let backend: TestBackend;
let ann: { client: Client; id: string };
let ben: typeof ann;
/**
 * `upsert` and `liveRows` read this when they are called, so a test that sets it to another list
 * redirects them both.
 */
let listId: string;

beforeAll(async () => {
  backend = await openTestBackend();
  ann = await signedIn('ann');
  ben = await signedIn('ben');
});
afterAll(() => backend.close());
// The backend and its users last for the whole file, and so do the rows of earlier tests. A new
// list for each test keeps those apart.
beforeEach(async () => {
  listId = await addList(ann, 'Binder');
});

async function signedIn(name: string) {
  const { client, id } = await backend.signedIn(name);
  return { client: typed(client), id };
}

const FIELDS = { name: 'Binder', description: null, image: null, is_public: true };
const addList = async ({ client, id }: typeof ann, name: string) =>
  String((await lists.insertCollection(client, id, { ...FIELDS, name })).id);

/**
 * Each call makes a new client id, and so another row. To write to the same row again, a test has
 * to pass its `client_id`.
 */
const row = (changes: Partial<RowInput> = {}): RowInput => ({
  client_id: crypto.randomUUID(),
  item_id: 1001,
  variant: 'n',
  condition: 'NM',
  quantity: 2,
  ...changes,
});
const upsert = (...rows: RowInput[]) => lists.upsertCollectionItems(ann.client, listId, rows);
/**
 * Makes the outcome a value that can be compared. A call that succeeds against expectation gives a
 * text, which matches none of the expected errors, so the test fails instead of passing unnoticed.
 */
const failure = (call: Promise<unknown>) => call.then(() => 'succeeded', toUserDataError);
const GONE = { kind: 'not_found', code: 'ROW_GONE' };

/**
 * A page holds the user's rows from all lists, removed ones included, hence both conditions. The
 * backend's list id is a number and `listId` a text, so one has to be converted.
 */
const liveRows = async (of = ann) =>
  (await reads.fetchItemPage(of.client, 'collection_items', of.id, null, null)).filter(
    ({ collection_id, deleted_at }) => String(collection_id) === listId && deleted_at === null,
  );

test('an upsert can be repeated, changes only what it names, and never brings a removed row back', async () => {
  const grade = { company: 'psa', name: 'GEM-MT', number: 10, cert: '123' };
  const full = row({
    custom_value: 0.1 + 0.2,
    custom_value_currency: 'EUR',
    notes: 'Löschen? "No", \\n',
    grade,
  });
  const [first] = await upsert(full);
  expect(first).toMatchObject({
    quantity: 2,
    custom_value: 0.1 + 0.2,
    notes: full.notes,
    grading_company: 'psa',
    grade_number: 10,
    cert_number: '123',
  });
  const [again] = await upsert(full);
  // The repeat leaves the row as it was but for its time, which moves on: the row therefore comes
  // up again for a device that reads by the time of changes.
  expect(again).toEqual({ ...first, updated_at: again!.updated_at });
  expect(compareServerTs(again!.updated_at, first!.updated_at)).toBe(1);

  const { client_id, item_id, variant, condition } = full;
  const [changed] = await upsert({
    client_id,
    item_id,
    variant,
    condition,
    quantity: 5,
    notes: null,
    grade: null,
  });
  // The three cases side by side: `notes` was sent as null and is cleared, a null `grade` clears
  // the columns of the grade, and `custom_value` was left out and stays.
  expect(changed).toMatchObject({ quantity: 5, notes: null, custom_value: 0.1 + 0.2, grading_company: null });

  // The first removal answers the tombstone, the second nothing. That is no failure, because
  // `upsertPart` doesn't expect rows with a quantity of 0 to be among the answered ones.
  expect(await upsert(row({ client_id, quantity: 0 }))).toMatchObject([{ deleted_at: expect.any(String) }]);
  expect(await upsert(row({ client_id, quantity: 0 }))).toEqual([]);
  // The same id with a quantity of 2 is expected back. The backend leaves the removed row out, so
  // `allOf` throws.
  expect(await failure(upsert(full))).toMatchObject({
    ...GONE,
    message: 'a row was deleted or moved on another device',
  });
  expect(await liveRows()).toEqual([]);
});

test('a count is written over the one that it was made from, or else what was counted on is added to what is there', async () => {
  const { client_id, item_id } = row();
  const counted = (former_quantity: number, quantity: number) =>
    ({ client_id, item_id, former_quantity, quantity }) satisfies RowInput;
  // Without an id given, each call counts as a new change. Passing an earlier id stands for the
  // same request sent once more.
  const change = async (from: number, to: number, isCountedOn: boolean, id: string = crypto.randomUUID()) => {
    const rows = [counted(from, to)];
    return (
      await lists.upsertCollectionItems(ann.client, listId, rows, id, isCountedOn ? [client_id] : [])
    )[0]?.quantity;
  };
  const [first, second] = [crypto.randomUUID(), crypto.randomUUID()];
  expect(await change(0, 5, true, first)).toBe(5);
  expect(await change(5, 8, true, second)).toBe(8);
  // Another device still shows 5.
  expect(await change(5, 6, true)).toBe(9);
  // The row has 9 by now, not 5. The backend answers the 9 as `found`, and the second attempt
  // sends 9 + (4 - 5) = 8 with 9 as the former count.
  expect(await change(5, 4, true)).toBe(8);
  // The browser, or the app after a restart, sends the same once more.
  expect([await change(0, 5, true, first), await change(5, 8, true, second)]).toEqual([8, 8]);
  // A typed count isn't turned into a difference: the row has 8 instead of 5, so the second
  // attempt replaces just the former count and 3 is written as it is.
  expect(await change(5, 3, false)).toBe(3);
  // Counting down from 1 to 0 would remove the row, but 3 copies are there: 3 + (0 - 1) = 2
  // remain.
  expect(await change(1, 0, true)).toBe(2);
  // A typed 0 stays 0 whatever is found, so the row goes, although its 2 copies weren't the 9 that
  // the device knew of.
  expect(await change(9, 0, false)).toBe(0);
  expect(await liveRows()).toEqual([]);
});

test('several changes of one row in a request follow each other', async () => {
  const { client_id } = row();
  // The first two inputs share an id. The second sets the quantity to 3 and doesn't name `notes`,
  // so the first one's text must survive; the third is a row of its own.
  await upsert(row({ client_id, quantity: 1, notes: 'first' }), row({ client_id, quantity: 3 }), row());
  expect(await liveRows()).toMatchObject([{ quantity: 3, notes: 'first' }, { quantity: 2 }]);
});

test('more rows than one request takes or reads are written, moved, and read page by page', async () => {
  const collector = await signedIn('collector');
  // One more than the backend takes at once, and with `ROWS_A_REQUEST` at 5000 it makes three
  // requests, of 5000, 5000 and 1.
  const rows = Array.from({ length: 10_001 }, () => row());
  const [from, to] = [await addList(collector, 'All'), await addList(collector, 'Other')];
  expect(await lists.upsertCollectionItems(collector.client, from, rows)).toHaveLength(rows.length);
  const clientIds = rows.map(({ client_id }) => client_id);
  expect(await lists.moveCollectionItems(collector.client, from, to, clientIds)).toHaveLength(rows.length);

  const seen: ServerItemRow[] = [];
  // Each page starts after the last row seen. With full pages of 700, 10,001 rows take 14 whole
  // pages and one of 201, and then an empty page ends the loop.
  const nextPage = () =>
    reads.fetchItemPage(collector.client, 'collection_items', collector.id, null, lastPosition(seen), 700);
  for (let page = await nextPage(); page.length > 0; page = await nextPage()) seen.push(...page);
  // Sorted but not made unique, so that a row read twice is noticed as well as one that was
  // skipped.
  const ids = (all: { client_id: string }[]) => all.map((each) => each.client_id).sort();
  expect(ids(seen)).toEqual(ids(rows));
});

test('copies move between lists, and go with their list', async () => {
  const [one, two] = await upsert(row(), row());
  const ids = [one!.client_id, two!.client_id];
  const from = listId;
  const to = await addList(ann, 'Other');
  expect(await lists.moveCollectionItems(ann.client, from, to, ids)).toHaveLength(2);
  // The row still exists, but in the other list. Writing it to its former one must not bring it
  // back there, and fails as if it were deleted.
  expect(await failure(upsert(row({ client_id: ids[0] })))).toMatchObject(GONE);
  // One unknown id is enough for `allOf` to throw. It checks after the backend has answered, so
  // this failure doesn't tell that the other copies stayed where they were.
  expect(
    await failure(lists.moveCollectionItems(ann.client, to, from, [...ids, crypto.randomUUID()])),
  ).toMatchObject(GONE);

  // From here on the helpers work on the second list; `beforeEach` sets a new one for the next
  // test.
  listId = to;
  await upsert(row());
  await lists.softDeleteCollection(ann.client, to);
  expect(await liveRows()).toEqual([]);
  expect(await failure(upsert(row()))).toMatchObject(GONE);
  // Here the code isn't `ROW_GONE`: the update matches no living list, `single()` reports that as
  // PGRST116, and `classifyError` makes it "not_found".
  expect(await failure(lists.updateCollection(ann.client, to, { name: 'Back' }))).toMatchObject({
    kind: 'not_found',
    code: 'PGRST116',
  });
});

test('nobody reaches what belongs to another', async () => {
  const [mine] = await upsert(row());
  const theirs = await addList(ben, 'Theirs');
  const watched = await watchlists.createWatchlistRpc(ann.client, 'Wanted', false);
  // All calls start here, before one is awaited. `failure` is attached to them in the same turn,
  // so no rejection is left without a handler.
  const attempts = [
    lists.upsertCollectionItems(ben.client, listId, [row()]),
    lists.upsertCollectionItems(ben.client, listId, [{ ...row(), client_id: mine!.client_id }]),
    lists.moveCollectionItems(ben.client, listId, theirs, [mine!.client_id]),
    lists.moveCollectionItems(ann.client, listId, theirs, [mine!.client_id]),
    lists.updateCollection(ben.client, listId, { name: 'Stolen' }),
    lists.insertCollection(ben.client, ann.id, FIELDS),
    lists.insertCollection(ben.client, ben.id, { ...FIELDS, image: `list-images/${ann.id}/1.jpg` }),
    watchlists.renameWatchlistRow(ben.client, String(watched.id), 'Stolen'),
    watchlists.insertWatchlistItems(ben.client, ben.id, String(watched.id), [entry(1)]),
    watchlists.setDefaultWatchlistRpc(ben.client, String(watched.id)),
    watchlists.deleteWatchlistRpc(ben.client, String(watched.id)),
    sales.sellCollectionItem(ben.client, mine!.client_id, sale()),
  ];
  for (const outcome of await Promise.all(attempts.map(failure)))
    expect(outcome).toHaveProperty('name', 'UserDataError');
  // These calls match no row.
  await lists.softDeleteCollection(ben.client, listId);
  // A direct write past the procedures.
  const { status } = await ben.client
    .from('collection_items')
    .insert({ ...row(), collection_id: Number(listId) });
  // The client reports a refused write in its answer and doesn't throw, so the status has to be
  // looked at.
  expect(status).toBeGreaterThanOrEqual(400);

  // Reading another's rows isn't an error but gives an empty page. The next check compares the
  // whole row, its time included, so even a write that changed no value would show.
  expect(await reads.fetchItemPage(ben.client, 'collection_items', ann.id, null, null)).toEqual([]);
  expect(await liveRows()).toEqual([mine]);
  expect((await reads.fetchContainers(ann.client, ann.id)).watchlists).toContainEqual(watched);
});

test('signed out, all is refused: an empty answer would take the collection off the device', async () => {
  const nobody = typed(backend.client());
  // The last two would change nothing even if they were let through: a removal of a row that isn't
  // there, and a deletion without ids. `deleteCollectionSales` sends its request even for an empty
  // list, so this one reaches the backend too.
  const attempts = [
    reads.fetchContainers(nobody, ann.id),
    reads.fetchItemPage(nobody, 'collection_items', ann.id, null, null),
    reads.fetchItemPage(nobody, 'watchlist', ann.id, null, null),
    reads.fetchItemPage(nobody, 'collection_sales', ann.id, null, null),
    lists.upsertCollectionItems(nobody, listId, [row({ quantity: 0 })]),
    sales.deleteCollectionSales(nobody, []),
  ];
  for (const outcome of await Promise.all(attempts.map(failure)))
    expect(outcome).toMatchObject({ status: 401 });
});

test('texts and amounts that nobody could want are refused', async () => {
  // The backend refuses these with its own code QZ001, which `classifyError` maps to
  // "not_allowed".
  for (const name of ['  ', 'x'.repeat(101)]) {
    expect(await failure(lists.updateCollection(ann.client, listId, { name }))).toMatchObject({
      kind: 'not_allowed',
      code: 'QZ001',
    });
  }
  // Each entry spoils an otherwise good row. `as never` gets the text past the type of the column.
  for (const changes of [
    { custom_value: 'NaN' as never },
    { notes: 'x'.repeat(2001) },
    { condition: 'EX' },
    { purchase_price: 1, purchase_price_currency: 'eur' },
  ]) {
    // These refusals come with codes that `classifyError` has no case for, and so fall to
    // "server".
    expect(await failure(upsert(row(changes)))).toMatchObject({ kind: 'server' });
  }
});

const entry = (itemId: number, variant: string | null = null): WatchEntryInput => ({
  clientId: crypto.randomUUID(),
  itemId,
  variant,
  grade: null,
});

test('a watchlist holds each version once, and there is one default at most', async () => {
  const first = await watchlists.createWatchlistRpc(ann.client, 'First', true);
  const second = await watchlists.createWatchlistRpc(ann.client, 'Second', true, false);
  expect(second).toMatchObject({
    is_default: true,
    is_public: false,
    link_key: expect.stringMatching(/^\w{32}$/),
  });
  const id = String(second.id);
  const defaults = async () =>
    (await reads.fetchContainers(ann.client, ann.id)).watchlists
      .filter((list) => list.is_default)
      .map((list) => list.id);
  // Creating the second watchlist as default has taken that from the first; setting the first
  // again takes it back.
  expect(await defaults()).toEqual([second.id]);
  await watchlists.setDefaultWatchlistRpc(ann.client, String(first.id));
  expect(await defaults()).toEqual([first.id]);

  const add = (...entries: WatchEntryInput[]) =>
    watchlists.insertWatchlistItems(ann.client, ann.id, id, entries);
  // Item 7 without a variant and item 7 with "h" are two versions, so both have a place in the
  // watchlist.
  const [bare, holo, other] = [entry(7), entry(7, 'h'), entry(8)];
  expect((await add(bare)).rows).toMatchObject([{ client_id: bare.clientId, item_id: 7, variant: null }]);
  const twice = entry(7);
  // `twice` has its own client id but the version of `bare`. It is named as conflicted, while the
  // other two entries of the request are written nonetheless.
  const { rows, conflicted } = await add(holo, twice, other);
  expect(rows.map((row) => row.client_id)).toEqual([holo.clientId, other.clientId]);
  expect(conflicted).toEqual([twice.clientId]);

  const change = (variant: string | null) =>
    watchlists.updateWatchlistItemVersion(ann.client, holo.clientId, { variant, grade: null });
  // Without its variant, `holo` would be the same version as `bare`, which is still there.
  expect(await failure(change(null))).toMatchObject({ kind: 'conflict' });
  expect(await change('rh')).toMatchObject({ variant: 'rh' });
  // Removal goes by item, not by version: `bare` and the changed `holo` both go, and item 8 stays.
  expect(await watchlists.removeWatchlistItems(ann.client, id, [7])).toHaveLength(2);
  expect(await failure(change('h'))).toMatchObject(GONE);
  // The place of a removed version is free again.
  expect((await add(entry(7))).conflicted).toEqual([]);

  await watchlists.deleteWatchlistRpc(ann.client, id);
  expect(await failure(watchlists.deleteWatchlistRpc(ann.client, id))).toMatchObject({ kind: 'not_found' });
  expect(await reads.fetchWatchlistRow(ann.client, id)).toBeNull();
  const entries = await reads.fetchItemPage(ann.client, 'watchlist', ann.id, null, null);
  expect(entries.filter((row) => row.watchlist_id === second.id && !row.deleted_at)).toEqual([]);
  expect(await failure(add(entry(9)))).toMatchObject({ kind: 'server' });
});

test('no request has more than 200 ids', async () => {
  const { id } = await watchlists.createWatchlistRpc(ann.client, 'Long', false);
  const entries = Array.from({ length: 450 }, (_, index) => entry(index + 1));
  await watchlists.insertWatchlistItems(ann.client, ann.id, String(id), entries);
  // Set up after the entries were written, so that just the removal is counted: 450 ids make
  // requests of 200, 200 and 50. The spy still passes the calls on to the backend.
  const handle = vi.spyOn(backend.service, 'handle');
  const removed = await watchlists.removeWatchlistEntries(
    ann.client,
    entries.map((each) => each.clientId),
  );
  expect(removed).toHaveLength(450);
  expect(handle).toHaveBeenCalledTimes(3);
  // Later tests use the same backend, which needs its own method back.
  handle.mockRestore();
});

const sale = (quantity = 1) => ({
  client_id: crypto.randomUUID(),
  quantity,
  sold_price: 12.5,
  sold_price_currency: 'USD',
  sold_date: '2026-12-24',
  fees: null,
  shipping: 1.25,
  venue: null,
  sold_note: 'to a friend',
});

test('copies are sold, the sale is corrected, and they come back', async () => {
  const [item] = await upsert(row({ quantity: 3, purchase_price: 2, purchase_price_currency: 'EUR' }));
  const sell = (quantity: number) => sales.sellCollectionItem(ann.client, item!.client_id, sale(quantity));
  const sold = await sell(2);
  // `SaleInput` has no `acquired_at`: the backend fills it in, here from the time when the row was
  // created, and copies the purchase price from the row.
  expect(sold.sale).toMatchObject({
    quantity: 2,
    item_id: item!.item_id,
    purchase_price: 2,
    acquired_at: item!.created_at,
    shipping: 1.25,
    sold_date: '2026-12-24',
  });
  expect(sold.row).toMatchObject({ client_id: item!.client_id, quantity: 1 });
  // One copy is left, so two can't be sold. The backend's P0002 becomes `ROW_GONE` in `failSale`.
  expect(await failure(sell(2))).toMatchObject(GONE);
  expect((await sell(1)).row).toBeNull();

  const { client_id } = sold.sale;
  // Null clears the shipping, while `sold_note` isn't named and stays.
  const patched = await sales.updateCollectionSale(ann.client, client_id, {
    venue: 'Market',
    shipping: null,
  });
  expect(patched).toMatchObject({ venue: 'Market', shipping: null, sold_note: 'to a friend' });

  // The first row was sold out, so the copies come back as a new row whose id the caller chooses.
  // Their purchase price returns with them, since the sale has kept it.
  const clientId = crypto.randomUUID();
  const returned = await sales.returnCollectionSale(ann.client, client_id, listId, clientId);
  expect(returned).toMatchObject({
    sale: { deleted_at: expect.any(String) },
    row: { client_id: clientId, quantity: 2, purchase_price: 2 },
  });
  expect(await failure(sales.updateCollectionSale(ann.client, client_id, { venue: null }))).toMatchObject(
    GONE,
  );
  const all = await reads.fetchItemPage(ann.client, 'collection_sales', ann.id, null, null);
  const left = all.filter((row) => !row.deleted_at).map((row) => row.client_id);
  // The returned sale is a tombstone already. Its id does no harm to the request but gets no row
  // in the answer.
  expect(await sales.deleteCollectionSales(ann.client, [...left, client_id])).toHaveLength(left.length);
});

test('a newcomer has never had a list, and a removed one still counts', async () => {
  const newcomer = await signedIn('newcomer');
  const hadList = () => reads.hasEverHadCollection(newcomer.client, newcomer.id);
  expect(await hadList()).toBe(false);
  // `hasEverHadCollection` doesn't look at `deleted_at`, whereas `fetchContainers` leaves deleted
  // lists out, so the two disagree on purpose here.
  await lists.softDeleteCollection(newcomer.client, await addList(newcomer, 'Short'));
  expect(await hadList()).toBe(true);
  expect(await reads.fetchContainers(newcomer.client, newcomer.id)).toEqual({
    collections: [],
    watchlists: [],
  });
});

test('a first list that is asked for twice is made once', async () => {
  const { client, id } = await signedIn('beginner');
  // Another user's list must neither count as this user's first one nor be returned for it.
  await addList(ann, 'Not theirs');
  const ask = () => lists.createFirstCollection(client, 'My Collection');
  // Both requests are under way together, so the client can't tell that one came first; the
  // backend has to settle it. Comparing whole rows shows that both got the same list.
  const [one, other] = await Promise.all([ask(), ask()]);
  expect([one.name, other]).toEqual(['My Collection', one]);
  expect((await reads.fetchContainers(client, id)).collections).toEqual([one]);
});

test('a list or a watchlist that a device sends again is still the same one', async () => {
  const { client, id } = await signedIn('hasty');
  const clientId = crypto.randomUUID();
  // Functions rather than promises, so that each request is really sent twice, with the same
  // client id. For the list, the second insert ends in a conflict and `insertCollection` reads the
  // existing row by that id.
  const made = [
    () => lists.insertCollection(client, id, FIELDS, clientId),
    () => watchlists.createWatchlistRpc(client, 'Wanted', true, true, clientId),
  ];
  for (const make of made) expect(await make()).toEqual(await make());
  const { collections, watchlists: wanted } = await reads.fetchContainers(client, id);
  expect([collections.length, wanted.length]).toEqual([1, 1]);
});

test('the wish never to be asked for a review is kept', async () => {
  await users.setReviewOptedOut(ann.client, ann.id);
  // No filter by user: `single()` gives data for exactly one row, so this also needs the user to
  // see no row but their own.
  const { data } = await ann.client.from('users').select('review_opted_out').single();
  expect(data).toEqual({ review_opted_out: true });
});

// `isStandIn` decides the first by its status alone, and the next two by a body that isn't JSON.
// The 413 is exempt in spite of its HTML, and the 500 has a plain message that doesn't begin with
// "<".
test.each([
  {
    name: 'a proxy that can’t reach the backend',
    status: 503,
    body: '{"message":"No server"}',
    kind: 'network',
  },
  { name: 'a Wi-Fi’s login page', status: 200, body: '<html>Your room number?</html>', kind: 'network' },
  { name: 'one that comes as a refusal', status: 403, body: '<!doctype html>', kind: 'network' },
  { name: 'a proxy that takes no more', status: 413, body: '<html>Too large</html>', kind: 'server' },
  { name: 'the backend itself', status: 500, body: '{"message":"A fault"}', kind: 'server' },
])('an answer of $name counts as "$kind"', async ({ status, body, kind }) => {
  const reached = typed(clientOf(async () => new Response(body, { status })));
  expect(await failure(lists.updateCollection(reached, '1', {}))).toMatchObject({ kind });
});

test('what a newer backend sends is left out and reported, or refused as a whole', async () => {
  await upsert(row(), row());
  const [first, second] = await liveRows();
  // The first page has no usable row, since one has a bad client id and the other an object as
  // `item_id`, yet reading must go on. In the second, just the row with "yes" as its time of
  // deletion is unusable.
  const pages = [
    [
      { ...first, updated_at: '2030-01-01T00:00:00.000001+00:00', client_id: 'B7' },
      { ...first, item_id: { id: 1 } },
    ],
    [{ ...first, quantity: 0 }, { ...second, deleted_at: 'yes' }, second],
  ];
  const asked: string[] = [];
  const answer = async ({ url }: Request) => {
    asked.push(decodeURIComponent(url));
    // Once both pages are used up, any further request gets one row whose quantity isn't a number.
    // The last two checks rely on that.
    return Response.json(pages.shift() ?? [{ ...first, quantity: '2 or 3' }]);
  };
  const strange = typed(clientOf(answer));
  // Takes away what earlier tests may have reported, so that the calls read below are those of
  // this test.
  vi.mocked(recordErrorOnce).mockClear();
  expect(await reads.fetchItemPage(strange, 'collection_items', ann.id, null, null)).toEqual([
    // A row without copies counts as removed.
    { ...first, quantity: 0, deleted_at: first!.updated_at },
    second,
  ]);
  // The second request must start after the unusable page. Both of its rows carry the id of
  // `first`, so the filter has to name that one; without it the same page would be asked for
  // again.
  expect(asked[1]).toContain(`id.gt.${first!.id}`);
  expect(vi.mocked(recordErrorOnce).mock.calls.map(([error]) => (error as Error).message)).toEqual([
    "2 of 2 rows of collection_items can't be read",
    "1 of 3 rows of collection_items can't be read",
  ]);
  // The HTTP status is a good 200, but the row can't be used. What was written must be known for
  // certain, so the whole call fails instead of leaving the row out.
  expect(await failure(lists.upsertCollectionItems(strange, listId, [row()]))).toMatchObject({
    kind: 'server',
    status: 200,
  });
  // A list that were left out would be taken for a deleted one.
  expect(await failure(reads.fetchContainers(strange, ann.id))).toMatchObject({ kind: 'server' });
});
