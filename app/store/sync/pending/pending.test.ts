/*
 * Exercises the bookkeeping of optimistic writes: what a rollback puts back, which synced rows are
 * held off, and how temporary list ids give way to real ones. Writes are begun and settled in
 * chosen orders, and what each settling returns is compared. All of this lives in module state
 * shared by the tests.
 */
import { beforeEach, expect, test } from 'vitest';
import { aServerRow } from '@app/lib/userData/testing/collection';
import { containerKey, rowKey } from '../keys';
import {
  beginWrite,
  isBlocked,
  isPending,
  nextTempId,
  pruneSettled,
  registerTempInsert,
  renameContainer,
  requestMark,
  resetForSignOut,
  resolveContainerId,
  seedTempIds,
  settleWrite,
  stashSkipped,
} from './index';

const CLIENT = '00000000-0000-4000-8000-000000000001';
const KEY = rowKey('1', CLIENT);

// Clears the tracked writes, stashed rows, inserts and aliases. The mark and the last temporary id
// keep counting, so tests take their marks afresh.
beforeEach(resetForSignOut);

/**
 * The value that a rollback restores when writes that take the row from "0" to "1" to "2" … end like this, in this
 * order.
 */
test.each<{ ends: [write: number, ok: boolean][]; restored: unknown[] }>([
  { ends: [[1, true]], restored: [] },
  { ends: [[1, false]], restored: ['0'] },
  {
    ends: [
      [1, false],
      [2, true],
    ],
    restored: ['2'],
  },
  {
    ends: [
      [1, true],
      [2, false],
    ],
    restored: ['1'],
  },
  {
    ends: [
      [1, false],
      [2, false],
    ],
    restored: ['0'],
  },
  {
    ends: [
      [1, true],
      [2, false],
      [3, true],
    ],
    restored: ['3'],
  },
  {
    ends: [
      [1, true],
      [2, true],
      [3, false],
    ],
    restored: ['2'],
  },
])('after $ends', ({ ends, restored }) => {
  // All writes begin before one ends, so the baseline stays "0" from the first, and write n leads
  // to the value n.
  const writes = ends.map((_, place) =>
    beginWrite([{ key: KEY, before: String(place), after: String(place + 1) }]),
  );
  const results = ends.map(([write, ok]) => settleWrite(writes[write - 1]!, ok));
  // A failure restores the last confirmed value, or else the baseline. With write 1 failed and 2
  // confirmed, "2" is restored although the last one succeeded.
  expect(results.flatMap(({ restores }) => restores.map(({ value }) => value))).toEqual(restored);
  // Earlier endings return nothing, because the unit still has writes under way.
  expect(results.slice(0, -1).flatMap(({ restores }) => restores)).toEqual([]);
  // Settling a handle twice has no effect.
  expect(settleWrite(writes[0]!, false).restores).toEqual([]);
});

test('what only holds a unit never puts anything back, and lets a failure wait for its end', () => {
  const hold = beginWrite([{ key: KEY, hold: true }]);
  const write = beginWrite([{ key: KEY, before: 'old', after: 'new' }]);
  expect(settleWrite(write, false).restores).toEqual([]);
  // The hold kept the count at 1 after the failure, so its own end triggers the rollback.
  expect(settleWrite(hold, true).restores).toEqual([{ key: KEY, value: 'old' }]);
  expect(settleWrite(beginWrite([{ key: KEY, hold: true }]), false).restores).toEqual([]);
});

test('a row that a sync passed over comes back only if nothing newer is known', () => {
  const row = (updated_at: string) => aServerRow(CLIENT, 7, { updated_at });
  // The times differ by one microsecond, which a JavaScript `Date` can't tell apart.
  const [older, newer] = [row('2026-01-01T00:00:00.000001Z'), row('2026-01-01T00:00:00.000002Z')];
  const stashedAfter = (...ends: boolean[]) => {
    // Taken on each call: with an older mark, the release by the previous call would keep the rows
    // from being stashed.
    const mark = requestMark();
    const writes = ends.map((_, place) => beginWrite([{ key: KEY, before: place, after: place + 1 }]));
    stashSkipped('collection_items', newer, mark);
    stashSkipped('collection_items', older, mark);
    return writes.map((write, place) => settleWrite(write, ends[place]!).stashed.collection_items).at(-1);
  };
  expect(stashedAfter(false)).toEqual([newer]);
  expect(stashedAfter(true)).toEqual([]);
  // The confirmed first write is newer than the skipped row, so the row is dropped even though the
  // second write failed.
  expect(stashedAfter(true, false)).toEqual([]);
});

test('rows asked for before a change ended may be older than it', () => {
  const mark = requestMark();
  settleWrite(beginWrite([{ key: KEY, before: 1, after: 2 }]), true);
  // Ending the write raises the mark, so only the request made before it is blocked.
  expect([isPending(KEY), isBlocked(KEY, mark), isBlocked(KEY, requestMark())]).toEqual([false, true, false]);
  pruneSettled(requestMark());
  expect(isBlocked(KEY, mark)).toBe(false);
});

test('a new list takes its changes along to the id that the backend gives it', async () => {
  seedTempIds(['-3', '-7', '12']);
  const id = nextTempId();
  // "12" isn't temporary and is ignored; the highest seeded number is 7, so 8 follows.
  expect(id).toBe('-8');
  await expect(resolveContainerId(id)).rejects.toMatchObject({ registered: false });
  registerTempInsert(id, Promise.reject(new Error('refused')));
  await expect(resolveContainerId(id)).rejects.toMatchObject({ registered: true });

  const write = beginWrite([{ key: rowKey(id, CLIENT), before: null, after: 'row' }]);
  // "-81" begins with "-8" but is another list, so renaming must leave its key alone.
  beginWrite([{ key: containerKey('c', `${id}1`), hold: true }]);
  renameContainer('c', id, '57');
  expect([rowKey('57', CLIENT), containerKey('c', '-81')].map(isPending)).toEqual([true, true]);
  expect(isPending(rowKey(id, CLIENT))).toBe(false);
  // The open handle was renamed too, so its rollback names the new key.
  expect(settleWrite(write, false).restores).toEqual([{ key: rowKey('57', CLIENT), value: null }]);
  // The alias answers before the rejected insert could be awaited.
  expect(await resolveContainerId(id)).toBe('57');
});
