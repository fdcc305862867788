/**
 * The app's own files. A path is a text such as "cache/catalog-3.sqlite"; folders come into being with their first
 * file. Failures of the storage itself come as the errors of `platform/storage`.
 */
import { stored } from './errors';
import { findFolder, isMissing, isUnfinished, openFile, remove } from './folders';
import type { Piece, Produce } from './replace';
import { writePieces } from './write';

export { download } from './download';
export type { Downloaded } from './messages';

/** The folder for files that can be fetched or made again. */
export const CACHE_FOLDER = 'cache/';
/** The folder for files that belong to the user. */
export const DOCUMENT_FOLDER = 'documents/';

/** The size in bytes, or null when there is no such file. */
export const fileSize = (path: string): Promise<number | null> => stored(sizeOf(path));

async function sizeOf(path: string) {
  try {
    return (await openFile(path)).size;
  } catch (error) {
    if (isMissing(error)) return null;
    throw error;
  }
}

/** The file's text, or that of its first `length` bytes. */
export const readText = (path: string, length?: number): Promise<string> =>
  stored(openFile(path).then((file) => file.slice(0, length).text()));

/** The file's bytes, or its first `length` ones. */
export const readBytes = (path: string, length?: number): Promise<Uint8Array<ArrayBuffer>> =>
  stored(openFile(path).then(async (file) => new Uint8Array(await file.slice(0, length).arrayBuffer())));

/** The file itself, whose bytes stay on the disk until somebody reads them. */
export const readFile = (path: string): Promise<File> => stored(openFile(path));

/** Replaces the file atomically: if writing fails, the old one stays. */
export const writeFile = (path: string, content: Piece): Promise<void> =>
  writeInPieces(path, (write) => write(content));

/** Writes a file piece by piece, for content that needn't stand in memory. It comes into being whole or not at all. */
export const writeInPieces = (path: string, produce: Produce): Promise<void> =>
  stored(writePieces(path, produce));

/** Deletes a file, or a folder with all it holds. Having nothing to delete is no error. */
export const deleteFile = (path: string): Promise<void> => stored(remove(path));

/** The names in a folder, in no order; none when there is no such folder. */
export const listFolder = (path: string): Promise<string[]> => stored(namesIn(path));

async function namesIn(path: string) {
  const names: string[] = [];
  try {
    const folder = await findFolder(path);
    for await (const name of folder.keys()) if (!isUnfinished(name)) names.push(name);
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
  return names;
}
