import { PGlite } from '@electric-sql/pglite';
import { expect, test } from 'vitest';
import { MIGRATIONS, migrate } from './migrations.ts';

/**
 * The order in which databases from before migration 0806 have got these migrations: they were applied when they were
 * written, whatever their numbers. From 0806 on, both orders are the same.
 */
const AS_WRITTEN = [
  'hosted/0001_roles',
  'hosted/0002_accounts',
  'hosted/0003_storage',
  'sql/0001_nothing_open_by_default',
  'sql/0002_users',
  'sql/0003_images',
  'sql/0004_lists',
  'sql/0005_watchlists',
  'sql/0006_sales',
  'sql/0007_history',
  'hosted/0004_doubtful_passwords',
  'sql/0101_limits',
  'hosted/0060_email_change',
  'sql/0601_settings',
  'sql/0602_notices',
  'sql/0801_people',
  'sql/0802_figures',
  'sql/0803_profiles',
  'sql/0804_feed',
  'sql/0102_at_the_same_time',
  'sql/0603_older_accounts',
  'sql/0604_activity',
  'sql/0201_tool_sessions',
  'sql/0605_notify',
  'sql/0805_news',
  'hosted/0061_recovery_sessions',
  'sql/0301_first_list',
].map((name) => `./${name}.sql`);

/** Every definition and right in a database as a line of text. The order of columns may differ: statements name them. */
const DEFINITIONS = `
  with own as (
    select oid, nspname from pg_namespace
    where nspname !~ '^pg_' and nspname not in ('information_schema', 'migrations')
  ), relations as (
    select pg_class.*, oid::regclass::text as name from pg_class where relnamespace in (select oid from own)
  )
  select concat_ws(' ', 'schema', nspname, nspacl) as line
    from pg_namespace where oid in (select oid from own)
  union all select concat_ws(' ', 'default rights', defaclnamespace::regnamespace, defaclobjtype, defaclacl)
    from pg_default_acl
  union all select concat_ws(' ', relkind, name, relrowsecurity, relforcerowsecurity, reloptions, relacl,
    case when relkind in ('v', 'm') then pg_get_viewdef(oid) end) from relations
  union all select concat_ws(' ', 'column', name, attname, format_type(atttypid, atttypmod),
    attnotnull, attidentity, attgenerated, attacl, pg_get_expr(adbin, adrelid))
    from pg_attribute join relations on relations.oid = attrelid
    left join pg_attrdef on adrelid = attrelid and adnum = attnum where attnum > 0 and not attisdropped
  union all select concat_ws(' ', 'constraint', conrelid::regclass, conname, pg_get_constraintdef(oid))
    from pg_constraint where connamespace in (select oid from own)
  union all select pg_get_indexdef(indexrelid) from pg_index where indrelid in (select oid from relations)
  union all select pg_get_triggerdef(oid) from pg_trigger where tgrelid in (select oid from relations) and not tgisinternal
  union all select concat_ws(' ', 'policy', to_jsonb(pg_policies)) from pg_policies
  union all select concat_ws(' ', pg_get_functiondef(oid), proacl)
    from pg_proc where pronamespace in (select oid from own) and prokind <> 'a'
  order by line`;

async function definitionsAfter(paths: string[]): Promise<string[]> {
  const postgres = await PGlite.create();
  await migrate(
    (work) => postgres.transaction(work),
    Object.fromEntries(paths.map((path) => [path, MIGRATIONS[path]!])),
  );
  const { rows } = await postgres.query<{ line: string }>(DEFINITIONS);
  await postgres.close();
  return rows.map(({ line }) => line);
}

test('a new database ends up the same as one that got each migration when it was written', async () => {
  const paths = Object.keys(MIGRATIONS);
  const later = paths.filter((path) => !AS_WRITTEN.includes(path));
  const [fresh, grown] = await Promise.all([
    definitionsAfter(paths),
    definitionsAfter([...AS_WRITTEN, ...later]),
  ]);
  expect(fresh.length).toBeGreaterThan(500);
  expect(grown).toEqual(fresh);
}, 240_000);
