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

async function locate(path: string, create = false) {
  const [, parents = '', name = ''] = /^(.*\/)?([^/]+)\/?$/.exec(path) ?? [];
  return { folder: await findFolder(parents, create), name };
}

export async function findFile(path: string): Promise<FileSystemFileHandle> {
  const { folder, name } = await locate(path);
  return folder.getFileHandle(name);
}

export const openFile = async (path: string): Promise<File> => (await findFile(path)).getFile();

/** Where Chromium gathers what is written, beside the file that it belongs to. */
const UNFINISHED = '.crswap';

export const isUnfinished = (name: string) => name.endsWith(UNFINISHED);

/** Replaces a file atomically when the writer is closed; until then the old one stays. */
export async function openWriter(path: string) {
  const { folder, name } = await locate(path, true);
  // A killed browser leaves its temporary file behind, and each new one would get another name.
  await folder.removeEntry(name + UNFINISHED).catch(() => {});
  const file = await folder.getFileHandle(name, { create: true });
  return file.createWritable();
}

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
