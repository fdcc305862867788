import { PGlite } from '@electric-sql/pglite';
import { statfsSync } from 'node:fs';
import { mkdir, mkdtemp, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { CannotStart } from '../../settings.js';
import type { Connection } from '../database.ts';
import { MIGRATIONS, migrate } from '../migrations.ts';
import { openEmbedded } from './embedded.ts';

vi.mock('node:fs', async (original) => {
  const real = await original<typeof import('node:fs')>();
  return { ...real, statfsSync: vi.fn(real.statfsSync) };
});

let folder: string;
let database: Connection;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-database-'));
  // A first start that was killed halfway leaves an incomplete folder behind.
  await mkdir(join(folder, 'database.new'));
  await writeFile(join(folder, 'database.new', 'PG_VERSION'), '');
  database = await openEmbedded(folder, () => {});
});
afterAll(() => rm(folder, { recursive: true }));

test('a full disk is told before Postgres meets it', async () => {
  const work = () => database.transaction((transaction) => transaction.query('select 1'));
  const full = { ...statfsSync(folder), bavail: 1000 };
  vi.mocked(statfsSync).mockReturnValueOnce(full);
  await expect(work()).rejects.toThrow(/disk .* is full/);
  await work();
  vi.mocked(statfsSync).mockReturnValueOnce(full);
  await expect(openEmbedded(folder, () => {})).rejects.toThrow(CannotStart);
});

test('a statement that uses up the stack fails alone', async () => {
  const nested = '['.repeat(10_000);
  await expect(
    database.transaction((transaction) => transaction.query('select $1::jsonb', [nested])),
  ).rejects.toThrow();
  const { rows } = await database.transaction((transaction) => transaction.query('select 1 as one'));
  expect(rows).toEqual([{ one: 1 }]);
});

test('a failing migration is named and changes nothing, and an older server leaves newer data alone', async () => {
  await database.close();
  const postgres = await PGlite.create(join(folder, 'database'));
  const later = {
    ...MIGRATIONS,
    './sql/9998_good.sql': 'create table good ()',
    './sql/9999_bad.sql': 'create table bad (); drop table good; select 1 / 0',
  };
  await expect(migrate((work) => postgres.transaction(work), later)).rejects.toThrow(
    './sql/9999_bad.sql failed: division by zero',
  );
  const { rows } = await postgres.query(
    `select to_regclass('good')::text as good, to_regclass('bad') as bad`,
  );
  expect(rows).toEqual([{ good: 'good', bad: null }]);
  await postgres.close();
  await expect(openEmbedded(folder, () => {})).rejects.toThrow('newer Varnelle (./sql/9998_good.sql)');
});

test('what is left of a damaged database is kept', async () => {
  const version = join(folder, 'database', 'PG_VERSION');
  await rename(version, `${version}.lost`);
  await expect(openEmbedded(folder, () => {})).rejects.toThrow(/can't be opened/);
  await rename(`${version}.lost`, version);
  const postgres = await PGlite.create(join(folder, 'database'));
  expect((await postgres.query('select from good')).rows).toEqual([]);
  await postgres.close();
});
