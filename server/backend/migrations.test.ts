/*
 * Builds one database with the migrations in today's order and another in the order of their
 * writing, then compares the descriptions of both line by line. A migration whose result depends
 * on what ran before it shows up as a difference. Both databases live in memory and are filled by
 * the same function that the server uses at its start.
 */
import { PGlite } from '@electric-sql/pglite';
import { expect, test } from 'vitest';
import { MIGRATIONS, migrate } from './migrations.ts';
import { DEFINITIONS } from './testing.ts';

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

async function definitionsAfter(paths: string[]): Promise<string[]> {
  const postgres = await PGlite.create();
  // Migrations run in the order of the object's keys, and keys like these paths keep the order of
  // insertion, so the order of the paths decides.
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
  // Migrations that aren't in the list follow in their usual order, so a new one needs no entry
  // there.
  const later = paths.filter((path) => !AS_WRITTEN.includes(path));
  const [fresh, grown] = await Promise.all([
    definitionsAfter(paths),
    definitionsAfter([...AS_WRITTEN, ...later]),
  ]);
  // Without this, two empty results would count as equal.
  expect(fresh.length).toBeGreaterThan(500);
  expect(grown).toEqual(fresh);
}, 240_000);
