/*
 * Runs merging, container updates and the removal of unconfirmed rows against a test database, and
 * checks the result through the same reads that the app uses. Every test starts from the same
 * small collection, which the setup below builds anew. Besides stored values, the tests compare
 * change counters, to prove that a merge without news notifies nobody, and pass blocking
 * predicates, to prove that changes under way are respected.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { counters } from '@app/lib/userData/changes';
import { getCardRows, getEntries, getList, getRow, getWatchlist } from '@app/lib/userData/reads';
import {
  aList,
  anEntry,
  aRow,
  aServerRow,
  aServerWatchRow,
  aWatchlist,
} from '@app/lib/userData/testing/collection';
import { createList, createWatchlist, setEntries, setSyncUser, wipe } from '@app/lib/userData/writes';
import type { ServerItemRow } from '@app/services/userData';
import { containerKey, listTimeKey, rowKey, watchlistEntryKey } from '../keys';
import { applyContainers, removeUnconfirmed, mergeItemPage } from './index';

// Vitest hoists these calls above the imports, so the modules under test load the replacements
// from the start.
vi.mock('@platform/sqlite', () => import('@app/lib/userData/testing/sqlite'));
vi.mock('@platform/reports', () => import('@app/lib/userData/testing/reports'));

// List 1 holds copy a, which the backend knows as 7, and list 2 is empty. The tests below rely on
// these ids.
beforeEach(() => {
  wipe();
  setSyncUser('me', null);
  createList(aList('1'), [aRow('a', { id: 7 })]);
  createList(aList('2'));
});

/**
 * Without a predicate, undefined is passed on, and the default that blocks nothing applies.
 */
const merge = (row: ServerItemRow, isBlocked?: (key: string) => boolean) =>
  mergeItemPage('me', 'collection_items', [row], isBlocked).collided;

// List 9 doesn't exist on the device. An update that names it is skipped whole, so the quantity
// stays 1 instead of becoming 4, while a deletion that names it still works, because deletions are
// handled before the list is looked up.
test.each<{ name: string; given: Partial<ServerItemRow>; stored: object | undefined }>([
  { name: 'a change', given: { quantity: 4 }, stored: { quantity: 4, id: 7 } },
  { name: 'another list', given: { collection_id: 2 }, stored: { listId: '2' } },
  {
    name: 'a list that is unknown',
    given: { collection_id: 9, quantity: 4 },
    stored: { listId: '1', quantity: 1 },
  },
  { name: 'a deletion', given: { deleted_at: '2026-01-03T00:00:00Z', collection_id: 9 }, stored: undefined },
  {
    name: 'what the app cannot read',
    given: { condition: 'EX', language: 'klingon', custom_value: 'much', variant: null },
    stored: { condition: null, language: null, customValue: null, variant: '' },
  },
  {
    name: 'a graded copy with a condition',
    given: { condition: 'NM', grading_company: 'psa', grade_name: 'MINT', grade_number: '9' },
    stored: { condition: null, grade: { company: 'psa', name: 'MINT', number: 9, cert: null } },
  },
])('a copy takes over $name', ({ given, stored }) => {
  merge(aServerRow('a', 7, given));
  if (stored) expect(getRow('a')).toMatchObject(stored);
  else expect(getRow('a')).toBeUndefined();
});

test('a row that says nothing new tells nobody, unless its date was missing', () => {
  const row = aServerRow('a', 7, { condition: 'NM' });
  merge(row);
  expect(getRow('a')!.createdAt).toBe(row.created_at);
  // The first merge has stored the values and the date. The second finds both unchanged and
  // returns before it touches a cell, so the counters must be equal.
  const before = counters();
  merge(row);
  expect(counters()).toEqual(before);
  // The database belongs to the user me, so a page for another owner is dropped without a
  // collision and without a write.
  expect(mergeItemPage('somebody else', 'collection_items', [aServerRow('b', 8)])).toEqual({ collided: [] });
  expect(getRow('b')).toBeUndefined();
});

test('a copy that the device is changing in another list stays there', () => {
  const moved = aServerRow('a', 7, { collection_id: 2 });
  // The key names list 1, where the copy lies on the device, and not list 2, where the backend has
  // it.
  const key = rowKey('1', 'a');
  expect(merge(moved, (blocked) => blocked === key)).toEqual([{ row: moved, key }]);
  expect(getRow('a')!.listId).toBe('1');
});

test('a stale copy gives its place to the one that the backend knows', () => {
  // Client id b is new but backend id 7 is taken by a, so a has to be evicted before b can be
  // inserted.
  merge(aServerRow('b', 7));
  expect([getRow('a'), getRow('b')?.id]).toEqual([undefined, 7]);
});

test('new copies come to the letter and in their order, also those that a page holds twice', () => {
  // Values that a careless round trip through JSON text would spoil: a sum with a long binary
  // fraction, a tiny exponent, an escape sequence that must stay literal, a line break and
  // characters outside ASCII.
  const odd = { custom_value: 0.1 + 0.2, value_modifier_percent: 1e-7, notes: '["\\u0041", 12] \n 漢字 🎴' };
  // New rows are gathered for one insert. The second row of changed is known by then, so the
  // gathered rows are written first and it becomes an update; removed is likewise inserted and
  // then deleted.
  mergeItemPage('me', 'collection_items', [
    aServerRow('odd', 10, odd),
    aServerRow('changed', 11),
    aServerRow('changed', 11, { quantity: 2, notes: '12' }),
    aServerRow('removed', 12),
    aServerRow('removed', 12, { deleted_at: '2026-01-03T00:00:00Z' }),
    aServerRow('last', 13),
  ]);
  expect(getCardRows('1', '100')).toMatchObject([
    { clientId: 'a' },
    { clientId: 'odd', customValue: odd.custom_value, modifierPercent: 1e-7, notes: odd.notes },
    { clientId: 'changed', quantity: 2, notes: '12' },
    { clientId: 'last', id: 13, grade: null },
  ]);
});

test('a list is as new as its newest copy or edit, and never older than a change under way', () => {
  const [edited, copied] = [1_800_000_000_000, 1_800_000_000_005];
  const at = new Date(edited).toISOString();
  const list = { id: 1, name: 'List 1', description: null, image: null, is_public: false };
  const timeAfter = (updatedAt: number, copyTime: number | null, isChanging = false) => {
    // Sets the device's time anew, so that no case depends on the one before.
    createList({ ...aList('1'), updatedAt });
    applyContainers('me', {
      ...{ collections: [{ ...list, created_at: at, updated_at: at }], watchlists: [] },
      ...{ blockedKeys: [], dropAbsent: true },
      copyTimes: new Map(copyTime === null ? [] : [['1', copyTime]]),
      isBlocked: (key) => isChanging && key === listTimeKey('1'),
    });
    return getList('1')!.updatedAt;
  };
  // Ten milliseconds after the edit and five after the newest copy, so the device is ahead of
  // both.
  const ahead = copied + 5;
  expect(timeAfter(ahead, copied)).toBe(copied);
  expect(timeAfter(ahead, copied, true)).toBe(ahead);
  expect(timeAfter(ahead, null)).toBe(ahead);
  // Here the copy is five milliseconds older than the edit, so the edit's time wins.
  expect(timeAfter(1, edited - 5)).toBe(edited);
});

test('a watched version is there once: the backend’s entry wins, unless ours is on its way', () => {
  createWatchlist(aWatchlist('3'), false);
  const twin = aServerWatchRow('theirs', 8, { watchlist_id: 3 });
  const key = watchlistEntryKey('3', 'ours');
  const merged = (isBlocked: (key: string) => boolean) => {
    // Puts back the starting state with ours alone, since the second call would otherwise build on
    // the first.
    setEntries('3', { ours: anEntry('ours'), theirs: null });
    const { collided } = mergeItemPage('me', 'watchlist', [twin], isBlocked);
    return [collided, Object.keys(getEntries('3').get('100')!)];
  };
  // While ours is blocked, the backend's row comes back with the key of ours, not its own, and the
  // entry stays.
  expect(merged((blocked) => blocked === key)).toEqual([[{ row: twin, key }], ['ours']]);
  expect(merged(() => false)).toEqual([[], ['theirs']]);
});

test('lists and watchlists follow the backend, but for those that the device is changing', () => {
  // The time lies far ahead of the backend's, to show that it is set back when nothing blocks the
  // watchlist.
  createWatchlist(aWatchlist('3', { isPrivate: true, linkKey: 'key', updatedAt: 9e12 }), false);
  const times = { created_at: '2026-01-01T00:00:00Z', updated_at: '2026-01-01T00:00:00Z' };
  const list = { id: 2, name: 'Renamed', description: null, image: null, is_public: true, ...times };
  const watchlist = { id: 3, name: 'Wanted', is_default: true, is_public: null, link_key: null, ...times };
  const apply = (blockedKeys: string[]) =>
    applyContainers('me', { collections: [list], watchlists: [watchlist], blockedKeys, dropAbsent: true });

  // List 1 is absent from the answer and list 2 has a new name there, yet both stay as they are
  // because their keys are blocked. The watchlist isn't blocked and follows at once.
  expect(apply([containerKey('c', '1'), containerKey('c', '2')])).toEqual({ droppedListIds: [] });
  expect(getList('2')!.name).toBe('List 2');
  expect(getWatchlist('3')).toMatchObject({
    name: 'Wanted',
    isDefault: true,
    isPrivate: null,
    linkKey: null,
    updatedAt: Date.parse(times.updated_at),
  });
  // With nothing blocked, list 1 is dropped together with its copy a.
  expect(apply([])).toEqual({ droppedListIds: ['1'] });
  expect([getList('2')!.name, getRow('a')]).toEqual(['Renamed', undefined]);
  const before = counters();
  apply([]);
  expect(counters()).toEqual(before);
});

test('what the backend never got goes, unless something still stands for it', () => {
  createList(aList('-1'), [aRow('new')]);
  createList(aList('2'), [aRow('lost'), aRow('sent')]);
  removeUnconfirmed({
    row: (_, listId, clientId) => listId === '-1' || clientId === 'sent',
    sale: () => false,
  });
  // Copy a stays without being asked about, since it has a backend id. Of the others, new is kept
  // for its list, sent for its client id, and lost goes.
  expect(['a', 'new', 'lost', 'sent'].filter(getRow)).toEqual(['a', 'new', 'sent']);
});
