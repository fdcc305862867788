/** Changes of what a watchlist watches, to be combined within one write. */
import type { ResidentDatabase, Value } from '@platform/sqlite';
import type { ServerWatchRow } from '@app/services/userData';
import type { ChangeBuilder } from '../changes';
import { WATCHED_VERSION } from '../details';
import { watchVersionKey } from '../fields';
import type { WatchlistEntry } from '../records';

/**
 * What the queries here read of a stored entry. `deleteWhere` selects only the first three
 * columns, so `id` and `added_at` are not there on its rows.
 */
interface LocalEntry {
  local_id: number;
  watchlist_id: number;
  item_id: number;
  id: number | null;
  added_at: number;
}

/**
 * The order is shared with `binds` in `putEntryTx`, which pairs the two by position to compare,
 * update and insert. A column added or moved here has to be added or moved there too, or values
 * end up in the wrong columns.
 */
const VALUE_COLS = ['watchlist_id', 'item_id', ...WATCHED_VERSION.columns, 'version_key', 'id', 'added_at'];

/** Before an entry takes a backend id, a stale copy of it under another client id has to go. */
export function evictWatchlistIdTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  id: number,
  keptLocalId: number | null,
): void {
  // `IS NOT` also works with null: when no row is to be kept, every holder of the id goes, whereas
  // `<>` would then match nothing.
  deleteWhere(database, changes, 'id = ? AND local_id IS NOT ?', [id, keptLocalId]);
}

/** Null deletes the entry. */
export function putEntryTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  watchlistId: number,
  clientId: string,
  entry: WatchlistEntry | null,
): void {
  if (!entry) return deleteWhere(database, changes, 'client_id = ?', [clientId]);

  const stored = database.first<LocalEntry & Record<string, Value>>(
    `SELECT local_id, ${VALUE_COLS.join(', ')} FROM watchlist_items WHERE client_id = ?`,
    [clientId],
  );
  // The explicit null is needed because `Number('')` is 0, which would be stored as if it were a
  // backend id.
  const serverId = entry.rowId === '' ? null : Number(entry.rowId);
  const itemId = Number(entry.itemId);
  const versionKey = watchVersionKey(entry);
  const binds: Value[] = [
    watchlistId,
    itemId,
    ...WATCHED_VERSION.values(entry),
    versionKey,
    serverId,
    entry.addedAt,
  ];
  // An entry that is already stored just so causes neither a write nor a noted change. The
  // comparison is strict, which is why the ids are turned into numbers first.
  if (stored && VALUE_COLS.every((column, place) => stored[column] === binds[place])) return;

  // Has to come before the write, so that no two rows hold the same backend id.
  if (serverId !== null) evictWatchlistIdTx(database, changes, serverId, stored?.local_id ?? null);
  // Only one entry may watch this version; one that the backend knows is not ours to remove.
  deleteWhere(
    database,
    changes,
    'watchlist_id = ? AND item_id = ? AND version_key = ? AND client_id <> ? AND id IS NULL',
    [watchlistId, itemId, versionKey, clientId],
  );
  // The stored row is still there at this point: the first deletion spares its `local_id`, the
  // second its `client_id`. Updating it in place keeps its `local_id`.
  if (stored) {
    const assignments = VALUE_COLS.map((column) => `${column} = ?`).join(', ');
    database.run(`UPDATE watchlist_items SET ${assignments} WHERE local_id = ?`, [...binds, stored.local_id]);
  } else {
    database.run(
      `INSERT INTO watchlist_items (${VALUE_COLS.join(', ')}, client_id)
       VALUES (${VALUE_COLS.map(() => '?').join(', ')}, ?)`,
      [...binds, clientId],
    );
  }
  // The last argument is true when an entry is added, as it is in `deleteWhere` when one goes, and
  // false when an existing one merely changes.
  changes.touchEntry(String(watchlistId), entry.itemId, !stored);
}

/** Gives the entries of a confirmed write the backend's ids and times. */
export function recordWatchlistRowsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerWatchRow[],
): void {
  for (const row of rows) {
    if (row.deleted_at) continue;
    const stored = database.first<LocalEntry>(
      'SELECT local_id, id, added_at, watchlist_id, item_id FROM watchlist_items WHERE client_id = ?',
      [row.client_id],
    );
    const addedAt = Date.parse(row.created_at);
    // An entry that is no longer stored is not brought back by the answer to an earlier write. One
    // that already has this id and time is left alone, so recording the same rows again notes no
    // change.
    if (!stored || (stored.id === row.id && stored.added_at === addedAt)) continue;
    evictWatchlistIdTx(database, changes, row.id, stored.local_id);
    database.run('UPDATE watchlist_items SET id = ?, added_at = ? WHERE local_id = ?', [
      row.id,
      addedAt,
      stored.local_id,
    ]);
    changes.touchEntry(String(stored.watchlist_id), String(stored.item_id), false);
  }
}

/**
 * The rows are read before they are deleted, because each noted change needs the watchlist and
 * item of its entry. `condition` becomes part of the SQL text, so it has to be a fixed text, with
 * all values passed in `parameters`.
 */
function deleteWhere(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  condition: string,
  parameters: Value[],
): void {
  const entries = database.all<LocalEntry>(
    `SELECT local_id, watchlist_id, item_id FROM watchlist_items WHERE ${condition}`,
    parameters,
  );
  for (const { local_id, watchlist_id, item_id } of entries) {
    database.run('DELETE FROM watchlist_items WHERE local_id = ?', [local_id]);
    changes.touchEntry(String(watchlist_id), String(item_id), true);
  }
}
