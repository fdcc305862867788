/*
 * Exercises the counting through RateLimits and AddressLimit against one test database, opened
 * before the tests and closed after them. The first two tests hand in a clock that they move
 * themselves, so minutes pass without waiting; the third runs on real time. Nothing here empties
 * the database in between, and the flood test, which counts the rows of the whole table, starts
 * its clock a year after the first.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { senderAt } from '../../http/sender.ts';
import type { Database } from '../database.ts';
import { openTestDatabase } from '../testing.ts';
import { openSecrets } from '../secrets.ts';
import { AddressLimit } from './addressLimit.ts';
import { RateLimits } from './rateLimits.ts';
import { KnownNetworks } from './networks.ts';

let database: Database;
let folder: string;
beforeAll(async () => void ({ database, folder } = await openTestDatabase()));
afterAll(() => database.close());

const MINUTE = 60_000;
const GUESSES = { kind: 'guesses', most: 3, minutes: 10 };

test('all servers of a database count together, each caller apart, until the time is over', async () => {
  let now = Date.parse('2026-12-24T10:00:00Z');
  // Both read `now` at each call, so changing the variable moves the clocks of both servers.
  const servers = [1, 2].map(() => new RateLimits(database, () => now));
  // Alternates between the two servers and starts all attempts at once, so the count also has to
  // hold when attempts overlap.
  const take = async (times: number, who = 'ann') =>
    (
      await Promise.all(Array.from({ length: times }, (_, turn) => servers[turn % 2]!.take(GUESSES, who)))
    ).filter(Boolean).length;
  // Ann's ten attempts fall five to each server. Servers that counted by themselves would let 3 +
  // 3 = 6 through.
  expect([await take(10), await take(2, 'ben')]).toEqual([3, 2]);
  now += 10 * MINUTE;
  expect(await take(10)).toBe(3);
  // The system clock may be set back while the limits count.
  now -= 60 * MINUTE;
  expect(await take(10)).toBe(3);
});

test('a flood of made-up callers leaves nothing behind', async () => {
  let now = Date.parse('2027-12-24T10:00:00Z');
  const limits = new RateLimits(database, () => now);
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
  expect(rows[0]!.count).toBeLessThan(100);
});

test('strangers use up their own share, never that of whoever signs in from where they did before', async () => {
  const networks = new KnownNetworks(database, await openSecrets(folder), Date.now);
  const most = { each: 3, strangers: 6, any: { network: 4, customer: 8 } };
  const guesses = new AddressLimit(
    new RateLimits(database, Date.now),
    networks,
    'guesses at a door',
    most,
    10,
  );
  const email = 'ann@cards.example';
  const { rows } = await database.query<{ id: string }>(
    'insert into auth.users (email, created_at, updated_at) values ($1, now(), now()) returning id',
    [email],
  );
  await networks.note(rows[0]!.id, senderAt('192.0.2.1'));
  // Stops at the first refusal, so the result is how many attempts passed before a limit was
  // reached.
  const take = async (times: number, sender: string, address = email) => {
    let taken = 0;
    while (taken < times && (await guesses.take(address, senderAt(sender)))) taken++;
    return taken;
  };
  // Two networks take 3 each, which uses up the 6 for strangers, so the third gets none.
  expect([await take(9, '192.0.2.2'), await take(9, '192.0.2.3'), await take(9, '192.0.2.4')]).toEqual([
    3, 3, 0,
  ]);
  expect(await take(9, '192.0.2.1')).toBe(3);
  // Whatever address they try, a network counts by itself, and all networks of one customer together.
  const tryMany = async (senderOf: (index: number) => string) => {
    let taken = 0;
    // Each attempt names another address, so the limits per address are out of play and just those
    // under `any` can refuse.
    for (let index = 0; index < 20; index++)
      taken += await take(1, senderOf(index), `${index}@cards.example`);
    return taken;
  };
  expect(await tryMany(() => '2001:db8:1:1::1')).toBe(4);
  // These networks belong to the same customer as the one above, whose 4 attempts count too: 8 - 4
  // = 4 are left.
  expect(await tryMany((index) => `2001:db8:1:${index + 2}::1`)).toBe(4);
  expect(await tryMany((index) => `2001:db8:${index + 2}::1`)).toBe(20);
});
