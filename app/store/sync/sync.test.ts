// The user's changes on their way to the backend and back, with the whole store and a backend made of answers.
import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keyValueStore } from '@platform/keyValue';
import * as commands from '@app/actions/collectionActions';
import { logOut, requestLogin } from '@app/actions/loginActions';
import { setFirstListPending, setOffline } from '@app/actions/tempActions';
import { LAST_COLLECTED_KEY } from '@app/config/userData';
import { checkSessionNow } from '@app/lib/auth/checkSessionNow';
import { ensureItems } from '@app/lib/catalog/itemCache';
import { dismissNotice } from '@app/lib/notices';
import { getNotices } from '@app/lib/notices/queue';
import { setNetworkOnline } from '@app/lib/network';
import { subscribeUserData } from '@app/lib/userData/changes';
import { writerDb } from '@app/lib/userData/db';
import {
  getEntries,
  getList,
  getListRecords,
  getRow,
  getSale,
  getSyncState,
  getWatchlists,
} from '@app/lib/userData/reads';
import { aList, aRow, aServerRow, aServerSale } from '@app/lib/userData/testing/collection';
import { commitSync, createList, wipe, writeRows } from '@app/lib/userData/writes';
import { removeListImage } from '@app/services/listImages';
import * as backend from '@app/services/userData';
import { OVERLAP_MS } from './cursor';
import { mergeItemPage } from './merge';

// Vitest moves these calls above the imports, so the modules imported at the top already get the
// replacements.
vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
// Without a factory, and unless a `__mocks__` folder has its own version, the functions become
// mocks that return undefined. A test that depends on their answer has to set it.
vi.mock('@app/lib/catalog/itemCache');
vi.mock('@app/lib/auth/checkSessionNow');
vi.mock('@app/services/listImages', () => ({ removeListImage: vi.fn() }));
vi.mock('@app/services/userData', async (original) => {
  // The error class and its converter stay real, because the code under test tells failures apart
  // with them. Everything else is a bare mock. A backend function that isn't in the lists below
  // doesn't exist for the code under test, so a newly used one has to be added.
  const { toUserDataError, UserDataError } = await original<typeof backend>();
  const names = [
    'fetchContainers',
    'fetchItemPage',
    'fetchItems',
    'hasEverHadCollection',
    'insertCollection',
  ];
  const more = [
    'createFirstCollection',
    'updateCollection',
    'softDeleteCollection',
    'upsertCollectionItems',
    'createWatchlistRpc',
  ];
  const others = ['insertWatchlistItems', 'removeWatchlistItems', 'deleteCollectionSales'];
  const calls = [...names, ...more, ...others].map((name) => [name, vi.fn()]);
  return { toUserDataError, UserDataError, ...Object.fromEntries(calls) };
});

/**
 * One store, one database and one set of workers serve the whole file. What a test leaves behind
 * reaches the next one unless the hooks below clear it away.
 */
const { startWorkers, store } = await import('../index');
await startWorkers();

/**
 * Ends in 1 on purpose: tests that need a second copy replace that digit with 2.
 */
const CLIENT = '00000000-0000-4000-8000-000000000001';
/**
 * A moment in the first minute of 2026, so T(2) is 00:00:02 on 1 January. That is months before
 * the clock that `beforeEach` sets.
 */
const T = (second: number) => new Date(Date.UTC(2026, 0, 1, 0, 0, second)).toISOString();
const serverList = (id: number, fields = {}) => ({
  ...{ id, name: `List ${id}`, description: null, image: null, is_public: true },
  ...{ created_at: T(1), updated_at: T(1), ...fields },
});
/**
 * The kind doubles as the message. Tests that need another last argument, such as 401 or 500,
 * build the error themselves.
 */
const failure = (kind: backend.UserDataErrorKind, code = '') =>
  new backend.UserDataError(kind, kind, code, 0);

/**
 * Rejects `nothing` with a timeout, so that whatever still waits for it can end.
 */
let release: () => void;
/** An answer that doesn't come before the test is over. */
let nothing: Promise<never>;

/** Returns the text keys of the pending notices, and dismisses them. */
function notices(): string[] {
  // The queue is read once, before the dismissals, and the result is made from that reading. A
  // notice that isn't a text is named by its kind, such as `added`.
  const { queue } = getNotices();
  for (const { id } of queue) dismissNotice(id);
  return queue.map((notice) =>
    notice.type !== 'text'
      ? notice.kind
      : typeof notice.message === 'string'
        ? notice.message
        : notice.message.messageKey,
  );
}

/** Lets the backend answer and everything that follows from it happen. */
const answered = () => vi.advanceTimersByTimeAsync(10);

/**
 * Ten seconds leave room for the first retries after a failure. The callback must have come
 * exactly once by then, so a sync that hangs fails the test here.
 */
const synced = async () => {
  const done = vi.fn();
  store.dispatch(commands.syncUserData('pull', done));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(done).toHaveBeenCalledTimes(1);
};

beforeEach(async () => {
  // Months count from zero, so this is 1 June 2026.
  vi.useFakeTimers({ now: Date.UTC(2026, 5, 1) });
  // This also removes the answers that the last test has set, so the defaults below must come
  // after it.
  vi.resetAllMocks();
  nothing = new Promise((_, reject) => (release = () => reject(failure('timeout'))));
  // The promise is rejected after every test, also when nobody has used it; without a handler that
  // would be an unhandled rejection.
  nothing.catch(() => {});
  // The backend that tests start from has list 1, no watchlists and no copies.
  vi.mocked(backend.fetchContainers).mockResolvedValue({ collections: [serverList(1)], watchlists: [] });
  vi.mocked(backend.fetchItemPage).mockResolvedValue([]);
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([]);
  // Signing in starts the first sync. It is through before the test begins, and its notices are
  // dismissed so that they don't show up in the test's own.
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await answered();
  notices();
});

// The order matters: requests that still hang are released first, then the user leaves, then the
// outbox is emptied, or the next test's sign-in as ann would deliver what this one left. Real
// timers come last, since the clock can be advanced only while it is fake.
afterEach(async () => {
  setNetworkOnline(true);
  release();
  store.dispatch(logOut());
  writerDb().run('DELETE FROM outbox');
  store.dispatch(setOffline(false));
  // Lets the work that still runs for the former user end.
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
});

test('a copy is there and saved when the dispatch returns, and dated once the backend has it', async () => {
  const row = aServerRow(CLIENT, 7);
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([row]);
  store.dispatch(commands.editRows('1', [aRow(CLIENT)]));
  // There is no await between the dispatch and this line, so it proves that the copy was written
  // synchronously and not after the answer.
  expect([getRow(CLIENT)?.quantity, notices()]).toEqual([1, ['toasts:collection.saved']]);
  await answered();
  expect(vi.mocked(backend.upsertCollectionItems).mock.lastCall?.slice(0, 2)).toEqual([
    '1',
    [expect.objectContaining({ quantity: 1 })],
  ]);
  // The id and the date can only come from the backend's row: the device had neither when it wrote
  // the copy.
  expect(getRow(CLIENT)).toMatchObject({ id: 7, createdAt: row.created_at });

  vi.mocked(backend.upsertCollectionItems).mockRejectedValue(failure('not_found', 'ROW_GONE'));
  // A quantity of 0 removes the copy.
  store.dispatch(commands.editRows('1', [aRow(CLIENT, { quantity: 0 })], { silent: true }));
  expect(getRow(CLIENT)).toBeUndefined();
  await answered();
  // The rollback has to bring back the row as the first answer left it, with id 7 and its date,
  // and not as it was first written.
  expect(getRow(CLIENT)).toMatchObject({ id: 7, quantity: 1, createdAt: row.created_at });
  // The edit was silent, so the failure is all that the user hears of it. The code ROW_GONE
  // selects this text instead of the general one.
  expect(notices()).toEqual(['toasts:collection.rowGone']);
});

test('a sale whose removal fails comes back with its times', async () => {
  const sale = aServerSale(CLIENT, 7);
  // Puts the sale on the device the way a sync would, so that it has an id and times that can get
  // lost.
  mergeItemPage('ann', 'collection_sales', [sale]);
  vi.mocked(backend.deleteCollectionSales).mockRejectedValue(failure('not_found'));
  store.dispatch({ type: 'DELETE_SALE_SAGA', clientId: CLIENT });
  expect(getSale(CLIENT)).toBeUndefined();
  await answered();
  expect(getSale(CLIENT)).toMatchObject({ id: 7, createdAt: sale.created_at, updatedAt: sale.updated_at });
});

/**
 * One array for each request, with the quantities of its rows: [[2], [3]] is two requests of one
 * row, [[2, 2]] is one request of two.
 */
const upserted = () =>
  vi.mocked(backend.upsertCollectionItems).mock.calls.map(([, rows]) => rows.map(({ quantity }) => quantity));

test('a change without an answer stays, and goes out with those behind it once the server is back', async () => {
  const lost = failure('network');
  // Just the first request loses the network. As `fetchItems` fails too, the device can't find out
  // whether that change arrived.
  vi.mocked(backend.upsertCollectionItems).mockRejectedValueOnce(lost);
  vi.mocked(backend.fetchItems).mockRejectedValue(lost);
  const add = (quantity: number) =>
    store.dispatch(commands.editRows('1', [aRow(crypto.randomUUID(), { quantity })], { silent: true }));
  for (const quantity of [2, 3, 4]) add(quantity);
  await answered();
  const stored = () =>
    writerDb()
      .all<{ quantity: number }>('SELECT quantity FROM collection_items')
      .map(({ quantity }) => quantity);
  // All three copies are kept and nobody is told of a failure, since the outcome is open. The app
  // counts as offline.
  expect([stored(), notices(), store.getState().tempReducer.offline]).toEqual([[2, 3, 4], [], true]);
  // What is changed from here on is refused.
  add(5);
  await answered();
  expect([stored(), notices()]).toEqual([[2, 3, 4], ['toasts:general.offlineNotSaved']]);
  // The copies with 3 and 4 haven't been tried: they wait behind the one whose fate is unknown.
  // The one with 5 was rolled back and isn't sent later either.
  expect(upserted()).toEqual([[2]]);

  // Now the backend can be asked, and it has none of the copies. So the change with 2 is sent a
  // second time, and 3 and 4 follow in their order.
  vi.mocked(backend.fetchItems).mockResolvedValue([]);
  store.dispatch(setOffline(false));
  await answered();
  expect([upserted(), notices()]).toEqual([[[2], [2], [3], [4]], []]);
});

test('a change that had arrived without an answer isn’t sent again, and another device’s isn’t undone', async () => {
  const OTHER = CLIENT.replace(/1$/, '2');
  writeRows('1', [aRow(CLIENT, { id: 7 }), aRow(OTHER, { id: 8 })]);
  // After a timeout the change may or may not have arrived, so the backend's rows have to decide.
  vi.mocked(backend.upsertCollectionItems).mockRejectedValueOnce(failure('timeout'));
  // The first copy has the 2 that was sent, so the change did arrive. The second has 9, which this
  // device never sent, so another one has changed it since.
  const [arrived, theirs] = [aServerRow(CLIENT, 7, { quantity: 2 }), aServerRow(OTHER, 8, { quantity: 9 })];
  vi.mocked(backend.fetchItems).mockResolvedValue([arrived, theirs]);
  store.dispatch(commands.editRows('1', [aRow(CLIENT, { quantity: 2 }), aRow(OTHER, { quantity: 2 })]));
  notices();
  await answered();
  // One request in total, so nothing was repeated. The user is told because the 9 isn't what they
  // had entered.
  expect([upserted(), notices()]).toEqual([[[2, 2]], ['toasts:collection.lastChangeUnsure']]);
});

test('the last word on changes that fail one after the other is that they did', async () => {
  // Each request takes half a second to fail, which is longer than the 300 ms between the
  // additions. So a new success is announced while earlier failures are still to come.
  vi.mocked(backend.upsertCollectionItems).mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    throw failure('not_found');
  });
  const claimed = () => getNotices().queue.map(({ type, kind }) => `${type} ${kind}`);
  for (let add = 0; add < 3; add++) {
    store.dispatch(commands.editRows('1', [aRow(crypto.randomUUID())]));
    expect(claimed()).toContain('text success');
    await vi.advanceTimersByTimeAsync(300);
  }
  // The additions are made at 0, 300 and 600 ms, and the clock ends at 1900 ms, when the last
  // failure is in. The claims of success must be gone, and the failures leave a single notice.
  await vi.advanceTimersByTimeAsync(1000);
  expect(claimed()).toEqual(['text error']);
});

test('a new list is known by both its ids at the same moment, and its copies wait for it', async () => {
  let create!: (row: ReturnType<typeof serverList>) => void;
  // The list's creation stays open until the test calls `create`, so the copy is added while the
  // list has just its temporary id.
  vi.mocked(backend.insertCollection).mockReturnValue(new Promise((resolve) => (create = resolve)));
  store.dispatch(commands.createList({ id: '-90', name: 'New' }));
  store.dispatch(commands.setSelectedListId('-90'));
  store.dispatch(commands.editRows('-90', [aRow(CLIENT)]));
  await answered();
  expect([getRow(CLIENT)?.listId, backend.upsertCollectionItems]).toEqual(['-90', expect.any(Function)]);
  // Sending the copy now would name a list that the backend doesn't know.
  expect(backend.upsertCollectionItems).not.toHaveBeenCalled();

  const seen = new Set<string>();
  // Looks the list up by the id that the store knows at that moment. If the alias and the renamed
  // list became visible in separate steps, a look in between would record `missing`.
  const look = () => {
    const known = store.getState().tempReducer.idAliases['-90'] ?? '-90';
    seen.add(getList(known) ? 'there' : 'missing');
  };
  // Looks at the data like a screen does, after the step that changed it.
  const leave = [subscribeUserData(() => queueMicrotask(look)), store.subscribe(() => queueMicrotask(look))];
  // From here on a sync finds list 57 at the backend as well.
  vi.mocked(backend.fetchContainers).mockResolvedValue({
    collections: [serverList(1), serverList(57)],
    watchlists: [],
  });
  create(serverList(57));
  await answered();
  for (const end of leave) end();
  expect([...seen]).toEqual(['there']);
  // The copy was queued for -90 but goes out with the id from the answer, and the selection has
  // moved along too.
  expect(vi.mocked(backend.upsertCollectionItems).mock.lastCall?.[0]).toBe('57');
  expect(store.getState().listReducer.selectedListId).toBe('57');
});

test('a list that can’t be created takes its copies along, and says so once', async () => {
  vi.mocked(backend.insertCollection).mockRejectedValue(failure('not_allowed'));
  store.dispatch(commands.createList({ id: '-91', name: 'Bad', silent: true }));
  store.dispatch(commands.editRows('-91', [aRow(CLIENT)], { silent: true }));
  await answered();
  // The copy could never be sent without its list, so it is rolled back with it. Its own failure
  // adds no second notice.
  expect([getList('-91'), getRow(CLIENT), notices()]).toEqual([
    undefined,
    undefined,
    ['toasts:collection.textNotAllowed'],
  ]);
});

test('what was unsent when the backend ended the session goes out at the next sign-in of the same user', async () => {
  vi.mocked(backend.fetchItems).mockResolvedValue([]);
  vi.mocked(backend.upsertCollectionItems).mockReturnValue(nothing);
  store.dispatch(commands.editRows('1', [aRow(CLIENT)]));
  await answered();
  const signIn = async (uid: string) => {
    // `sessionEnded` is what sets this apart from the plain logout in `afterEach`: the unsent
    // changes have to survive it.
    store.dispatch(logOut({ sessionEnded: true }));
    // Clears the recorded calls but keeps the answer, so the count returned below is that of this
    // sign-in alone.
    vi.mocked(backend.upsertCollectionItems).mockClear();
    store.dispatch(requestLogin({ uid, username: uid }));
    await synced();
    return [getRow(CLIENT)?.quantity, vi.mocked(backend.upsertCollectionItems).mock.calls.length];
  };
  // Ends the request of the former session with a timeout, before anybody else signs in.
  release();
  // Another user neither sees ann's copy nor sends it, and it must still be there for her
  // afterwards.
  expect(await signIn('bob')).toEqual([undefined, 0]);
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([aServerRow(CLIENT, 7)]);
  expect(await signIn('ann')).toEqual([1, 1]);
  expect(getRow(CLIENT)?.id).toBe(7);
  // By now the change has been delivered, so nothing goes out again. The copy is missing because
  // this backend lists no copies in its pages.
  expect(await signIn('ann')).toEqual([undefined, 0]);
});

/** Changes that their page has left to the next one; nothing is sent until the user signs in again. */
async function leaveUnsent(...changes: Parameters<typeof store.dispatch>[0][]): Promise<void> {
  // The requests never get a useful answer, so the changes are still in the outbox when the
  // session ends.
  vi.mocked(backend.upsertCollectionItems).mockReturnValue(nothing);
  vi.mocked(backend.insertCollection).mockReturnValue(nothing);
  for (const change of changes) store.dispatch(change);
  await answered();
  store.dispatch(logOut({ sessionEnded: true }));
  // The timeout comes after the session has ended, so the former page can't settle its changes any
  // more.
  release();
  await answered();
  notices();
  // Removes both the hanging answer and the recorded calls. Tests that follow set their own
  // answers, and count just what is sent after the new sign-in.
  for (const call of [backend.upsertCollectionItems, backend.insertCollection]) vi.mocked(call).mockReset();
}

const rowEdit = (clientId: string, quantity: number, listId = '1') =>
  commands.editRows(listId, [aRow(clientId, { quantity })], { silent: true });

/** The backend has these copies, for a sync as well as for a look at single ones. */
function backendHas(...rows: backend.ServerItemRow[]): void {
  vi.mocked(backend.fetchItems).mockResolvedValue(rows);
  // The rows come on the first page of `collection_items`. Any later page is empty, which ends the
  // paging, and so are the other tables.
  vi.mocked(backend.fetchItemPage).mockImplementation(
    async (table, _, __, after) => (table === 'collection_items' && !after ? rows : []) as never,
  );
}

test.each([
  { name: 'a server error', spoilt: new backend.UserDataError('', 'server', '', 500) },
  { name: 'a lost network', spoilt: failure('network') },
])('what an earlier page had left is delivered in spite of $name', async ({ spoilt }) => {
  await leaveUnsent(rowEdit(CLIENT, 1));
  // The first look at whether the change had arrived fails and the second finds nothing. The
  // change must wait for that second look, then go out once.
  vi.mocked(backend.fetchItems).mockRejectedValueOnce(spoilt).mockResolvedValue([]);
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([aServerRow(CLIENT, 7)]);
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await synced();
  expect(backend.upsertCollectionItems).toHaveBeenCalledTimes(1);
  expect([getRow(CLIENT)?.id, notices()]).toEqual([7, []]);
});

test('what an earlier page had left is named at once when another device has removed its row', async () => {
  await leaveUnsent(rowEdit(CLIENT, 1));
  vi.mocked(backend.fetchItems).mockResolvedValue([]);
  const gone = new backend.UserDataError('', 'not_found', 'ROW_GONE', 500);
  vi.mocked(backend.upsertCollectionItems).mockRejectedValue(gone);
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  // Waits 10 ms and not a whole sync, since the user should hear of it without delay.
  await answered();
  // For a change from an earlier page the text is this one, not the `rowGone` that a change made
  // just now would get.
  expect(notices()).toEqual(['toasts:collection.lastChangeUnsure']);
  expect(backend.upsertCollectionItems).toHaveBeenCalledTimes(1);
});

test('a "+" is sent as one, and the device takes over what another has added meanwhile', async () => {
  commitSync(T(1), 1);
  // The device has 5 and the user makes it 6, while another device has brought the backend to 9.
  writeRows('1', [aRow(CLIENT, { id: 7, quantity: 5 })]);
  const theirs = aServerRow(CLIENT, 7, { quantity: 9 });
  backendHas(theirs);
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([theirs]);
  store.dispatch(commands.editRows('1', [{ ...aRow(CLIENT, { quantity: 6 }), isCountedOn: true }]));
  await answered();
  // The fourth argument names the rows whose quantity was counted on from the former one, which is
  // how the request differs from one that sets the quantity to 6.
  expect(vi.mocked(backend.upsertCollectionItems).mock.lastCall?.[3]).toEqual([CLIENT]);
  // The device takes the 9 of the answer and doesn't keep its own 6.
  expect(getRow(CLIENT)?.quantity).toBe(9);
});

test('after a sign-in the device shows what is unsent, but not over what has been changed since', async () => {
  const OTHER = CLIENT.replace(/1$/, '2');
  writeRows('1', [aRow(OTHER, { id: 8 })]);
  // Three changes are left: the first copy with 1, then the second with 2 and with 3.
  await leaveUnsent(rowEdit(CLIENT, 1), rowEdit(OTHER, 2), rowEdit(OTHER, 3));
  backendHas(aServerRow(CLIENT, 7, { quantity: 5 }), aServerRow(OTHER, 8, { quantity: 2 }));
  // The answer takes 20 seconds and `synced` waits 10, so the check below sees the device while
  // the request is still open.
  vi.mocked(backend.upsertCollectionItems).mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve, 20_000, [])),
  );
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await synced();
  // The first copy shows the backend's 5, not the unsent 1. The backend has the second copy's 2
  // already, so that change isn't repeated; its 3 is still unsent, so it is shown and is the sole
  // request.
  expect([getRow(CLIENT)?.quantity, getRow(OTHER)?.quantity, upserted()]).toEqual([5, 3, [[3]]]);
});

test('what another device has overtaken stays in the outbox until the user hears of it', async () => {
  const OTHER = CLIENT.replace(/1$/, '2');
  writeRows('1', [aRow(CLIENT, { id: 7 }), aRow(OTHER, { id: 8 })]);
  await leaveUnsent(rowEdit(CLIENT, 2), rowEdit(OTHER, 2));
  // The first copy has 9 at the backend instead of the 2 that was left, so another device has
  // overtaken it. The second is as it was before the change, which can still be sent.
  backendHas(aServerRow(CLIENT, 7, { quantity: 9 }), aServerRow(OTHER, 8));
  vi.mocked(backend.upsertCollectionItems).mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve, 20_000, [])),
  );
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await synced();
  const outbox = () => writerDb().all('SELECT seq FROM outbox').length;
  // At this point the request is open. The overtaken change must still be stored: if the page died
  // now, the next one could still tell the user.
  expect([outbox(), notices()]).toEqual([2, []]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect([outbox(), notices()]).toEqual([0, ['toasts:collection.lastChangeUnsure']]);
});

test('after a refused change the next one of the same copies is still delivered', async () => {
  writeRows('1', [aRow(CLIENT, { id: 7 })]);
  await leaveUnsent(rowEdit(CLIENT, 2), rowEdit(CLIENT, 3));
  backendHas(aServerRow(CLIENT, 7));
  // The first change is refused for good and the second accepted. A failure must not take along
  // what was queued behind it.
  vi.mocked(backend.upsertCollectionItems).mockRejectedValueOnce(failure('server')).mockResolvedValue([]);
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await synced();
  expect(upserted()).toEqual([[2], [3]]);
});

test('a new list waits for a token that can’t be renewed now, and so do its copies', async () => {
  await leaveUnsent(commands.createList({ id: '-93', name: 'New' }), rowEdit(CLIENT, 1, '-93'));
  vi.mocked(backend.fetchItems).mockResolvedValue([]);
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([]);
  // With `refresh_failed` below, this refusal says nothing about the list itself: the token just
  // couldn't be renewed yet. So the creation is tried again and then gets id 57.
  const refusal = new backend.UserDataError('', 'server', 'PGRST303', 401);
  vi.mocked(backend.insertCollection).mockRejectedValueOnce(refusal).mockResolvedValue(serverList(57));
  vi.mocked(checkSessionNow).mockResolvedValue('refresh_failed');
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await synced();
  // The copy went out once and under the new id, never under -93.
  expect(vi.mocked(backend.upsertCollectionItems).mock.calls.map(([listId]) => listId)).toEqual(['57']);
});

test('when the session is over, what was unsent stays for the next one and holds up nothing else', async () => {
  await leaveUnsent(commands.createList({ id: '-94', name: 'New' }));
  vi.mocked(backend.upsertCollectionItems).mockResolvedValue([]);
  vi.mocked(backend.insertCollection).mockRejectedValue(
    new backend.UserDataError('', 'server', 'PGRST303', 401),
  );
  // Unlike `refresh_failed`, this answer means that there is no session to wait for.
  vi.mocked(checkSessionNow).mockResolvedValue('none');
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await synced();
  store.dispatch(rowEdit(CLIENT, 1, '-94'));
  store.dispatch(rowEdit(CLIENT.replace(/1$/, '2'), 2));
  await answered();
  // The copy in list 1 is sent although the new list is stuck. The copy in -94 waits for its list
  // and stays visible, and no failure is announced.
  expect([upserted(), getRow(CLIENT)?.listId, notices()]).toEqual([[[2]], '-94', []]);
  // The two that remain are the creation of the list and the copy in it.
  expect(writerDb().all('SELECT seq FROM outbox')).toHaveLength(2);
});

test('what a dead page had added goes, also when changes of it and of its list get in the way', async () => {
  const OTHER = CLIENT.replace(/1$/, '2');
  const left = () => [CLIENT, OTHER].filter(getRow);
  writeRows('1', [aRow(CLIENT), aRow(OTHER)]);
  commitSync(T(1), 1);
  // The removal is refused, so its rollback would put back a copy that the backend doesn't have.
  vi.mocked(backend.upsertCollectionItems).mockRejectedValueOnce(failure('not_found', 'ROW_GONE'));
  store.dispatch(commands.editRows('1', [aRow(CLIENT, { quantity: 0 })]));
  expect(left()).toEqual([OTHER]);
  // The change of the list stays open for the rest of the test, so the cleanup has to work while
  // it is pending.
  vi.mocked(backend.updateCollection).mockReturnValue(nothing);
  store.dispatch(commands.editList({ listId: '1', name: 'Binder' }));
  await answered();
  // The second copy wasn't changed by anybody. It goes as well, because the backend doesn't list
  // it.
  expect(left()).toEqual([]);
});

test('nothing that was begun for one user is told, sent or put back for the next', async () => {
  let refuse!: (error: Error) => void;
  // The first request hangs, and the new name of the list queues up behind it.
  vi.mocked(backend.upsertCollectionItems).mockReturnValue(new Promise((_, reject) => (refuse = reject)));
  store.dispatch(commands.editRows('1', [aRow(CLIENT)], { silent: true }));
  store.dispatch(commands.editList({ listId: '1', name: 'Mine', silent: true }));
  await answered();
  store.dispatch(requestLogin({ uid: 'bob', username: 'bob' }));
  await answered();
  // The refusal of ann's change arrives when bob's data is on the device. A rollback now would
  // write her copy into his data.
  refuse(failure('server'));
  await answered();
  expect([getSyncState().userId, getRow(CLIENT), getList('1')?.name, notices()]).toEqual([
    'bob',
    undefined,
    'List 1',
    [],
  ]);
  // The queued name must not go out either, or it would be sent in bob's session.
  expect(backend.updateCollection).not.toHaveBeenCalled();
});

test('scanned cards are refused when their user has left while the catalogue was asked', async () => {
  let found!: () => void;
  // Holds the command at the point where it waits for the catalogue, so that the user can change
  // in between.
  vi.mocked(ensureItems).mockReturnValue(new Promise((resolve) => (found = resolve)));
  const answer = vi.fn();
  store.dispatch(commands.addToListBulk2025('1', { scan: { cardId: '100' } }, answer));
  store.dispatch(logOut());
  // The same user comes back, so comparing user ids wouldn't be enough: the command belongs to an
  // earlier session all the same.
  store.dispatch(requestLogin({ uid: 'ann', username: 'ann' }));
  await answered();
  found();
  await answered();
  expect(answer.mock.calls).toEqual([['Refused']]);
});

test('a change of a list that a dead page never created is said to have failed', async () => {
  // Writes the list straight to the database, without a change in the outbox. So nothing will ever
  // give -92 an id from the backend, and a change that waits for one has to fail.
  createList(aList('-92'));
  store.dispatch(commands.editRows('-92', [aRow(CLIENT)], { silent: true }));
  await answered();
  expect([getList('-92'), notices()]).toEqual([undefined, ['toasts:collection.errorUpdatingList']]);
});

test('an edit that changes nothing leaves a list hidden that another device has hidden', async () => {
  store.dispatch(commands.editList({ listId: '1', name: 'List 1' }));
  await answered();
  // The request holds the name alone. If it carried the device's idea of who may see the list, it
  // would undo what the other device has set.
  expect(backend.updateCollection).toHaveBeenCalledWith('1', { name: 'List 1' });
});

test('a picture stays while another list shows it', async () => {
  // Both lists show the same picture, so removing list 2 must leave the file for list 1.
  for (const id of ['1', '2']) createList({ ...aList(id), image: 'shared' });
  store.dispatch(commands.removeList('2'));
  await answered();
  expect(removeListImage).not.toHaveBeenCalled();
});

test('a picture goes once no list can show it: at once, or after a sync when nobody knows', async () => {
  const edit = (image: string) => store.dispatch(commands.editList({ listId: '1', name: 'Binder', image }));
  vi.mocked(backend.updateCollection).mockResolvedValueOnce(serverList(1, { image: 'first' }));
  edit('first');
  await answered();
  vi.mocked(backend.updateCollection).mockResolvedValueOnce(serverList(1, { image: 'second' }));
  edit('second');
  await answered();
  // The second edit was confirmed with another picture, so no list shows the first one any more
  // and it can go at once.
  expect(vi.mocked(removeListImage).mock.calls).toEqual([['ann', 'first']]);

  // The backend has kept the change, but its answer never came.
  const kept = serverList(1, { image: 'third' });
  vi.mocked(backend.fetchContainers).mockResolvedValue({ collections: [kept], watchlists: [] });
  vi.mocked(backend.updateCollection).mockRejectedValueOnce(failure('timeout'));
  edit('third');
  // After the timeout the backend may hold either picture, so neither may be deleted yet.
  expect(removeListImage).toHaveBeenCalledTimes(1);
  await synced();
  expect(getList('1')!.image).toBe('third');
  // The sync has shown that the backend has `third`, which settles that `second` is no longer in
  // use.
  expect(vi.mocked(removeListImage).mock.calls.slice(1)).toEqual([['ann', 'second']]);
});

test('requests during a sync lead to one more, after which all who asked are told', async () => {
  // Completes a sync first, so that the requests below are all that is counted.
  await synced();
  vi.mocked(backend.fetchItemPage).mockClear();
  const done = [vi.fn(), vi.fn(), vi.fn()];
  for (const each of done) store.dispatch(commands.syncUserData('pull', each));
  await vi.advanceTimersByTimeAsync(100);
  expect(done.map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
  // The first request starts a sync, and the other two share one more after it. Two syncs of three
  // tables make six pages.
  expect(backend.fetchItemPage).toHaveBeenCalledTimes(2 * 3);
});

test.each<{ name: string; pause?: number; first?: string; fails?: boolean; held?: boolean; cursor: string }>([
  { name: 'a quick sync goes on from all that it saw', first: T(2), cursor: T(9) },
  {
    name: 'after a long sleep, from where the first table ended',
    pause: OVERLAP_MS + 1,
    first: T(2),
    cursor: T(2),
  },
  { name: 'or from where it began', pause: OVERLAP_MS + 1, cursor: T(0) },
  { name: 'also after a table that couldn’t be read', first: T(2), fails: true, cursor: T(0) },
  { name: 'or from copies that the user was changing', first: T(2), held: true, cursor: T(2) },
])('$name', async ({ pause = 0, first, fails, held, cursor }) => {
  // The sync starts from T(0). The cursor must never pass a change that this sync may have missed,
  // or later syncs would not ask for it; the cases differ in how far it may move.
  commitSync(T(0), 1);
  if (held) {
    // The edit stays pending during the sync, so the copy on the page is one that the user is
    // changing.
    vi.mocked(backend.upsertCollectionItems).mockReturnValue(nothing);
    store.dispatch(rowEdit(CLIENT, 2));
  }
  // The sale at T(9) is the latest thing the sync can see. The cursor may get there in the quick
  // case; otherwise it stays at the copy's T(2), or at T(0) without one or after a failed table.
  const pages: Partial<Record<string, unknown[]>> = {
    collection_items: first ? [aServerRow(CLIENT, 7, { updated_at: first })] : [],
    collection_sales: [{ ...aServerRow(CLIENT, 8, { updated_at: T(9) }), deleted_at: T(9) }],
  };
  vi.mocked(backend.fetchItemPage).mockImplementation(async (table, _, __, after) => {
    if (table === 'watchlist') {
      // Moves the date without firing timers, as if the device had slept during the request. One
      // millisecond more than the overlap is enough to count as long.
      vi.setSystemTime(Date.now() + pause);
      if (fails) throw failure('server');
    }
    return (after ? [] : (pages[table] ?? [])) as never;
  });
  await synced();
  // Compares moments, since the same time may be written in more than one way.
  expect(Date.parse(getSyncState().cursor!)).toBe(Date.parse(cursor));
});

test('a sync that loses the network tries twice more before the app counts as offline', async () => {
  vi.mocked(backend.fetchContainers).mockClear().mockRejectedValue(failure('network'));
  store.dispatch(commands.syncUserData('pull'));
  await vi.advanceTimersByTimeAsync(3900);
  expect([backend.fetchContainers, store.getState().tempReducer.offline]).toEqual([expect.anything(), false]);
  // The first try and one more have failed by 3.9 seconds. The third comes before 4.1 seconds, and
  // its failure is what sets the app offline.
  expect(backend.fetchContainers).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(200);
  expect(backend.fetchContainers).toHaveBeenCalledTimes(3);
  expect(store.getState().tempReducer.offline).toBe(true);
});

test('a sync that the server has spoilt is tried again by itself, less and less often', async () => {
  const spoilt = vi.mocked(backend.fetchContainers).mockClear().mockRejectedValue(failure('timeout'));
  store.dispatch(commands.syncUserData('session'));
  const triesWithin = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    return spoilt.mock.calls.length;
  };
  // The waits add up: one try by 4.9 s, the second by 5.1 s, and still two at 19.1 s. So the
  // second pause is at least 14 seconds, after a first one of about five.
  expect([await triesWithin(4900), await triesWithin(200), await triesWithin(14_000)]).toEqual([1, 2, 2]);
  // Set before the third try, which comes within the next second and needs no new request from the
  // user.
  spoilt.mockResolvedValue({ collections: [serverList(1, { name: 'At last' })], watchlists: [] });
  await triesWithin(1000);
  expect(getList('1')!.name).toBe('At last');
});

test('a new account gets its first list, and an old one that has none stays without', async () => {
  vi.mocked(backend.fetchContainers).mockResolvedValue({ collections: [], watchlists: [] });
  // The creation never gets an answer, so the list that is checked at the end is the one that the
  // device made by itself.
  vi.mocked(backend.createFirstCollection).mockReturnValue(nothing);
  await synced();
  // An account that once had a list has deleted it on purpose, as far as this answer tells, so
  // none is made.
  vi.mocked(backend.hasEverHadCollection).mockResolvedValueOnce(true);
  store.dispatch(setFirstListPending(true, 'ann'));
  await answered();
  expect(getListRecords()).toEqual([]);

  vi.mocked(backend.hasEverHadCollection).mockResolvedValueOnce(false);
  store.dispatch(setFirstListPending(true, 'ann'));
  await answered();
  const [list] = getListRecords();
  // The new list is also selected, although it has just the id that the device gave it.
  expect([list?.name, store.getState().listReducer.selectedListId]).toEqual(['My Collection', list?.id]);
});

test('a watchlist that can’t be created gives the default back and takes its first card along', async () => {
  const row = {
    id: 3,
    name: 'Old',
    is_default: true,
    is_public: true,
    link_key: 'key',
    created_at: T(1),
    updated_at: T(1),
  };
  vi.mocked(backend.fetchContainers).mockResolvedValue({ collections: [], watchlists: [row] });
  await synced();
  vi.mocked(backend.createWatchlistRpc).mockRejectedValue(failure('not_found'));
  store.dispatch(
    commands.createWatchlist({ name: ' New ', makeDefault: true, addItemId: '100', notify: true }),
  );
  const shown = () => [...getWatchlists().values()].map(({ name, isDefault }) => `${name} ${isDefault}`);
  // The name is trimmed, and the default has moved to the new watchlist before any answer.
  expect(shown()).toEqual(['New true', 'Old false']);
  expect(notices()).toEqual(['added']);
  await answered();
  // Removing the new watchlist isn't enough: the former one has to become the default again, or
  // there would be none.
  expect(shown()).toEqual(['Old true']);
  expect(notices()).toEqual(['toasts:watchlist.failed']);
});

test('what another device watched first doesn’t come back when its removal fails', async () => {
  const row = { id: 3, name: 'Old', is_default: true, is_public: true, link_key: 'key' };
  vi.mocked(backend.fetchContainers).mockResolvedValue({
    collections: [],
    watchlists: [{ ...row, created_at: T(1), updated_at: T(1) }],
  });
  await synced();
  // A sync from here on leaves alone what it hears nothing of.
  commitSync(T(1), 1);
  // The backend reports the entry as conflicted: another device has watched the card already, so
  // this device's entry was not the one stored.
  vi.mocked(backend.insertWatchlistItems).mockImplementation(async (_, __, [entry]) => ({
    rows: [],
    conflicted: [entry!.clientId],
  }));
  vi.mocked(backend.removeWatchlistItems).mockRejectedValue(failure('not_found'));
  store.dispatch(commands.addToWatchlist('3', '100'));
  // Removed before the addition has been answered, so both changes are pending at the same time.
  store.dispatch(commands.removeFromWatchlist('3', '100'));
  await answered();
  // The failed removal would normally put the entry back. Here it would put back one that the
  // backend never took from this device.
  expect(getEntries('3').size).toBe(0);
});

test('a device that holds somebody else’s data takes no change', () => {
  // The device's data now belongs to nobody while ann is still signed in, which is the state in
  // which a command gets no context.
  wipe();
  createList(aList('1'));
  const answer = vi.fn();
  store.dispatch(commands.editRows('1', [aRow(CLIENT)]));
  store.dispatch(commands.watchlistBulkAdd('1', ['100'], answer));
  // Nothing is awaited, so the refusal is immediate. The second command's caller gets `Refused`
  // and not `Error`, because the user has been told, and the two commands leave a single notice.
  expect([getRow(CLIENT), notices(), answer.mock.calls]).toEqual([
    undefined,
    ['toasts:auth.signingIn'],
    [['Refused']],
  ]);
});

test('the progress that the next start would begin with goes with its user, whatever screen is in front', () => {
  keyValueStore().set(LAST_COLLECTED_KEY, '{"question":"6/3/ann","answer":[[1,12]]}');
  store.dispatch(logOut());
  // Checked right after the dispatch: the entry must be gone by then, not after some later work of
  // the logout.
  expect(keyValueStore().keys('sets.')).toEqual([]);
});
