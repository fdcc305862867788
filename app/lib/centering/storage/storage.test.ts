/*
 * Runs the storage of results against a disk held in memory and checks what is left of list and
 * files after saving, failing, deleting, sweeping and reading old data. The fake file and
 * key-value modules share one disk object, which the tests also change directly to fill it up or
 * to damage the list. Before each test the disk is emptied and the storage module is loaded anew,
 * because it keeps state of its own between calls. Tests must therefore go through the storage
 * variable and import only types from the module directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { EMPTY_LINES } from '../faces';
import { perSide } from '../geometry';
import type { CenteringEntry, CenteringFace, FaceImages } from './index';

/** The phone's disk: files by path, and stored texts. */
const disk = vi.hoisted(() => ({
  files: new Map<string, unknown>(),
  values: new Map<string, string>(),
  isFull: false,
}));

// Vitest moves these mocks above the imports, which is why the disk they use has to come from
// vi.hoisted.
vi.mock('@platform/files', () => ({
  DOCUMENT_FOLDER: 'documents/',
  deleteFile: async (path: string) => void disk.files.delete(path),
  // Returns bare names without the folder, as sweeping and deleting compare them with the names in
  // the entries.
  listFolder: async (folder: string) =>
    [...disk.files.keys()].filter((path) => path.startsWith(folder)).map((path) => path.split('/').at(-1)),
  writeFile: async (path: string, content: unknown) => {
    // Only thumbnails fail, so the photo is already written when the error comes and the save has
    // something to clean up.
    if (disk.isFull && path.includes('-th')) throw new Error('full');
    disk.files.set(path, content);
  },
}));
vi.mock('@platform/keyValue', () => ({
  keyValueStore: () => ({
    // A missing key must give null, since loadList takes exactly that for an empty list.
    getText: (key: string) => disk.values.get(key) ?? null,
    has: (key: string) => disk.values.has(key),
    set: (key: string, value: string) => disk.values.set(key, value),
    remove: (key: string) => disk.values.delete(key),
    watch: () => () => {},
  }),
}));
vi.mock('@app/utils/logs', () => ({ recordErrorOnce: () => {} }));

/**
 * Plain texts will do for blobs, because the fake disk stores whatever it is given.
 */
const IMAGES = { jpeg: 'photo', thumb: 'small' } as unknown as FaceImages;

let storage: typeof import('./index');
beforeEach(async () => {
  disk.files.clear();
  disk.values.clear();
  disk.isFull = false;
  // Without this, the cached list, the corrupt mark and the last file stamp would carry over from
  // the test before.
  vi.resetModules();
  storage = await import('./index');
});

/**
 * Each call names new files, even twice within a millisecond, so a second face for the same id
 * stands for a new measurement.
 */
const face = (id: string, side: 'front' | 'back'): CenteringFace => ({
  face: side,
  design: null,
  layout: 'standard',
  detectedLayout: 'standard',
  ...storage.newFaceFileNames(id, side),
  pxPerMm: 10,
  marginMm: 4,
  imageW: 710,
  imageH: 960,
  lines: EMPTY_LINES,
  detectedLines: EMPTY_LINES,
  flags: perSide(() => ({ doubt: false, unstable: false, missing: false, edited: false })),
  lockKind: 'clean',
});
const entry = (id: string, faces: Partial<CenteringEntry> = {}): CenteringEntry => ({
  id,
  createdAt: 1,
  front: face(id, 'front'),
  back: null,
  ...faces,
});
const ids = () => storage.loadList().map((row) => (row as CenteringEntry).id);
const files = () => [...disk.files.keys()].map((path) => path.split('/').at(-1)).sort();

// Saving a1 again leaves it at its place behind b2, and its first two files are deleted: two
// results with two files each make four.
test('results are kept newest first, and a face measured again takes the place of its old photo', async () => {
  const first = entry('a1');
  await storage.saveEntry(first, { front: IMAGES });
  await storage.saveEntry(entry('b2'), { front: IMAGES });
  const again = { ...first, front: face('a1', 'front') };
  await storage.saveEntry(again, { front: IMAGES });
  expect(ids()).toEqual(['b2', 'a1']);
  expect(files()).toHaveLength(4);
  expect(files()).toContain(again.front.imagePath);
  expect(storage.sanitizeEntry(storage.loadList()[1])).toEqual(again);

  await storage.deleteEntries(['a1']);
  expect([ids(), files().length]).toEqual([['b2'], 2]);
});

// Three ways to fail: the disk fills up after the photo was written, new images name files that a1
// owns, and a face without images belongs to no stored row.
test('a save that fails leaves list and files as they were', async () => {
  await storage.saveEntry(entry('a1'), { front: IMAGES });
  const before = [ids(), files()];
  disk.isFull = true;
  await expect(storage.saveEntry(entry('b2'), { front: IMAGES })).rejects.toThrow('full');
  disk.isFull = false;
  const stored = storage.sanitizeEntry(storage.loadList()[0])!;
  await expect(storage.saveEntry({ ...entry('c3'), front: stored.front }, { front: IMAGES })).rejects.toThrow(
    'overwrite',
  );
  await expect(storage.saveEntry(entry('d4'), {})).rejects.toThrow('without images');
  expect([ids(), files()]).toEqual(before);
});

test('the sweep takes what belongs to nobody, but nothing while a list is unreadable', async () => {
  await storage.saveEntry(entry('a1'), { front: IMAGES });
  disk.files.set(`${storage.centeringDir}/x9-front-1.jpg`, 'left over');
  const list = disk.values.get(storage.LIST_KEY)!;

  // Valid JSON that is no array counts as unreadable too. Loading it sets the mark and keeps the
  // backup, and both block the sweep, so all three files stay.
  disk.values.set(storage.LIST_KEY, '{"not": "a list"}');
  expect(storage.loadList()).toEqual([]);
  await storage.sweepOrphans();
  expect(files()).toHaveLength(3);
  expect(disk.values.get(storage.CORRUPT_BACKUP_KEY)).toBe('{"not": "a list"}');

  disk.values.set(storage.LIST_KEY, list);
  disk.values.delete(storage.CORRUPT_BACKUP_KEY);
  // Removing the backup is not enough: the module remembers the corrupt list until it is loaded
  // again. After that, the sweep takes the file of x9 and leaves the two of a1.
  vi.resetModules();
  storage = await import('./index');
  await storage.sweepOrphans();
  expect(files()).toHaveLength(2);
});

test('what any version has stored is read, with the usual values where something is missing', () => {
  expect(storage.sanitizeEntry({ id: '' })).toBeNull();
  const read = storage.sanitizeEntry({
    id: 'a1',
    match: { id: '7', name: 'Snom', variant: 'NO', language: 'ja' },
    back: {
      face: 'front',
      pxPerMm: -1,
      marginMm: 0,
      lines: { outer_top: { a: 1 } },
      flags: { top: { doubt: 1 } },
    },
  })!;
  expect(read).toMatchObject({ createdAt: 0, front: null, match: { id: '7', number: '', language: 'ja' } });
  expect(read.match).not.toHaveProperty('variant');
  // The negative scale falls back to 10 while the margin of 0 is kept, so the width is 63 * 10 =
  // 630. One line with half its values brings back the default set.
  expect(read.back).toMatchObject({ face: 'back', pxPerMm: 10, imageW: 630, lines: EMPTY_LINES });
  expect(read.back!.flags.top.doubt).toBe(false);
});
