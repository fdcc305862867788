/*
 * Checks the rules of access on the real schema, in a test database opened anew by each test. The
 * first two tests ask the catalogue of Postgres about tables and columns, so that a new table is
 * covered without being listed here. The last one fills tables with rows of one user and then
 * reads them all as that user and as another.
 */
import { expect, test } from 'vitest';
import { onBehalfOf } from './caller.ts';
import { openTestDatabase } from './testing.ts';

test('every table has policies, tells its changes and is closed to signed-out callers', async () => {
  const { database } = await openTestDatabase();
  // `told` compares two facts: a table has both the column `updated_at` and the trigger
  // `raise_updated_at`, or neither. Rights are also looked up by column, because a grant on a
  // single column doesn't show in those of the table. Deleting can't be granted by column.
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
  // Without a table that is known to exist, an empty result would pass the next comparison.
  expect(rows).toContainEqual({ name: 'users', secured: true, open: false, told: true });
  // Comparing whole rows makes a failure show the table's name and which of the rules it breaks.
  expect(rows).toEqual(rows.map(({ name }) => ({ name, secured: true, open: false, told: true })));
  await database.close();
});

test('every text that users write has a limit', async () => {
  const { database } = await openTestDatabase();
  // Only columns that signed-in users may write count. A foreign key is limit enough, since its
  // text must already occur in the table it refers to.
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
  // A failure lists the columns at fault, such as `collections.name`.
  expect(rows).toEqual([]);
  await database.close();
});

test('a stranger finds no row of anybody else in any table', async () => {
  const { database } = await openTestDatabase();
  // Random ids occur nowhere else, so finding the owner's id in a row's text shows whose row it
  // is.
  const [owner, stranger] = [crypto.randomUUID(), crypto.randomUUID()];
  await database.transaction((transaction) =>
    // A row for the owner in every table that somebody signed in may read. A new table needs one here, too.
    transaction.exec(`
      insert into auth.users (id, email, created_at, updated_at)
        values ('${owner}', 'owner', now(), now()), ('${stranger}', 'stranger', now(), now());
      insert into public.collections (user_id, name) values ('${owner}', 'Binder');
      insert into public.collection_items (user_id, client_id, collection_id, item_id, quantity, updated_at)
        select user_id, gen_random_uuid(), id, 1, 1, now() - interval '2 days' from public.collections;
      -- What the row was two days ago is kept as its earlier state.
      update public.collection_items set quantity = 2;
      insert into public.collection_sales
        (user_id, client_id, item_id, quantity, sold_price, sold_price_currency, sold_date)
        values ('${owner}', gen_random_uuid(), 1, 1, 1, 'USD', now());
      insert into public.watchlists (user_id, name) values ('${owner}', 'Wishes');
      insert into public.watchlist (user_id, client_id, watchlist_id, item_id)
        select user_id, gen_random_uuid(), id, 1 from public.watchlists;
      insert into public.follows values ('${owner}', '${stranger}');
    `),
  );
  // Views are included, as they can show rows of the tables beneath them. `regclass` quotes names
  // where needed, so they can go straight into the query below.
  const { rows: tables } = await database.query<{ name: string }>(`
    select oid::regclass::text as name from pg_class
    where relnamespace = 'public'::regnamespace and relkind in ('r', 'p', 'v', 'm')
      and has_any_column_privilege('authenticated', oid, 'select')
  `);
  for (const { name } of tables) {
    // The query runs with the rights of the given user, so the policies decide which rows it can
    // count.
    const seenBy = (id: string) =>
      database.as(
        onBehalfOf(id),
        async (transaction) =>
          (
            await transaction.query(
              `select from public.${name} as "row" where strpos("row"::text, '${owner}') > 0`,
            )
          ).rows.length,
      );
    // The owner's 1 proves that there is a row to find; without it, the stranger's 0 would mean
    // nothing. The name is there to tell which table fails.
    expect([name, await seenBy(owner), await seenBy(stranger)]).toEqual([name, 1, 0]);
  }
  await database.close();
});
