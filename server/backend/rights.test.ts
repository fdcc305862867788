import { expect, test } from 'vitest';
import { openTestDatabase } from './testing.ts';

test('every table has policies, tells its changes and is closed to signed-out callers', async () => {
  const { database } = await openTestDatabase();
  const { rows } = await database.transaction((transaction) =>
    transaction.query<{ name: string }>(`
      select relname as name, relrowsecurity as secured,
        has_table_privilege('anon', relation.oid, 'select, insert, update, delete')
          or has_any_column_privilege('anon', relation.oid, 'select, insert, update') as open,
        exists (select from pg_attribute where attrelid = relation.oid and attname = 'updated_at') =
          exists (select from pg_trigger where tgrelid = relation.oid and tgname = 'raise_updated_at') as told
      from pg_class relation where relnamespace = 'public'::regnamespace and relkind in ('r', 'p')
    `),
  );
  expect(rows).toContainEqual({ name: 'users', secured: true, open: false, told: true });
  expect(rows).toEqual(rows.map(({ name }) => ({ name, secured: true, open: false, told: true })));
  await database.close();
});
