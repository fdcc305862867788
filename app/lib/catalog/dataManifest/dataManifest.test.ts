/*
 * Runs the manifest module through its index against a mocked fetch: `serve` sets the answer, a
 * refresh parses and stores it, and the getters show what was kept. The module is loaded once, so
 * the stored manifest and the times of the last success and failure pass from one test to the
 * next. The clock is a fake one that moves when a test advances it.
 */
import '@app/testing/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fetchWithTimeout } from '../service/transport';
import {
  clearManifestFailureCooldown,
  ensureFreshManifest,
  getFileEntry,
  getManifest,
  getManifestCategory,
  getNewestFileEntry,
  isCatalogUpdateRequired,
  isMissingObjectResponse,
  manifestInFailureCooldown,
  parseManifestDocument,
  refreshAfterMissing,
  refreshDataManifest,
} from '.';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('../service/transport');

const file = (changes: object = {}) => ({
  fileType: 'catalog',
  schemaVersion: 6,
  versionLabel: 'a',
  publicUrl: 'https://cards.example/a',
  builtAt: '2026-12-24T10:00:00Z',
  ...changes,
});
const listing = (...files: unknown[]) => ({ format: 1, categories: [{ categoryId: 3, files }] });

/**
 * Builds a new Response for every call, since a body can be read just once. The answer stays in
 * force until the next `serve`, also across tests.
 */
const serve = (document: unknown, status = 200) =>
  vi.mocked(fetchWithTimeout).mockImplementation(async () => Response.json(document, { status }));

beforeEach(() => {
  vi.useFakeTimers({ now: Date.now() + 3_600_000 });
  vi.mocked(fetchWithTimeout).mockClear();
});
afterEach(() => vi.useRealTimers());

test('takes what is sound in a document and nothing else', () => {
  for (const document of [null, 7, { format: 2, categories: [] }, { format: 1, categories: {} }])
    expect(parseManifestDocument(document)).toBeNull();

  // One category survives: null has no id, '3' is a string, and 85 brings no list of files. Of its
  // six files the last survives: 'toString' is merely inherited by the version table, and the two
  // after it lack a readable time and an address.
  const manifest = parseManifestDocument({
    format: 1,
    repairSince: 'soon',
    categories: [
      null,
      { categoryId: '3', files: [] },
      { categoryId: 85 },
      {
        categoryId: 3,
        catalog: { watermark: '2026-12-24 10:00:00+00', deltaFloor: 7 },
        languages: ['en', 'EN', 'en', 'zh-TW'],
        files: [
          null,
          file({ fileType: 'price-history' }),
          file({ fileType: 'toString' }),
          file({ builtAt: 'yesterday' }),
          file({ publicUrl: '' }),
          file({ byteSize: '12', generated: 0 }),
        ],
      },
    ],
  });
  expect(manifest).toMatchObject({ repairSince: null, watermarkLagSeconds: 120, deltaBaseUrl: null });
  expect(manifest!.categories).toEqual([
    {
      categoryId: 3,
      categoryName: '',
      catalog: { watermark: '2026-12-24 10:00:00+00', deltaFloor: null },
      values: { watermark: null, deltaFloor: null },
      languages: ['en', 'zh-TW'],
      files: [{ ...file(), byteSize: null, generated: true, sourceMaxUpdatedAt: null, meta: null }],
    },
  ]);
});

// With 6 as the readable schema, 'a' and 'c' tie in the first case, and 'a' wins by standing
// first. In the second, 6 beats 5, and 'a' is marked as not generated while a 7 exists, so an
// update is required. In the third nothing is readable, which demands no update.
test('chooses the newest file that the app can read, and tells when only a newer app helps', async () => {
  const newer = file({ schemaVersion: 7, versionLabel: 'b' });
  for (const [files, readable, newest, required] of [
    [[newer, file(), file({ versionLabel: 'c' })], 'a', 'b', false],
    [[file({ schemaVersion: 5, versionLabel: 'd' }), file({ generated: false }), newer], 'a', 'b', true],
    [[newer], undefined, 'b', false],
  ] as const) {
    serve(listing(...files));
    await refreshDataManifest();
    expect(getFileEntry(3, 'catalog')?.versionLabel).toBe(readable);
    expect(getNewestFileEntry(3, 'catalog')?.versionLabel).toBe(newest);
    expect(isCatalogUpdateRequired(3)).toBe(required);
  }
});

test('a failed refresh keeps the last good document, and the next one waits a minute', async () => {
  serve(listing(file()));
  // Whichever call starts the load sets `running` before the next one looks, so one fetch serves
  // all three.
  await Promise.all([ensureFreshManifest(), refreshDataManifest(), ensureFreshManifest()]);
  expect(fetchWithTimeout).toHaveBeenCalledTimes(1);
  await ensureFreshManifest();
  expect(fetchWithTimeout).toHaveBeenCalledTimes(1);

  vi.advanceTimersByTime(300_000);
  serve({ format: 2 });
  expect(await refreshDataManifest()).toEqual({ ok: false, error: 'manifest document malformed' });
  serve({}, 502);
  expect(await refreshDataManifest()).toEqual({ ok: false, error: 'HTTP 502' });
  expect([getManifestCategory(3)?.files.length, manifestInFailureCooldown()]).toEqual([1, true]);

  // After 59 of the 60 seconds even a maximum age of 0 fetches nothing. With the cooldown cleared,
  // the last success is 359 seconds old, past the limit of 300, and the fetch goes out.
  serve(listing());
  vi.advanceTimersByTime(59_000);
  await ensureFreshManifest(0);
  expect(fetchWithTimeout).toHaveBeenCalledTimes(3);
  clearManifestFailureCooldown();
  await ensureFreshManifest();
  expect(getManifest()!.categories[0]!.files).toEqual([]);
});

test('tells a file that is gone from other refusals, and looks where it went', async () => {
  expect(
    [
      [404, 'anything'],
      [400, null],
      [400, '{"error":"not_found"}'],
      [400, 'not_found'],
      [403, 'NoSuchKey'],
    ].map(([status, body]) => isMissingObjectResponse(status as number, body as string | null)),
  ).toEqual([true, true, true, false, false]);

  // The first call fetches and finds address b. The second finds that answer younger than 15
  // seconds and compares without fetching.
  serve(listing(file({ publicUrl: 'https://cards.example/b' })));
  expect(await refreshAfterMissing(3, 'catalog', 'https://cards.example/a')).toBe(true);
  expect(await refreshAfterMissing(3, 'catalog', 'https://cards.example/b')).toBe(false);
  expect(await refreshAfterMissing(3, 'hash', 'https://cards.example/b')).toBe(false);
});
