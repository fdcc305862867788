/*
 * Keeps one text for each pair of category and resource in sync_state, and leaves its meaning to
 * the callers.
 */
import type { Queries } from '@platform/sqlite';
import type { CategoryId } from '../regions';
import type { CatalogSyncResource } from './schema';

/** How far a category has come, or null when that was never noted. */
export async function readSyncState(
  queries: Queries,
  category: CategoryId,
  resource: CatalogSyncResource,
): Promise<string | null> {
  const row = await queries.first<{ value: string | null }>(
    'SELECT last_synced_at AS value FROM sync_state WHERE category_id = ? AND resource = ?',
    [category, resource],
  );
  // A missing row and a stored NULL look the same to the caller.
  return row?.value ?? null;
}

export async function writeSyncState(
  queries: Queries,
  category: CategoryId,
  resource: CatalogSyncResource,
  value: string,
): Promise<void> {
  // The pair is the primary key, so a second write replaces the first instead of adding a row.
  await queries.run(
    'INSERT OR REPLACE INTO sync_state (category_id, resource, last_synced_at) VALUES (?, ?, ?)',
    [category, resource, value],
  );
}
