/*
 * Checks where the leaderboard's month begins. One collector's figures are dated an hour before
 * the UTC month and another's exactly at its start, and only the second may be listed.
 */
import { expect, test } from 'vitest';
import { openTestDatabase } from '../testing.ts';

test('the month of the leaderboard begins at midnight UTC, wherever the database is', async () => {
  const { database } = await openTestDatabase();
  const [before, since] = [crypto.randomUUID(), crypto.randomUUID()];
  await database.transaction((transaction) =>
    transaction.exec(`
      insert into auth.users (id, email, created_at, updated_at)
        values ('${before}', 'before', now(), now()), ('${since}', 'since', now(), now());
      update public.users set username = 'user-' || left(id::text, 8), leaderboard_opt_in = true;`),
  );
  // These zones are 14 hours ahead of UTC and 11 hours behind it. A month in local time would let
  // the first collector in under one, or shut the second out under the other.
  for (const zone of ['Pacific/Kiritimati', 'Pacific/Pago_Pago']) {
    const { rows } = await database.transaction(async (transaction) => {
      await transaction.exec(`
        set local timezone to '${zone}';
        delete from private.collector_figures;
        insert into private.collector_figures
          select id, 0, 1, 1, 1, 0, date_trunc('month', now(), 'UTC') + hours * interval '1 hour'
          from (values ('${before}'::uuid, -1), ('${since}', 0)) as people (id, hours);`);
      return transaction.query<{ id: string }>(`
        select entry #>> '{user,userId}' as id
        from jsonb_array_elements(public.get_leaderboard('adds_month', 'global') -> 'entries') as entry`);
    });
    expect(rows, zone).toEqual([{ id: since }]);
  }
  await database.close();
});
