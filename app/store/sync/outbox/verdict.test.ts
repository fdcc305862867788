/*
 * Feeds `judge` small sets of write entries and a reader that plays the backend's present data,
 * then checks the verdicts that come back. Entries hold raw values, which `unitOf` turns into
 * comparable columns on both sides. Each case of the table has a single entry and so yields one
 * verdict, while the two tests after it use several entries to show how grouping works and that
 * created units decide for their group.
 */
import { expect, test } from 'vitest';
import { changedCopies } from '@app/lib/userData/copies';
import { aRow } from '@app/lib/userData/testing/collection';
import { containerKey, rowKey, saleKey, WATCHLIST_DEFAULT_KEY, type WriteKey } from '../keys';
import type { WriteEntry } from '../pending';
import { unitOf, type Unit } from './units';
import { judge } from './verdict';

const CLIENT = '00000000-0000-4000-8000-000000000001';
const ROW = rowKey('1', CLIENT);
const copies = (quantity: number, notes: string | null = null) => ({
  ...changedCopies(null, aRow(CLIENT, { quantity, notes })),
  itemId: '100',
});
const change = (before: unknown, after: unknown, key: WriteKey = ROW): WriteEntry => ({ key, before, after });
/**
 * `unitOf` leaves out both times, so only the four descriptive columns can change a verdict.
 */
const list = { name: 'Binder', description: '', image: '', isPrivate: true, createdAt: 1, updatedAt: 1 };

/** The verdict on a change without an answer, from what the backend has now. */
test.each<{ name: string; entries: WriteEntry[]; now?: unknown; later?: WriteEntry[]; verdict: string }>([
  { name: 'is new there', entries: [change(null, copies(1))], now: copies(5), verdict: 'arrived' },
  { name: 'is still missing', entries: [change(null, copies(1))], verdict: 'open' },
  { name: 'is as wanted', entries: [change(copies(1), copies(2))], now: copies(2), verdict: 'arrived' },
  { name: 'is as before', entries: [change(copies(1), copies(2))], now: copies(1), verdict: 'open' },
  {
    name: 'differs where nothing was changed',
    entries: [change(copies(1), copies(2))],
    now: copies(1, 'new'),
    verdict: 'open',
  },
  { name: 'is neither', entries: [change(copies(1), copies(2))], now: copies(9), verdict: 'overtaken' },
  { name: 'has gone', entries: [change(copies(1), copies(2))], verdict: 'overtaken' },
  {
    name: 'is as a later change wanted it',
    entries: [change(copies(1), copies(2))],
    now: copies(3),
    later: [change(copies(2), copies(3))],
    verdict: 'arrived',
  },
  { name: 'is to go and has gone', entries: [change(copies(1), null)], verdict: 'arrived' },
  {
    name: 'is to go with what another device wrote on it',
    entries: [change(copies(1), null)],
    now: copies(1, 'new'),
    verdict: 'overtaken',
  },
  {
    name: 'is the default already',
    entries: [change('3', '4', WATCHLIST_DEFAULT_KEY)],
    now: '4',
    verdict: 'arrived',
  },
  {
    name: 'is a list with another name by now',
    entries: [change(list, { ...list, name: 'Trade' }, containerKey('c', '1'))],
    now: { ...list, name: 'Sold' },
    verdict: 'overtaken',
  },
])('a thing that $name', ({ entries, now, later = [], verdict }) => {
  // Cases without `now` read as null here, meaning that the backend doesn't have the unit.
  const found = (key: WriteKey): Unit => unitOf(key, now);
  // An update compares only the columns it changed: going from quantity 1 to 2, a foreign note
  // beside quantity 1 still gives "open". A deletion compares all old columns, so the same note
  // gives "overtaken".
  expect(judge(entries, true, found, later).map((judged) => judged.verdict)).toEqual([verdict]);
});

test('a sale has arrived once it is there, however many copies its list has since', () => {
  const sale = { ...copies(1), soldPrice: 3, soldPriceCurrency: 'USD', soldDate: '2026-01-02' };
  // Judged alone, the first entry would be "overtaken", since 7 copies are neither 3 nor 2. As one
  // indivisible group, only the sale counts, because it is the entry that creates something.
  const entries = [change(copies(3), copies(2)), change(null, sale, saleKey(CLIENT))];
  // An empty object is enough for a sale that is there: without an old value only presence is
  // checked.
  const verdictWith = (isThere: boolean) =>
    judge(entries, false, (key) => (key === ROW ? unitOf(ROW, copies(7)) : isThere ? {} : null), [])[0]!
      .verdict;
  expect([verdictWith(true), verdictWith(false)]).toEqual(['arrived', 'open']);
});

test('copies that move are looked for where they go, each on its own', () => {
  const other = CLIENT.replace(/1$/, '2');
  // Both halves of a move share a client id, which puts them in one group although their lists
  // differ.
  const moves = [CLIENT, other].flatMap((id) => [
    change(copies(1), null, rowKey('1', id)),
    change(null, copies(1), rowKey('2', id)),
  ]);
  // Neither row is in list 1 any more, so the removals alone would pass for "arrived" twice. Only
  // the second row is found in list 2.
  const found = (key: WriteKey) => (key === rowKey('2', other) ? unitOf(key, copies(1)) : null);
  expect(judge(moves, true, found, []).map(({ verdict }) => verdict)).toEqual(['open', 'arrived']);
});
