/**
 * Brings a whole category onto the device: its snapshot is downloaded, checked, and copied into the catalogue at once
 * or not at all. The status store tells how far it is and what went wrong.
 */
import type { CategoryId } from '@formats/cardData';
import { getFileEntry } from '../dataManifest';
import { getCatalogStatus, needsBootstrap, subscribeCatalogStatus } from '../status';
import { bootstrapErrorMessage } from './errors';
import { installCategory, type InstallOptions } from './install';

export {
  bootstrapErrorKind,
  bootstrapErrorMessage,
  isPersistentBootstrapFailure,
  shouldRecordBootstrapFailure,
} from './errors';
export { importProgress } from './install';

const running = new Map<CategoryId, Promise<void>>();

export const isBootstrapInflight = (category: CategoryId): boolean => running.has(category);

/** Installs the category unless it is installed; `force` installs it again. Whoever asks meanwhile shares the install. */
export function bootstrapCategory(category: CategoryId, { force = false } = {}): Promise<void> {
  return ensureInstalled(category, {}, force);
}

function ensureInstalled(category: CategoryId, options: InstallOptions, force = false): Promise<void> {
  const current = running.get(category);
  if (current) return current;
  if (!force && !needsBootstrap(category)) return Promise.resolve();
  const install = installCategory(category, options).finally(() => running.delete(category));
  running.set(category, install);
  return install;
}

interface BootstrapManyResult {
  ok: CategoryId[];
  /** With the text that tells the user why. */
  failed: { id: CategoryId; error: string }[];
}

/** Installs those that aren't installed yet, all at the same time. Never fails. */
export async function bootstrapMany(
  categories: readonly CategoryId[],
  onProgress?: (fraction: number) => void,
  options: InstallOptions = {},
): Promise<BootstrapManyResult> {
  const unsubscribe = subscribeCatalogStatus(() => onProgress?.(meanProgress(categories)));
  const ends = await Promise.allSettled(categories.map((category) => ensureInstalled(category, options)));
  unsubscribe();
  onProgress?.(1);

  const result: BootstrapManyResult = { ok: [], failed: [] };
  categories.forEach((id, at) => {
    const end = ends[at]!;
    if (end.status === 'fulfilled') result.ok.push(id);
    else result.failed.push({ id, error: bootstrapErrorMessage(end.reason) });
  });
  return result;
}

function meanProgress(categories: readonly CategoryId[]): number {
  const { category: status } = getCatalogStatus();
  return categories.reduce((sum, category) => sum + status[category].progress, 0) / categories.length;
}

/** How many bytes the snapshots have together, or null when any of them doesn't say. */
export function totalSnapshotBytes(categories: readonly CategoryId[]): number | null {
  let total = 0;
  for (const category of categories) {
    const size = getFileEntry(category, 'catalog')?.byteSize ?? 0;
    if (size <= 0) return null;
    total += size;
  }
  return total;
}
