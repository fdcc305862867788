/*
 * Runs the collection's write functions on a test double of the SQLite platform module and checks
 * what the read functions return afterwards. The tests share one database, which is emptied and
 * given the lists '1' and '2' before each of them. Besides the stored values, many tests look at
 * the change signals: notifications to subscribers, the stored sequence number, the counters for
 * ownership and the journal of a list. Failing writes are provoked on purpose, to show that they
 * are undone as a whole.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { counters, getOwned, listCounter, listJournalSince, subscribeUserData } from '../changes';
import { currentChangeSeq, write, writerDb } from '../db';
import {
  getCardCountsInList,
  getCardRows,
  getEntries,
  getList,
  getListCounts,
  getRow,
  getSales,
  getSyncState,
  getTempIds,
  getWatchlist,
  getWatchlists,
} from '../reads';
import { mergeSalesTx } from '../salesTable';
import { aList, anEntry, aRow, aServerRow, aServerSale, aWatchlist } from '../testing/collection';
import { reports } from '../testing/reports';
import {
  addToOutbox,
  applyRestoreBatch,
  clearList,
  commitSync,
  createList,
  createWatchlist,
  editWatchlist,
  moveRows,
  recordCollectionRows,
  removeList,
  removeWatchlist,
  replaceListId,
  replaceWatchlistId,
  setDefaultWatchlist,
  setEntries,
  setSyncUser,
  wipe,
  writeRows,
} from './index';

vi.mock('@platform/sqlite', () => import('../testing/sqlite'));
vi.mock('@platform/reports', () => import('../testing/reports'));

// Every test finds the lists '1' and '2' empty. The ids '3' and '99' are not created anywhere
// here, so the tests use them for a list that doesn't exist.
beforeEach(() => {
  wipe();
  createList(aList('1'));
  createList(aList('2'));
});

/** How often screens were told, and how far the stored counter moved. */
function changesDuring(work: () => void): { told: number; seq: number } {
  let told = 0;
  // Only calls that arrive before `work` returns are counted, so a write has to tell its
  // subscribers synchronously to be seen here.
  const leave = subscribeUserData(() => told++);
  const before = currentChangeSeq()!;
  work();
  // An error thrown out of `work` would skip this and leave the listener subscribed. Tests of
  // failing writes therefore catch the error inside the callback.
  leave();
  return { told, seq: currentChangeSeq()! - before };
}

const NOBODY = { told: 0, seq: 0 };
/**
 * One call counts once, however many rows or fields it changes.
 */
const ONCE = { told: 1, seq: 1 };

describe('copies in a list', () => {
  test('a field that is left out stays, null clears it, and what is the same already tells nobody', () => {
    const paid = { purchasePrice: 5, purchasePriceCurrency: 'EUR', notes: 'from Ann' };
    writeRows('1', [aRow('a', { quantity: 2, language: 'de', customValue: 9, ...paid })]);
    const same = aRow('a', { quantity: 2 });
    expect(changesDuring(() => writeRows('1', [same]))).toEqual(NOBODY);

    // Two fields are cleared in one call, which still makes one notification and one step of the
    // sequence.
    expect(changesDuring(() => writeRows('1', [{ ...same, language: null, purchasePrice: null }]))).toEqual(
      ONCE,
    );
    // The write named only the price, yet its currency is cleared with it. The custom value and
    // the notes were left out of the write and so remain.
    expect(getRow('a')).toMatchObject({
      language: null,
      customValue: 9,
      purchasePrice: null,
      purchasePriceCurrency: null,
      notes: 'from Ann',
    });
    // A grade and a condition exclude each other, so the condition reads null once the grade is
    // stored.
    const grade = { company: 'psa', name: 'GEM-MT', number: 10, cert: '1' };
    writeRows('1', [{ ...same, grade }]);
    expect(getRow('a')).toMatchObject({ grade, condition: null });
  });

  test('nobody changes a copy through the wrong list, and none of it through a missing one', () => {
    writeRows('1', [aRow('a')]);
    // Copy "a" belongs to list '1', so its part of this call is passed over and its quantity stays
    // 1. That doesn't stop "b" in the same call from being stored in list '2'.
    writeRows('2', [aRow('a', { quantity: 5 }), aRow('b')]);
    expect(getRow('a')).toMatchObject({ listId: '1', quantity: 1 });
    expect(getRow('b')).toMatchObject({ listId: '2' });
    // A missing list is reported by the return value false and not by an error.
    expect(changesDuring(() => expect(writeRows('3', [aRow('c')])).toBe(false))).toEqual(NOBODY);
  });

  test('of many writes at once each finds what those before it have left', () => {
    writeRows('1', [aRow('a'), aRow('b', { id: 11 })]);
    // "c" comes twice in one call. The second row must find the first one and update it to
    // quantity 2, where a lookup made before the call would have missed it.
    writeRows('1', [aRow('a', { quantity: 3 }), aRow('c'), aRow('c', { quantity: 2 })]);
    expect(getCardRows('1', '100').map(({ clientId, quantity }) => [clientId, quantity])).toEqual([
      ['a', 3],
      ['b', 1],
      ['c', 2],
    ]);
    // The backend's id goes to "c", so that "b" is gone and has to be written anew.
    writeRows('1', [aRow('c', { id: 11 }), aRow('b', { quantity: 4 })]);
    expect(getRow('b')).toMatchObject({ id: null, quantity: 4 });
  });

  test('a failed write leaves nothing behind and tells nobody', () => {
    // The valid row comes first, so that there is something to undo when the second one breaks the
    // constraint. The cast only gets the null past the type checker.
    const broken = () => writeRows('1', [aRow('a'), aRow('b', { variant: null as unknown as string })]);
    expect(changesDuring(() => expect(broken).toThrow(/NOT NULL/))).toEqual(NOBODY);
    expect([getRow('a'), getOwned('100')]).toEqual([undefined, undefined]);
  });

  test('what the user owns follows every list', () => {
    // The copies in both lists add up: 2 + 3 of printing "n" and 1 of "h" make 6.
    writeRows('1', [aRow('a', { quantity: 2 }), aRow('b', { variant: 'h' })]);
    writeRows('2', [aRow('c', { quantity: 3 })]);
    expect(getOwned('100')).toEqual({ total: 6, variants: { n: 5, h: 1 } });

    // Moving a copy between lists changes nothing about what is owned, so both counters must stand
    // still, while list '2' goes from 3 to 5 copies of "n".
    const { owned, ownedMembership } = counters();
    moveRows('1', '2', ['a']);
    expect(getCardCountsInList('2', '100')).toEqual({ n: 5 });
    expect(counters()).toMatchObject({ owned, ownedMembership });
    // After the first removal the card is still owned through list '2'. Only the second one ends
    // the ownership, so the membership counter moves by one and not by two.
    removeList('1');
    removeList('2');
    expect(getOwned('100')).toBeUndefined();
    expect(counters().ownedMembership).toBe(ownedMembership + 1);
  });

  test('a removal that fails puts the copy back with the date on which it was added', () => {
    writeRows('1', [aRow('a')]);
    // The backend's row gives the copy its id and its date of creation, which a restored copy must
    // bring back unchanged.
    recordCollectionRows([aServerRow('a', 11)]);
    const before = getRow('a')!;
    expect(before).toMatchObject({ id: 11, createdAt: '2026-01-01T00:00:00.000001Z' });
    clearList('1', 5);
    // The steps for the missing list '99' are passed over and must not keep the others from being
    // applied. The time of list '1' becomes 4, although the clearing was given the later 5.
    applyRestoreBatch([
      { kind: 'listTime', listId: '99', updatedAt: 4 },
      { kind: 'listTime', listId: '1', updatedAt: 4 },
      { kind: 'restoreRows', deletes: [], upserts: [before, { ...before, clientId: 'b', listId: '99' }] },
    ]);
    expect(getCardRows('1', '100')).toEqual([before]);
    expect(getList('1')?.updatedAt).toBe(4);
  });

  test("the backend's id goes to one copy only, and a copy that it deleted loses its id", () => {
    writeRows('1', [aRow('stale', { id: 11 }), aRow('a')]);
    // Id 11 goes from "stale" to "a", and "stale" disappears. The row for "unknown" creates no
    // copy, since the device has none by that name.
    recordCollectionRows([aServerRow('a', 11), aServerRow('unknown', 12)]);
    expect(getCardRows('1', '100').map(({ clientId, id }) => [clientId, id])).toEqual([['a', 11]]);
    expect(changesDuring(() => recordCollectionRows([aServerRow('a', 11)]))).toEqual(NOBODY);
    // A deletion at the backend takes only the id away; the copy itself stays on the device.
    recordCollectionRows([aServerRow('a', 11, { deleted_at: 'now' })]);
    expect(getRow('a')?.id).toBeNull();
  });

  test("a list's journal tells which cards the last 64 writes changed", () => {
    const since = listCounter('1');
    writeRows('1', [aRow('a', { itemId: '5' }), aRow('b', { itemId: '6' })]);
    // With the write above these make 64. Each turn brings a different time, because a write that
    // changes nothing would not count.
    for (let time = 1; time < 64; time++) writeRows('1', [], { updatedAt: time });
    expect(listJournalSince('1', since)).toEqual(['5', '6']);
    // The 65th write pushes the first out of the journal. A reader who stopped at `since` can no
    // longer be answered and gets null, while one who stopped a step later is told of card '6'
    // alone, as the writes between named no cards.
    writeRows('1', [aRow('b', { itemId: '6', quantity: 2 })]);
    expect(listJournalSince('1', since)).toBeNull();
    expect(listJournalSince('1', since + 1)).toEqual(['6']);
  });
});

test.each([
  { kind: 'A new list', exists: false, name: 'New' },
  { kind: 'A list that a sync brought already', exists: true, name: 'Theirs' },
])('$kind takes over what was put into it under its temporary id', ({ exists, name }) => {
  // Negative ids are the temporary ones. The copy "a" has to arrive in list '7' whether or not
  // that list is there already.
  createList(aList('-1', 'New'), [aRow('a')]);
  if (exists) createList(aList('7', 'Theirs'), [aRow('b')]);
  // The 50 becomes the date of creation only when list '7' is new; an existing one keeps its own
  // date 1 and its own name.
  expect(replaceListId('-1', '7', 50, null)).toEqual({ replaced: true });
  expect(getList('-1')).toBeUndefined();
  expect(getList('7')).toMatchObject({ name, createdAt: exists ? 1 : 50 });
  const copies = exists ? 2 : 1;
  // Two copies of the same card count as one unique card.
  expect(getListCounts('7')).toEqual({ totalCount: copies, uniques: 1, variantCounts: { n: copies } });
  expect(getListCounts('1')).toEqual({ totalCount: 0, uniques: 0, variantCounts: {} });
  // The temporary list is gone by now, so a repeated call finds nothing to replace and says so.
  expect(replaceListId('-1', '7', null, null)).toEqual({ replaced: false });
});

describe('watchlists', () => {
  const defaults = () =>
    [...getWatchlists().values()].filter(({ isDefault }) => isDefault).map(({ id }) => id);

  test('there is one default at most', () => {
    createWatchlist(aWatchlist('1'), true);
    // The new default takes the mark from watchlist '1'.
    createWatchlist(aWatchlist('2'), true);
    expect(defaults()).toEqual(['2']);
    setDefaultWatchlist('1');
    expect(defaults()).toEqual(['1']);
    // Removing the default doesn't promote the remaining watchlist, so having no default is a
    // valid state.
    removeWatchlist('1');
    expect(defaults()).toEqual([]);
  });

  test('a version is watched once, and never at the cost of an entry that the backend knows', () => {
    createWatchlist(aWatchlist('1'), false);
    setEntries('1', { a: anEntry('a') });
    // "b" is the same version as "a" but carries the backend's row id, so it takes the place of
    // "a". "c" is another printing and stands beside it.
    setEntries('1', { b: anEntry('b', { rowId: '5' }), c: anEntry('c', { variant: 'h' }) });
    expect(Object.keys(getEntries('1').get('100')!)).toEqual(['b', 'c']);
    // "d" is the same version as "b", which the backend knows, so it is refused. The removal of
    // "c" in the same call is undone with it.
    expect(() => setEntries('1', { c: null, d: anEntry('d') })).toThrow(/UNIQUE/);
    expect(Object.keys(getEntries('1').get('100')!)).toEqual(['b', 'c']);
  });

  test('what is unknown of the sharing stays when a watchlist is restored, and null clears it in an edit', () => {
    const shared = aWatchlist('1', { isPrivate: true, linkKey: 'key' });
    createWatchlist(shared, false);
    // This watchlist says nothing of privacy or link key, so the stored values of both must
    // survive.
    applyRestoreBatch([{ kind: 'restoreWatchlist', watchlist: aWatchlist('1') }]);
    expect(getWatchlist('1')).toEqual(shared);
    editWatchlist('1', { linkKey: null });
    expect(getWatchlist('1')).toEqual({ ...shared, linkKey: null });
  });

  test('one that a sync brought already takes the entries of the temporary one', () => {
    createWatchlist(aWatchlist('-1'), false);
    createWatchlist(aWatchlist('4', { name: 'Theirs' }), false);
    // "a" is the same version as "c" in the other watchlist and replaces it there, while "b" is
    // another card and is simply added.
    setEntries('-1', { a: anEntry('a'), b: anEntry('b', { itemId: '101' }) });
    setEntries('4', { c: anEntry('c') });
    expect(replaceWatchlistId('-1', '4', null, null)).toEqual({ replaced: true });
    expect([...getEntries('4').values()].flatMap(Object.keys).sort()).toEqual(['a', 'b']);
    expect(getWatchlist('4')?.name).toBe('Theirs');
  });
});

test('sales of the backend are taken over when they make sense', () => {
  // The second, third and fourth rows are refused and reported: an empty price, a broken quantity
  // and a currency in small letters. The last is valid with a bare date, and its grade displaces
  // the condition.
  const rows = [
    aServerSale('a', 1, { sold_price: '12.50', sold_date: '2026-03-04T10:00:00Z', purchase_price: 3 }),
    aServerSale('no price', 2, { sold_price: '' }),
    aServerSale('half', 3, { quantity: 1.5 }),
    aServerSale('currency', 4, { sold_price_currency: 'usd' }),
    aServerSale('older', 5, {
      sold_date: '2026-03-01',
      condition: 'NM',
      grading_company: 'psa',
      grade_name: 'MINT',
    }),
  ];
  // The merge works inside a transaction that the caller opens, so `write` supplies its leading
  // arguments.
  const merge = (...sales: typeof rows) => write((...tx) => mergeSalesTx(...tx, sales));
  const report = vi.spyOn(reports, 'error').mockImplementation(() => {});
  merge(...rows);
  expect(report).toHaveBeenCalledTimes(3);
  expect(getSales(null)).toMatchObject([
    { clientId: 'a', soldPrice: 12.5, soldDate: '2026-03-04', purchasePrice: null, listId: null },
    { clientId: 'older', condition: null, grade: { company: 'psa' } },
  ]);
  expect(changesDuring(() => merge(...rows))).toEqual(NOBODY);
  report.mockRestore();
  // "new" comes with the id 1 that "a" had and replaces it, and the deletion date removes "older".
  merge(aServerSale('new', 1), aServerSale('older', 5, { deleted_at: 'now' }));
  expect(getSales(null).map(({ clientId }) => clientId)).toEqual(['new']);
});

describe('whose data it is', () => {
  test("another user begins with nothing of the first one's, and with a full sync", () => {
    setSyncUser('ann', null);
    createList(aList('1'), [aRow('a')]);
    commitSync('then', 5);
    // Naming the same user again must not reset the cursor.
    setSyncUser('ann', null);
    expect(getSyncState()).toMatchObject({ userId: 'ann', cursor: 'then', lastSyncedAt: 5 });

    const { epoch } = counters();
    setSyncUser('bob', 'import');
    expect([getList('1'), getOwned('100')]).toEqual([undefined, undefined]);
    expect(getSyncState()).toEqual({
      userId: 'bob',
      cursor: null,
      lastSyncedAt: null,
      v3MigratedAt: 'import',
    });
    // The epoch moves by one when the data changes hands.
    expect(counters().epoch).toBe(epoch + 1);
  });

  test('when clearing fails, the first user stays the owner', () => {
    setSyncUser('ann', null);
    // From here on every deletion of a list fails, which stands for a write that breaks off
    // halfway through the change of user.
    writerDb().script(
      "CREATE TEMP TRIGGER full BEFORE DELETE ON collections BEGIN SELECT RAISE(ABORT, 'full'); END",
    );
    // SQLite fires the trigger once for each deleted row, so without a list in the table nothing
    // would fail.
    createList(aList('1'));
    expect(() => setSyncUser('bob', null)).toThrow(/full/);
    // The trigger lives as long as the connection, which later tests share, so it has to go before
    // they delete lists.
    writerDb().script('DROP TRIGGER full');
    expect([getSyncState().userId, getList('1')?.id]).toEqual(['ann', '1']);
  });

  test('an import that the device has not heard of asks for everything again', () => {
    setSyncUser('ann', 'import');
    commitSync('then', 5);
    // Null says nothing about an import, so the known one and the cursor stay. A different value,
    // as below, clears the cursor and the time of the last sync.
    setSyncUser('ann', null);
    expect(getSyncState()).toMatchObject({ v3MigratedAt: 'import', cursor: 'then' });
    setSyncUser('ann', 'another');
    expect(getSyncState()).toMatchObject({ v3MigratedAt: 'another', cursor: null, lastSyncedAt: null });
  });
});

test('no new list gets an id that an unsent change names, even if its list has gone', () => {
  createList(aList('-2'));
  // The id '-5' counts, though no such watchlist is stored. The name only begins like an id and
  // must not be taken for one.
  const sent = { watchlistId: '-5', name: '-9 degrees' };
  // Here the id '-7' sits inside a key. The groups after the hyphens of the same key, such as
  // -1111, must not be found as ids.
  const entries = [
    { key: 'c:-7|0d4f1c9e-1111-4222-8333-444455556666', before: null, after: { itemId: '3' } },
  ];
  addToOutbox('ann', JSON.stringify({ change: { kind: 'renameWatchlist', sent }, entries }));
  expect(getTempIds().sort()).toEqual(['-2', '-5', '-7']);
});
