/** Replaces files atomically: until all of the new content is written, the old one stays. */
import { locate, openSync, UNFINISHED } from './folders';

export type Piece = string | BufferSource | Blob;

/** Writes the content piece by piece; each must be waited for. When it throws, nothing has changed. */
export type Produce = (write: (piece: Piece) => Promise<void>) => Promise<void>;

interface Writer {
  write(piece: Piece): Promise<void>;
  close(): Promise<void>;
  abort(): Promise<void>;
}

/** Safari has this since version 26. Before that only workers can write, by synchronous access. */
export const hasWritableFiles = (): boolean => 'createWritable' in FileSystemFileHandle.prototype;

export async function replaceFile(path: string, produce: Produce): Promise<void> {
  const { folder, name } = await locate(path, true);
  // A killed page leaves its unfinished file behind.
  await folder.removeEntry(name + UNFINISHED).catch(() => {});
  const writer = hasWritableFiles() ? await openWritable(folder, name) : await openUnfinished(folder, name);
  try {
    await produce((piece) => writer.write(piece));
    await writer.close();
  } catch (error) {
    await writer.abort().catch(() => {});
    throw error;
  }
}

async function openWritable(folder: FileSystemDirectoryHandle, name: string): Promise<Writer> {
  const file = await folder.getFileHandle(name, { create: true });
  const stream = await file.createWritable();
  return {
    write: (piece) => stream.write(piece),
    close: () => stream.close(),
    async abort() {
      await stream.abort().catch(() => {});
      // Opening the stream has made an empty file, which must not stay.
      if ((await file.getFile()).size === 0) await folder.removeEntry(name);
    },
  };
}

async function openUnfinished(folder: FileSystemDirectoryHandle, name: string): Promise<Writer> {
  const file = await folder.getFileHandle(name + UNFINISHED, { create: true });
  const access = await openSync(file);
  let at = 0;
  return {
    async write(piece) {
      const bytes = new Uint8Array(await new Blob([piece]).arrayBuffer());
      const written = access.write(bytes, { at });
      if (written < bytes.length) throw new DOMException('Only a part was written', 'QuotaExceededError');
      at += written;
    },
    async close() {
      access.close();
      await (file as Movable).move(folder, name);
    },
    async abort() {
      access.close();
      await folder.removeEntry(file.name);
    },
  };
}

/** All browsers have this method; the types lack it. */
interface Movable extends FileSystemFileHandle {
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>;
}
