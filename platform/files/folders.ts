/** Finds the files of a path such as "cache/catalog-3.sqlite" in the browser's private file system. */
import { StorageRefusedError } from '@platform/storage';

export async function findFolder(path: string, create = false): Promise<FileSystemDirectoryHandle> {
  // Browsers only offer private files over HTTPS and at localhost.
  if (!navigator.storage?.getDirectory) throw new StorageRefusedError('This page has no files');
  let folder = await navigator.storage.getDirectory();
  for (const name of path.split('/').filter(Boolean))
    folder = await folder.getDirectoryHandle(name, { create });
  return folder;
}

export async function locate(path: string, create = false) {
  const [, parents = '', name = ''] = /^(.*\/)?([^/]+)\/?$/.exec(path) ?? [];
  return { folder: await findFolder(parents, create), name };
}

export async function findFile(path: string): Promise<FileSystemFileHandle> {
  const { folder, name } = await locate(path);
  return folder.getFileHandle(name);
}

export const openFile = async (path: string): Promise<File> => (await findFile(path)).getFile();

/** Where a file's new content gathers, beside the old one: Chromium's own name for it, which the fallback takes too. */
export const UNFINISHED = '.crswap';

export const isUnfinished = (name: string) => name.endsWith(UNFINISHED);

/** Deletes a file or folder. A missing one is no error. */
export async function remove(path: string): Promise<void> {
  try {
    const { folder, name } = await locate(path);
    await folder.removeEntry(name, { recursive: true });
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
}

export const isMissing = (error: unknown) => error instanceof DOMException && error.name === 'NotFoundError';

/** A file as only a worker can open it, which the types for pages lack. */
export interface SyncFile {
  getSize(): number;
  read(into: Uint8Array, options: { at: number }): number;
  write(from: Uint8Array, options: { at: number }): number;
  close(): void;
}

/** Opens a file for this worker alone. */
export const openSync = (file: FileSystemFileHandle): Promise<SyncFile> =>
  (file as unknown as { createSyncAccessHandle(): Promise<SyncFile> }).createSyncAccessHandle();
