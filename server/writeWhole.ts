import { rename, writeFile } from 'node:fs/promises';

/**
 * Replaces a file at once: it gets its name only when all of it is on the disk, so that a process killed at any moment
 * leaves the old one or the new one. What is half written stands beside it, as `.new`, until the next time.
 */
export async function writeWhole(
  path: string,
  content: Parameters<typeof writeFile>[1],
  { mode }: { mode?: number } = {},
): Promise<void> {
  await writeFile(`${path}.new`, content, { flush: true, mode });
  await rename(`${path}.new`, path);
}
