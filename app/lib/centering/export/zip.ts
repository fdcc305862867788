/** Writes an archive member by member, so that no more than one of them stands in memory. */
import { Zip, ZipPassThrough } from 'fflate';
import { writeInPieces } from '@platform/files';

export interface ZipMemberSource {
  readonly name: string;
  /** Null when it can't be had: the member is left out. */
  bytes(): Promise<Uint8Array | null>;
}

interface Progress {
  onProgress(done: number, total: number): void;
  shouldCancel(): boolean;
}

export async function writeZipFile(
  path: string,
  members: readonly ZipMemberSource[],
  { onProgress, shouldCancel }: Progress,
): Promise<{ written: number; skipped: number }> {
  let [written, skipped] = [0, 0];
  await writeInPieces(path, async (write) => {
    let pieces: Uint8Array<ArrayBuffer>[] = [];
    const zip = new Zip((error, piece) => {
      if (error) throw error;
      pieces.push(piece as Uint8Array<ArrayBuffer>);
    });
    const flush = async () => {
      const ready = pieces;
      pieces = [];
      for (const piece of ready) await write(piece);
    };
    for (const [done, { name, bytes }] of members.entries()) {
      if (shouldCancel()) break;
      const content = await bytes();
      if (content) {
        // Photos are compressed already.
        const member = new ZipPassThrough(name);
        zip.add(member);
        member.push(content, true);
        await flush();
        written++;
      } else skipped++;
      onProgress(done + 1, members.length);
    }
    zip.end();
    await flush();
  });
  return { written, skipped };
}
