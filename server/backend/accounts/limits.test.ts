/*
 * Runs Limits against a real test database with a clock that the tests move by hand, to check
 * counting across servers, expiry and the clearing of old rows.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Database } from '../database.ts';
import { openTestDatabase } from '../testing.ts';
import { Limits } from './limits.ts';

let database: Database;
beforeAll(async () => void ({ database } = await openTestDatabase()), 60_000);
afterAll(() => database.close());

const MINUTE = 60_000;
const GUESSES = { kind: 'guesses', most: 3, minutes: 10 };

test('all servers of a database count together, each caller apart, until the time is over', async () => {
  let now = Date.parse('2026-12-24T10:00:00Z');
  // Both read the same `now` variable, so moving it moves the clock of both servers.
  const servers = [1, 2].map(() => new Limits(database, () => now));
  const take = async (times: number, who = 'ann') =>
    (
      await Promise.all(Array.from({ length: times }, (_, turn) => servers[turn % 2]!.take(GUESSES, who)))
    ).filter(Boolean).length;
  expect([await take(10), await take(2, 'ben')]).toEqual([3, 2]);
  // 3 counted less 1 leaves 2, so one of the next ten fits. The seven refused before can't have
  // been counted.
  await servers[0]!.giveBack(GUESSES, 'ann');
  expect(await take(10)).toBe(1);
  now += 10 * MINUTE;
  expect(await take(10)).toBe(3);
  // A clock that was set right.
  now -= 60 * MINUTE;
  expect(await take(10)).toBe(3);
});

test('a flood of made-up callers leaves nothing behind', async () => {
  let now = Date.parse('2027-12-24T10:00:00Z');
  const limits = new Limits(database, () => now);
  const flood = () =>
    Promise.all(Array.from({ length: 50 }, () => limits.take(GUESSES, crypto.randomUUID())));
  await flood();
  now += 11 * MINUTE;
  await flood();
  now += 11 * MINUTE;
  await flood();
  const { rows } = await database.query<{ count: number }>(
    'select count(*)::int as count from private.attempts',
  );
  // Three floods make 150 callers. Each pause outlasts the ten minutes, so fewer than 100 rows
  // means that expired ones were deleted.
  expect(rows[0]!.count).toBeLessThan(100);
});
