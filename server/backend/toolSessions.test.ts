// Reports of the camera tools, which come without a session.
import { afterAll, beforeAll, expect, test } from 'vitest';
import { named } from './accounts/rateLimits.ts';
import { openTestBackend, openTestDatabase, type TestBackend } from './testing.ts';

/**
 * The first two tests share this backend, with its rows and its counts by address; the second
 * therefore sends from addresses of its own.
 */
let backend: TestBackend;
beforeAll(async () => void (backend = await openTestBackend()));
afterAll(() => backend.close());

const ROW = {
  id: '11111111-1111-4111-8111-111111111111',
  started_at: '2026-12-24T10:00:00.000Z',
  install_id: '22222222-2222-4222-8222-222222222222',
  tool: 'scanner',
  mode: 'auto',
  end_reason: 'blur',
  platform: 'android',
  os_version: 'unknown',
  device_model: 'unknown',
  app_version: '1.0',
  build: 0,
  active_ms: 5000,
  paused_ms: 0,
  idle_ms: 0,
  schema_v: 1,
  stats: { frames: 12 },
};

test('a report is stored once, and all of it or nothing', async () => {
  const report = (rows: unknown) => backend.client().rpc('report_tool_sessions', { p_rows: rows });
  expect((await report([ROW])).data).toBe(1);
  expect((await report([ROW])).data).toBe(0);
  const other = { ...ROW, id: '33333333-3333-4333-8333-333333333333' };
  // 23514 is PostgreSQL's code for a violated check. The good row in the same call must be undone
  // with the bad one; the next line proves it, since storing that row then still counts as 1.
  expect((await report([other, { ...ROW, tool: 'hammer' }])).error?.code).toBe('23514');
  expect((await report([other])).data).toBe(1);
  // 22023 stands for an invalid parameter value: the call is refused for its number of rows.
  // Repeated ids alone would not fail, but count as 0.
  expect((await report(Array(21).fill(other))).error?.code).toBe('22023');
});

test('one machine can leave only so much a day', async () => {
  // Each call gets a fresh id by default, so that no report is passed over as a repeat.
  const report = async (sender: string, id: string = crypto.randomUUID()) =>
    (await backend.client(sender).rpc('report_tool_sessions', { p_rows: [{ ...ROW, id }] })).status;
  const statuses: number[] = [];
  // One after another, 60 of the 62 reports pass and the last two are answered with 429.
  for (let time = 0; time < 62; time++) statuses.push(await report('192.0.2.1'));
  expect(statuses.filter((status) => status === 429)).toHaveLength(2);
  expect(await report('192.0.2.2')).toBe(200);
  // The two counts, and what it has left.
  expect(await backend.rowsNaming(named('192.0.2.1'))).toEqual([2 + 60]);
});

test('where strangers have filled their room, whoever has left most gives way', async () => {
  const { database } = await openTestDatabase();
  const leave = (sender: string, messages: number) =>
    database.query(
      `insert into private.messages (subject, text, sender) select '', '', $1 from generate_series(1, $2::int)`,
      [sender, messages],
    );
  // Together 1013 messages, of which 1000 stay. All 13 that go are taken from `loud`, 990 - 13 =
  // 977, although those of `early` are older.
  await leave('early', 3);
  await leave('loud', 990);
  await leave('late', 20);
  const { rows } = await database.query(
    'select sender, count(*)::int from private.messages group by sender order by sender',
  );
  expect(rows).toEqual([
    { sender: 'early', count: 3 },
    { sender: 'late', count: 20 },
    { sender: 'loud', count: 977 },
  ]);
  await database.close();
});
