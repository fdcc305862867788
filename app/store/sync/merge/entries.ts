/*
 * Merges the backend's watchlist rows into the device's entries, in page order. A deleted row
 * clears the entry of its client id, and another row is written under its own client id once a
 * twin with the same version has made way. Where the twin's key is blocked, nothing is written,
 * and the row goes back to the caller with that key.
 */
import type { ChangeBuilder } from '@app/lib/userData/changes';
import { WATCHED_VERSION } from '@app/lib/userData/details';
import { watchVersionKey } from '@app/lib/userData/fields';
import type { WatchlistEntry } from '@app/lib/userData/records';
import { putEntryTx, watchlistExistsTx } from '@app/lib/userData/writes';
import type { ServerWatchRow } from '@app/services/userData';
import type { ResidentDatabase } from '@platform/sqlite';
import { watchlistEntryKey } from '../keys';
import { memoized, type Collided, type IsBlocked } from './types';

export function mergeEntriesTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerWatchRow[],
  isBlocked: IsBlocked,
): Collided<'watchlist'>[] {
  const collided: Collided<'watchlist'>[] = [];
  const watchlistExists = memoized((id) => watchlistExistsTx(database, id));
  const put = (row: ServerWatchRow, clientId: string, entry: WatchlistEntry | null) =>
    putEntryTx(database, changes, row.watchlist_id, clientId, entry);

  for (const row of rows) {
    // Rows of a watchlist that the device lacks are passed over, deletions included.
    if (!watchlistExists(row.watchlist_id)) continue;
    if (row.deleted_at !== null) {
      put(row, row.client_id, null);
      continue;
    }
    const entry = entryOf(row);
    // Another entry may watch this version already: the backend's takes its place.
    const twin = database.first<{ client_id: string }>(
      `SELECT client_id FROM watchlist_items
       WHERE watchlist_id = ? AND item_id = ? AND version_key = ? AND client_id <> ?`,
      [row.watchlist_id, row.item_id, watchVersionKey(entry), row.client_id],
    );
    // Stays undefined without a twin, so isBlocked is asked only when an entry would be displaced.
    const key = twin && watchlistEntryKey(String(row.watchlist_id), twin.client_id);
    if (key && isBlocked(key)) {
      collided.push({ row, key });
      continue;
    }
    // Null removes the twin, so that one entry is left for the version.
    if (twin) put(row, twin.client_id, null);
    put(row, row.client_id, entry);
  }
  return collided;
}

const entryOf = (row: ServerWatchRow): WatchlistEntry => ({
  clientId: row.client_id,
  itemId: String(row.item_id),
  rowId: String(row.id),
  addedAt: Date.parse(row.created_at),
  ...WATCHED_VERSION.read(row),
});
