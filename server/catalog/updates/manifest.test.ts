import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Corrections } from '../corrections.ts';
import { DAY, dayNumber } from '../moments.ts';
import { Downloads, type Contents } from './downloads.ts';
import { dataManifest } from './manifest.ts';

const folder = await mkdtemp(join(tmpdir(), 'varnelle-manifest-'));
afterAll(() => rm(folder, { recursive: true }));

test('a file installed just before a newer one replaced it can still be brought up to date', async () => {
  let now = dayNumber('2026-11-02') * DAY;
  const small: Contents['catalog'] = (request) => ({
    upTo: request.now,
    valuesUpTo: request.now,
    async *write() {
      yield 'a file';
    },
  });
  const contents = { catalog: small, values: small, hash: small, 'market-index': small, 'set-index': small };
  // Reads `now` at each call, in seconds, so raising the variable later moves time for the
  // downloads too.
  const clock = { now: () => now / 1000 };
  const downloads = await Downloads.open(join(folder, 'downloads'), { clock, contents }, () => {});
  const corrections = await Corrections.open(folder);
  const english = async () => {
    downloads.refresh();
    for (const { name } of downloads.files(3)) await downloads.path(name);
    return dataManifest({ files: '', deltas: '' }, downloads, corrections, now).categories[0]!;
  };
  const before = await english();
  // After a long time without the server, all files are out of date and have to be rebuilt.
  now += 90 * DAY;
  // The 90 days lead from 2 November 2026 to 31 January 2027, so the year tells new files from
  // old; each poll refreshes again.
  const areNew = async () => (await english()).files.every(({ builtAt }) => builtAt > '2027');
  await expect.poll(areNew).toBe(true);
  const after = await english();
  await downloads.close();

  const old = before.files.find(({ fileType }) => fileType === 'catalog')!;
  // The plain reach, 60 days here and 30 for prices, starts after the 90-day-old file; only
  // counting `replaced` files brings the floors back to it.
  expect(after.catalog.deltaFloor! <= old.sourceMaxUpdatedAt!).toBe(true);
  expect(after.values.deltaFloor! <= old.meta!.lastValuesUpdatedAt!).toBe(true);
});
