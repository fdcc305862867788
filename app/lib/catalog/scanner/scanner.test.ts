/*
 * Runs the refresh and the loading of hashes together, from manifest to scanner result, with the
 * transport, the key-value store and error recording replaced. `serve` decides what a download
 * brings and `list` which version the manifest names; the tests then look at the status, the
 * stored file and the number of downloads. Storage and status are shared by the tests, so each one
 * starts from a cleared category 3 with version 'new' listed.
 */
import '@app/testing/browser';
import { beforeEach, expect, test, vi } from 'vitest';
import { parseManifestDocument, setManifest } from '../dataManifest';
import { getCatalogStatus } from '../status';
import { downloadToFile, readText } from '../service/transport';
import { writeHashJson } from './hashSnapshotStorage';
import { clearHash, getHashLabel, hasHashBlob, loadCategoryHashes, refreshHashIfNeeded } from '.';

vi.mock('@platform/keyValue', () => import('@app/testing/keyValue'));
vi.mock('../service/transport');
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));

const cards = [{ id: 1, hash64: 'ab', hash256: 'cd' }];
/**
 * The second card has an empty `hash256`, so it is dropped and the count is 1.
 */
const FILE = { categoryId: 3, cards: [...cards, { id: 2, hash64: 'ef', hash256: '' }] };

function serve(text: string, status = 200) {
  // Forgets earlier calls, so that a test counts its own downloads alone.
  vi.mocked(downloadToFile).mockClear();
  vi.mocked(downloadToFile).mockImplementation(async (_, uri) => ({ uri, status, headers: {} }));
  vi.mocked(readText).mockResolvedValue(text);
}

function list(versionLabel: string) {
  const file = { fileType: 'hash', schemaVersion: 2, versionLabel, publicUrl: 'a', builtAt: '2026-12-24' };
  setManifest(parseManifestDocument({ format: 1, categories: [{ categoryId: 3, files: [file] }] })!);
}

beforeEach(() => {
  clearHash(3);
  list('new');
});

test('fetches a new version once, and hands the scanner what is complete in it', async () => {
  serve(JSON.stringify(FILE));
  // The second call finds the first one running and shares its promise; the call after it finds
  // the label 'new' already stored. Hence one download for three calls.
  await Promise.all([refreshHashIfNeeded(3), refreshHashIfNeeded(3)]);
  await refreshHashIfNeeded(3);
  expect(downloadToFile).toHaveBeenCalledTimes(1);
  expect(getCatalogStatus().hash[3]).toEqual({ status: 'ready', progress: 1, error: null });
  expect(await loadCategoryHashes(3)).toEqual({ kind: 'ok', cards, count: 1 });
});

test.each([
  ['another category’s', JSON.stringify({ ...FILE, categoryId: 85 }), 'does not match requested 3'],
  [
    'an otherwise hashed',
    JSON.stringify({ ...FILE, cropTopRatio: 0.5 }),
    'params mismatch for 3: crop 0.5, fade 0.2',
  ],
  ['no', '{"statusCode":404,"message":"gone"}', 'server error (status 404): gone'],
  ['a cut-off', JSON.stringify(FILE).slice(0, 40), 'not valid JSON (preview: "{'],
])('%s file is refused, and an older one stays in use', async (_, text, error) => {
  serve(text);
  await refreshHashIfNeeded(3);
  expect(getCatalogStatus().hash[3]).toMatchObject({
    status: 'error',
    error: expect.stringContaining(error),
  });
  expect(hasHashBlob(3)).toBe(false);

  // The label 'old' differs from the listed 'new', so the same bad file is fetched and refused
  // once more, this time with a usable file to fall back on.
  writeHashJson(3, JSON.stringify(FILE), 'old');
  await refreshHashIfNeeded(3);
  expect([getCatalogStatus().hash[3].status, getHashLabel(3)]).toEqual(['ready', 'old']);
});

test('what was cleared meanwhile is not stored, and a file that turns out broken is fetched again', async () => {
  serve(JSON.stringify(FILE));
  const refresh = refreshHashIfNeeded(3);
  // Comes while the refresh is still waiting to begin its download, so the refresh stops there.
  clearHash(3);
  await refresh;
  expect([hasHashBlob(3), getCatalogStatus().hash[3].status]).toEqual([false, 'idle']);

  // The label is the current one, so the refresh would skip this file had loading not removed the
  // label.
  writeHashJson(3, 'broken', 'new');
  expect((await loadCategoryHashes(3)).kind).toBe('error');
  await refreshHashIfNeeded(3);
  expect((await loadCategoryHashes(3)).kind).toBe('ok');
});
