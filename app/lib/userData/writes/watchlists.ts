/** Changes of watchlists and of what they watch, to be combined within one write. */
import type { ResidentDatabase } from '@platform/sqlite';
import type { ChangeBuilder } from '../changes';
import type { WatchlistEntry, WatchlistRecord } from '../records';
import { putEntryTx } from './entries';
import { publicFlag, renumberRecord, updateRecord } from './sql';

/**
 * Undefined leaves the stored value. Null for `isPrivate` or `linkKey` is written as NULL, unlike
 * in `upsertWatchlistTx`, where null keeps what is stored.
 */
export interface WatchlistChanges {
  name?: string;
  isDefault?: boolean;
  isPrivate?: boolean | null;
  linkKey?: string | null;
  createdAt?: number;
  updatedAt?: number;
}

/** Entry client id → what is to be stored; null deletes the entry. */
export type EntryWrites = Readonly<Record<string, WatchlistEntry | null>>;

export const watchlistExistsTx = (database: ResidentDatabase, watchlistId: number): boolean =>
  database.first('SELECT 1 AS x FROM watchlists WHERE id = ?', [watchlistId]) !== undefined;

/** Creates or updates a watchlist. Null fields for its sharing leave the stored ones. */
export function upsertWatchlistTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlist: WatchlistRecord,
): void {
  // On a conflict, COALESCE falls back to the stored sharing fields: a watchlist with a link key
  // keeps it when `linkKey` is null. A new record simply gets NULL there. All other fields are
  // overwritten.
  database.run(
    `INSERT INTO watchlists (id, name, is_default, is_public, link_key, created_at_ms, updated_at_ms)
     VALUES (?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT (id) DO UPDATE SET name = excluded.name, is_default = excluded.is_default,
       is_public = COALESCE(excluded.is_public, is_public), link_key = COALESCE(excluded.link_key, link_key),
       created_at_ms = excluded.created_at_ms, updated_at_ms = excluded.updated_at_ms`,
    [
      Number(watchlist.id),
      watchlist.name,
      Number(watchlist.isDefault),
      sharing(watchlist.isPrivate ?? null),
      watchlist.linkKey ?? null,
      watchlist.createdAt,
      watchlist.updatedAt,
    ],
  );
  changes.touchWatchlist(watchlist.id);
}

export function editWatchlistTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlistId: string,
  edit: WatchlistChanges,
): boolean {
  if (!watchlistExistsTx(database, Number(watchlistId))) return false;
  updateRecord(database, 'watchlists', Number(watchlistId), {
    name: edit.name,
    is_default: edit.isDefault === undefined ? undefined : Number(edit.isDefault),
    is_public: edit.isPrivate === undefined ? undefined : sharing(edit.isPrivate),
    link_key: edit.linkKey,
    created_at_ms: edit.createdAt,
    updated_at_ms: edit.updatedAt,
  });
  changes.touchWatchlist(watchlistId);
  return true;
}

export function removeWatchlistTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlistId: string,
): boolean {
  const id = Number(watchlistId);
  if (!watchlistExistsTx(database, id)) return false;
  // Going through `deleteEntries` reports each entry as gone, which deleting the record alone
  // wouldn't do.
  deleteEntries(database, changes, id);
  database.run('DELETE FROM watchlists WHERE id = ?', [id]);
  changes.touchWatchlist(watchlistId);
  return true;
}

/** At most one watchlist is the default; null leaves none. */
export function setDefaultWatchlistTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlistId: string | null,
): void {
  // Every watchlist is compared with the wanted one, which also clears the former default. An id
  // that matches none has the same effect as null.
  const watchlists = database.all<{ id: number; is_default: number }>(
    'SELECT id, is_default FROM watchlists',
  );
  for (const { id, is_default } of watchlists) {
    const wanted = Number(String(id) === watchlistId);
    // Only records whose flag changes are written and touched. When the default goes from 1 to 3,
    // watchlist 2 is left alone.
    if (is_default === wanted) continue;
    database.run('UPDATE watchlists SET is_default = ? WHERE id = ?', [wanted, id]);
    changes.touchWatchlist(String(id));
  }
}

/**
 * Writes just the entries named here. True means that the watchlist exists, even if `entries` is
 * empty.
 */
export function setEntriesTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlistId: string,
  entries: EntryWrites,
): boolean {
  const id = Number(watchlistId);
  if (!watchlistExistsTx(database, id)) return false;
  for (const [clientId, entry] of Object.entries(entries)) putEntryTx(database, changes, id, clientId, entry);
  return true;
}

/** Puts a watchlist back. Given entries replace all its entries; without any they stay. */
export function restoreWatchlistTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlist: WatchlistRecord,
  entries: EntryWrites,
): void {
  // Has to come first, since `setEntriesTx` writes nothing for a watchlist that isn't stored.
  upsertWatchlistTx(database, changes, watchlist);
  // Without this return, an empty object would delete all entries and put none back.
  if (!Object.keys(entries).length) return;
  deleteEntries(database, changes, Number(watchlist.id));
  setEntriesTx(database, changes, watchlist.id, entries);
}

/** Like `replaceListIdTx`: a watchlist that a sync has already brought takes the entries over. */
export function replaceWatchlistIdTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  tempId: string,
  serverId: string,
  createdAt: number | null,
  updatedAt: number | null,
): boolean {
  const [temporary, server] = [Number(tempId), Number(serverId)];
  if (!watchlistExistsTx(database, temporary)) return false;
  // The entries are reported under the old id while they can still be found there; the second call
  // below reports them under the new one.
  touchAllEntries(database, changes, temporary);
  if (watchlistExistsTx(database, server)) {
    // Must run before the entries move, as only `watchlist_id` tells the two sets apart. Where
    // both watchlists hold the same item and version, the server watchlist's entry goes if it has
    // no backend id yet, and the temporary one takes its place.
    database.run(
      `DELETE FROM watchlist_items WHERE watchlist_id = ? AND id IS NULL AND EXISTS (
         SELECT 1 FROM watchlist_items t WHERE t.watchlist_id = ?
           AND t.item_id = watchlist_items.item_id AND t.version_key = watchlist_items.version_key)`,
      [server, temporary],
    );
    // The synced record keeps its own name, sharing and times; those of the temporary one are
    // dropped.
    database.run('DELETE FROM watchlists WHERE id = ?', [temporary]);
  } else {
    renumberRecord(database, 'watchlists', temporary, server, createdAt, updatedAt);
  }
  database.run('UPDATE watchlist_items SET watchlist_id = ? WHERE watchlist_id = ?', [server, temporary]);
  // Covers the moved entries and those that the synced watchlist had before.
  touchAllEntries(database, changes, server);
  changes.touchWatchlist(tempId);
  changes.touchWatchlist(serverId);
  return true;
}

function deleteEntries(database: ResidentDatabase, changes: ChangeBuilder, watchlistId: number): void {
  // Reads the entries from the table, so it has to run before they are deleted.
  touchAllEntries(database, changes, watchlistId);
  database.run('DELETE FROM watchlist_items WHERE watchlist_id = ?', [watchlistId]);
}

/**
 * Touches once per stored entry, so an item that is watched in two versions is touched twice.
 */
function touchAllEntries(database: ResidentDatabase, changes: ChangeBuilder, watchlistId: number): void {
  const entries = database.all<{ item_id: number }>(
    'SELECT item_id FROM watchlist_items WHERE watchlist_id = ?',
    [watchlistId],
  );
  for (const { item_id } of entries) changes.touchEntry(String(watchlistId), String(item_id), true);
}

/**
 * Turns true into 0 and false into 1. Null stays null, which an upsert takes as "keep the stored
 * value" and an edit writes as it is.
 */
const sharing = (isPrivate: boolean | null): number | null =>
  isPrivate === null ? null : publicFlag(isPrivate);
