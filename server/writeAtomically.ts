import { rename, writeFile } from 'node:fs/promises';

/**
 * Replaces a file atomically: the new content is written to a temporary file (`.new`) and renamed when all of it is on
 * the disk. If the process is killed at any moment, the file has either the old or the new content.
 */
export async function writeAtomically(
  path: string,
  content: Parameters<typeof writeFile>[1],
  { mode }: { mode?: number } = {},
): Promise<void> {
  await writeFile(`${path}.new`, content, { flush: true, mode });
  await rename(`${path}.new`, path);
}
