/*
 * Checks how downloadable files are built, kept across restarts and replaced, using a temporary
 * folder, a clock set by hand and contents that are only a few words long. Each start adds its
 * instance to `open`, so that the cleanup can close it before the folder goes. The made-up
 * contents note in `built` what is being written, which lets a test tell a rebuilt file from one
 * that was kept. A restart is played by closing one instance and opening another on the same
 * folder.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FILE_SCHEMA_VERSIONS } from '@formats/cardData';
import { Downloads, type Contents } from './downloads.ts';

let folder: string;
let now: number;
let built: string[];
let open: Downloads[];

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'varnelle-downloads-'));
  now = Date.parse('2026-11-02T12:00:00Z');
  built = [];
  open = [];
});
afterEach(async () => {
  // Closing waits for the running jobs, which could otherwise still write into the folder while it
  // is removed.
  for (const downloads of open) await downloads.close();
  await rm(folder, { recursive: true });
});

const make =
  (type: string): Contents['catalog'] =>
  (request) => ({
    upTo: request.now,
    // Writes in two pieces with a pause between them, so that a file is really unfinished for a
    // while. The note is made when writing begins, not when it ends.
    async *write() {
      built.push(`${type}-${request.category}`);
      yield `${type} `;
      await setTimeout(1);
      if (request.pace.due) await request.pace.rest();
      yield 'complete';
    },
  });

async function start(): Promise<Downloads> {
  const types = Object.keys(FILE_SCHEMA_VERSIONS).map((type) => [type, make(type)]);
  const contents = Object.fromEntries(types) as Contents;
  const downloads = await Downloads.open(folder, { clock: { now: () => now }, contents }, () => {});
  open.push(downloads);
  return downloads;
}

const fileOf = (downloads: Downloads, type = 'catalog') =>
  downloads.files(3).find((file) => file.type === type)!;
const textOf = async (downloads: Downloads, type?: string) =>
  readFile((await downloads.path(fileOf(downloads, type).name))!, 'utf8');

/**
 * Asking for a path waits for that file's job, so afterwards nothing is left to build.
 */
async function complete(downloads: Downloads) {
  for (const category of [3, 85, 1001] as const) {
    for (const { name } of downloads.files(category)) await downloads.path(name);
  }
}

test('the first start has every catalogue, and what still follows can be asked for already', async () => {
  const downloads = await start();
  // Only the first three are compared, because other files may have been started by now.
  expect(built.slice(0, 3)).toEqual(['catalog-3', 'catalog-85', 'catalog-1001']);
  expect(fileOf(downloads).bytes).toBe('catalog complete'.length);
  expect(await textOf(downloads, 'values')).toBe('values complete');
  await complete(downloads);

  await downloads.close();
  built = [];
  await complete(await start());
  expect(built).toEqual([]);
});

test('after a start that was cut short, only what is missing or half-written is built', async () => {
  const first = await start();
  await complete(first);
  await first.close();
  const cut = join(folder, fileOf(first, 'hash').name);
  // These 8 bytes differ from the 13 that the index remembers for `hash complete`, and that is how
  // the next start notices the damage.
  await writeFile(cut, 'hash com');
  await writeFile(join(folder, 'values-3-1.json.new'), 'values');

  built = [];
  const second = await start();
  expect(built, 'the start waits for nothing that it can do without').toEqual([]);
  // The second start had all its catalogues and so began no work; this call does.
  second.refresh();
  expect(await textOf(second, 'hash')).toBe('hash complete');
  await complete(second);
  expect(built).toEqual(['hash-3']);
  expect((await readdir(folder)).filter((name) => name.endsWith('.new'))).toEqual([]);
});

test('an old file serves until the new one is there, and whoever was just told of it even longer', async () => {
  const replace = async (downloads: Downloads) => {
    // Eight days are more than the seven after which a catalogue is rebuilt, the longest limit of
    // all kinds.
    now += 8 * 86_400_000;
    downloads.refresh();
    // The clock counts milliseconds and a `Moment` microseconds, hence the factor 1000.
    await expect.poll(() => fileOf(downloads).built).toBe(now * 1000);
  };
  const first = await start();
  await complete(first);
  const old = fileOf(first);
  // Not awaited yet: `replace` has already called `refresh` when it returns its promise, so the
  // next lines look at the time during the rebuild.
  const replacing = replace(first);
  expect(fileOf(first)).toEqual(old);
  expect(await textOf(first)).toBe('catalog complete');
  await replacing;
  expect(fileOf(first).name).not.toBe(old.name);
  await first.close();

  const second = await start();
  // The new instance knows the previous file only from the index on disk.
  expect(await readFile((await second.path(old.name))!, 'utf8')).toBe('catalog complete');
  await replace(second);
  await second.close();
  // The second replacement pushes the first file out, as only one predecessor is kept.
  expect(await second.path(old.name)).toBeUndefined();
  expect(await readdir(folder)).not.toContain(old.name);
});

test('files of another edition are thrown away, and readers of it must start anew', async () => {
  const first = await start();
  await complete(first);
  await first.close();
  const index = join(folder, 'index.json');
  await writeFile(index, (await readFile(index, 'utf8')).replace(/"edition":\d+/, '"edition":0'));
  built = [];
  // Moves the clock on, since a new edition counts from the moment of this start and has to be
  // later than the first.
  now += 1000;
  const second = await start();
  expect(built.slice(0, 3)).toEqual(['catalog-3', 'catalog-85', 'catalog-1001']);
  expect(second.edition).toBeGreaterThan(first.edition);
});
