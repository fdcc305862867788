/**
 * The user's saved results. They stay on the device: a list by key, newest first, and two pictures for every face. The
 * list is stored before files are deleted and after they are written, so at worst a file is left over.
 */
import { deleteFile, listFolder, writeFile } from '@platform/files';
import { keyValueStore } from '@platform/keyValue';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { translatedVariant } from '@app/lib/catalog/v3Variants';
import { recordErrorOnce } from '@app/utils/logs';
import { FACES, type FaceId } from '../slotRule';
import { sanitizeEntry, type CenteringEntry } from './entries';
import { centeringDir, entryFiles, isSafeFileName, resolvePath, rowIdOfFile } from './fileNames';

export {
  isKnownVariant,
  sanitizeEntry,
  type CenteringEntry,
  type CenteringFace,
  type CenteringMatch,
  type FaceFileNames,
} from './entries';
export { centeringDir, newEntryId, newFaceFileNames, resolvePath } from './fileNames';

export const LIST_KEY = 'centering.list';
/** The first list that couldn't be read. While it is kept, no picture is swept away. */
export const CORRUPT_BACKUP_KEY = 'centering.list.corrupt';

const store = keyValueStore();

/** The pictures of a face that isn't stored yet. */
export interface FaceImages {
  readonly jpeg: Blob;
  readonly thumb: Blob;
}
export type NewImages = Partial<Record<FaceId, FaceImages>>;

let cached: { text: string; rows: readonly unknown[] } | undefined;
let wasCorrupt = false;
let savesInProgress = 0;

/** As stored, newest first. The same row is the same object for as long as the list is unchanged. */
export function loadList(): unknown[] {
  const text = store.getText(LIST_KEY);
  if (text === null) return [];
  if (text !== cached?.text) {
    try {
      const rows: unknown = JSON.parse(text);
      if (!Array.isArray(rows)) throw new Error('centering list is not an array');
      cached = { text, rows };
    } catch (error) {
      wasCorrupt = true;
      if (!store.has(CORRUPT_BACKUP_KEY)) store.set(CORRUPT_BACKUP_KEY, text);
      recordErrorOnce(error);
      return [];
    }
  }
  return [...cached.rows];
}

/** The list couldn't be read at some time since the app started. */
export const listWasCorrupt = (): boolean => wasCorrupt;

/** Calls the watcher after every change of the list; returns an unsubscribe function. */
export const watchList = (watcher: () => void): (() => void) => store.watch(LIST_KEY, watcher);

function writeList(rows: readonly unknown[]) {
  const text = JSON.stringify(rows);
  cached = { text, rows: [...rows] };
  store.set(LIST_KEY, text);
}

const idOf = (row: unknown): unknown => (row as { id?: unknown } | null)?.id;
const readable = (rows: readonly unknown[]): CenteringEntry[] =>
  rows.map(sanitizeEntry).filter((entry) => entry !== null);

export const findEntry = (id: string): CenteringEntry | undefined =>
  readable(loadList()).find((entry) => entry.id === id);

/** When anything fails, list and files are as they were. */
export async function saveEntry(entry: CenteringEntry, images: NewImages): Promise<void> {
  if (!entry.front && !entry.back) throw new Error('[Centering] a row needs at least one face');
  savesInProgress++;
  try {
    checkNames(entry, images);
    await writeImages(entry, images);
    const rows = loadList();
    const at = rows.findIndex((row) => idOf(row) === entry.id);
    const before = sanitizeEntry(rows[at]);
    writeList(at < 0 ? [entry, ...rows] : rows.with(at, entry));
    if (before) await deleteReplaced(before, entry, images);
  } finally {
    savesInProgress--;
  }
}

function checkNames(entry: CenteringEntry, images: NewImages) {
  const rows = readable(loadList());
  const taken = new Set(
    rows.flatMap(({ front, back }) => [front, back]).flatMap((face) => [face?.imagePath, face?.thumbPath]),
  );
  const stored = rows.find(({ id }) => id === entry.id);
  for (const face of FACES) {
    const result = entry[face];
    if (images[face]) {
      if (!result) throw new Error(`[Centering] images given for a ${face} the row does not have`);
      for (const name of [result.imagePath, result.thumbPath]) {
        if (!isSafeFileName(name)) throw new Error('[Centering] unsafe image path');
        if (taken.has(name)) throw new Error('[Centering] refusing to overwrite a stored image');
      }
    } else if (result) {
      const known = stored?.[face];
      if (known?.imagePath !== result.imagePath || known.thumbPath !== result.thumbPath)
        throw new Error(`[Centering] a ${face} without images must name the stored ${face}'s files`);
    }
  }
}

async function writeImages(entry: CenteringEntry, images: NewImages) {
  const files = FACES.flatMap((face) => {
    const [result, pictures] = [entry[face], images[face]];
    if (!result || !pictures) return [];
    return [[result.imagePath, pictures.jpeg] as const, [result.thumbPath, pictures.thumb] as const];
  });
  const written: string[] = [];
  try {
    for (const [name, picture] of files) {
      written.push(name);
      await writeFile(resolvePath(name), picture);
    }
  } catch (error) {
    await Promise.allSettled(written.map((name) => deleteFile(resolvePath(name))));
    throw error;
  }
}

async function deleteReplaced(before: CenteringEntry, entry: CenteringEntry, images: NewImages) {
  const owned = new Set(readable(loadList()).flatMap(entryFiles));
  const replaced = FACES.filter((face) => images[face] || !entry[face]).flatMap((face) => {
    const old = before[face];
    return old ? [old.imagePath, old.thumbPath] : [];
  });
  await deleteFiles(replaced.filter((name) => isSafeFileName(name) && !owned.has(name)));
}

/** What can't be deleted is left for the next sweep. */
async function deleteFiles(names: Iterable<string>) {
  await Promise.all([...names].map((name) => deleteFile(resolvePath(name)).catch(recordErrorOnce)));
}

async function namesInFolder(): Promise<string[] | null> {
  try {
    return await listFolder(centeringDir);
  } catch (error) {
    recordErrorOnce(error);
    return null;
  }
}

export async function deleteEntries(ids: readonly string[]): Promise<void> {
  const gone = new Set<unknown>(ids);
  const rows = loadList();
  const removed = rows.filter((row) => gone.has(idOf(row)));
  if (removed.length === 0) return;
  writeList(rows.filter((row) => !gone.has(idOf(row))));
  const files = new Set(readable(removed).flatMap(entryFiles));
  for (const name of (await namesInFolder()) ?? [])
    if (gone.has(rowIdOfFile(name)) && isSafeFileName(name)) files.add(name);
  await deleteFiles(files);
}

/** A list that couldn't be read goes too. */
export async function clearAll(): Promise<void> {
  writeList([]);
  store.remove(CORRUPT_BACKUP_KEY);
  await deleteFiles((await namesInFolder()) ?? []);
}

const isSweepBlocked = () => savesInProgress > 0 || wasCorrupt || store.has(CORRUPT_BACKUP_KEY);

/** Deletes pictures that belong to no result, as a save leaves them that was cut off. */
export async function sweepOrphans(): Promise<void> {
  if (isSweepBlocked()) return;
  const names = await namesInFolder();
  if (!names?.length) return;
  const rows = loadList();
  // A row that can't be read may still own files.
  const isUnsure = rows.some((row) => sanitizeEntry(row) === null);
  if (isSweepBlocked() || isUnsure) return;
  const owned = new Set(readable(rows).flatMap(entryFiles));
  await deleteFiles(names.filter((name) => !owned.has(name)));
}

/** Translates printings of the older generation whose cards are at hand by now; returns how many. */
export function resolveCenteringV3Variants(itemOf: (id: string) => CatalogItem | undefined): number {
  const rows = loadList();
  if (wasCorrupt) return 0;
  let changed = 0;
  const resolved = rows.map((row) => {
    const match = (row as Partial<CenteringEntry> | null)?.match;
    const printing = match instanceof Object ? translatedVariant(match, itemOf(String(match.id))) : undefined;
    if (printing === undefined) return row;
    changed++;
    const { variant: _, v3Variant: __, ...rest } = match!;
    return { ...(row as object), match: { ...rest, ...(printing !== null && { variant: printing }) } };
  });
  if (changed > 0) writeList(resolved);
  return changed;
}
