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

test('every text that users write has a limit', async () => {
  const { database } = await openTestDatabase();
  const { rows } = await database.query<{ unlimited: string }>(`
    select attrelid::regclass || '.' || attname as unlimited
    from pg_attribute as field join pg_class as relation on relation.oid = attrelid
    where relnamespace = 'public'::regnamespace and relkind in ('r', 'p') and attnum > 0 and not attisdropped
      and atttypid in ('text'::regtype, 'text[]'::regtype, 'varchar'::regtype, 'json'::regtype, 'jsonb'::regtype)
      and has_column_privilege('authenticated', attrelid, attnum, 'insert, update')
      and not exists (
        select from pg_constraint where conrelid = attrelid and attnum = any (conkey) and contype in ('c', 'f'))
      -- Names and descriptions are refused by a trigger, which tells the app why.
      and not exists (
        select from pg_trigger where tgrelid = attrelid
          and strpos(pg_get_triggerdef(oid), format('char_length(new.%I)', attname)) > 0)
  `);
  expect(rows).toEqual([]);
  await database.close();
});
