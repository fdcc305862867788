import type { CategoryId } from '@formats/cardData';

export interface BootstrapManyOptions {
  /** Leaves the scanner's hashes for later. */
  deferHash?: boolean;
  /** Who wants it, for the timing records. */
  context?: string;
}

export interface BootstrapManyResult {
  ok: CategoryId[];
  /** With the text that tells the user why. */
  failed: { id: CategoryId; error: string }[];
}

export async function bootstrapCategory(
  _category: CategoryId,
  _options: { force?: boolean } = {},
): Promise<void> {
  throw new Error('Installing is being built');
}

export async function bootstrapMany(
  _categories: readonly CategoryId[],
  _onProgress?: (fraction: number) => void,
  _options: BootstrapManyOptions = {},
): Promise<BootstrapManyResult> {
  throw new Error('Installing is being built');
}

export const isBootstrapInflight = (_category: CategoryId): boolean => false;

/** How many bytes the snapshots have together, or null when any of them doesn't say. */
export const totalSnapshotBytes = (_categories: readonly CategoryId[]): number | null => null;
