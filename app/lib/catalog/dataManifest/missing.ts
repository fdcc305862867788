/**
 * Handles files that are missing on the server: a newer build replaces a file there, perhaps after this app has read
 * the manifest.
 */
import type { CategoryId, ManifestFileType } from '@formats/cardData';
import { ensureFreshManifest } from './refresh';
import { getFileUrl } from './store';

const RELIST_AGE_MS = 15_000;
const MISSING_WORDS = ['NoSuchKey', '"not_found"', 'Object not found'];

/** `body` is the first part of the answer, or null without one. */
export const isMissingObjectResponse = (status: number, body: string | null): boolean =>
  status === 404 ||
  (status === 400 && (body === null || MISSING_WORDS.some((words) => body.includes(words))));

/** Whether the file now has another address than the one that failed, so that one more try is worth it. */
export async function refreshAfterMissing(
  category: CategoryId,
  type: ManifestFileType,
  failedUrl: string,
): Promise<boolean> {
  await ensureFreshManifest(RELIST_AGE_MS);
  const url = getFileUrl(category, type)?.publicUrl;
  return url !== undefined && url !== failedUrl;
}
