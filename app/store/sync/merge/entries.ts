import type { ChangeBuilder } from '@app/lib/userData/changes';
import { gradeOfWatchColumns, watchGradeBinds, watchVersionKey } from '@app/lib/userData/fields';
import { evictWatchlistIdTx, watchlistExistsTx } from '@app/lib/userData/writes';
import type { ServerWatchRow } from '@app/services/userData';
import type { ResidentDatabase, Value } from '@platform/sqlite';
import { watchlistEntryKey } from '../keys';
import { remembered, type Collided, type IsBlocked } from './types';

const COLUMNS = [
  'watchlist_id',
  'item_id',
  'variant',
  'grading_company',
  'grade_name',
  'grade_number',
  'version_key',
  'id',
  'added_at',
] as const;

type LocalEntry = Record<(typeof COLUMNS)[number], Value> & { local_id: number };

const FIND = `SELECT local_id, ${COLUMNS.join(', ')} FROM watchlist_items WHERE client_id = ?`;

const INSERT = `INSERT INTO watchlist_items (${COLUMNS.join(', ')}, client_id)
  VALUES (${COLUMNS.map(() => '?').join(', ')}, ?)`;

const UPDATE = `UPDATE watchlist_items SET ${COLUMNS.map((column) => `${column} = ?`).join(', ')}
  WHERE local_id = ?`;

export function mergeEntriesTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerWatchRow[],
  isBlocked: IsBlocked,
): Collided<'watchlist'>[] {
  const collided: Collided<'watchlist'>[] = [];
  const watchlistExists = remembered((id) => watchlistExistsTx(database, id));
  const remove = (localId: number, watchlistId: Value, itemId: Value) => {
    database.run('DELETE FROM watchlist_items WHERE local_id = ?', [localId]);
    changes.touchEntry(String(watchlistId), String(itemId), true);
  };

  for (const row of rows) {
    if (!watchlistExists(row.watchlist_id)) continue;
    const local = database.first<LocalEntry>(FIND, [row.client_id]);
    if (row.deleted_at !== null) {
      if (local) remove(local.local_id, local.watchlist_id, local.item_id);
      continue;
    }
    const binds = bindsOf(row);
    if (local && COLUMNS.every((column, place) => local[column] === binds[place])) continue;

    // Another entry may watch this version already: the backend's takes its place.
    const twin = database.first<{ local_id: number; client_id: string }>(
      `SELECT local_id, client_id FROM watchlist_items
       WHERE watchlist_id = ? AND item_id = ? AND version_key = ? AND client_id <> ?`,
      [row.watchlist_id, row.item_id, binds[COLUMNS.indexOf('version_key')]!, row.client_id],
    );
    const key = twin && watchlistEntryKey(String(row.watchlist_id), twin.client_id);
    if (key && isBlocked(key)) {
      collided.push({ row, key });
      continue;
    }
    if (twin) remove(twin.local_id, row.watchlist_id, row.item_id);
    if (local?.id !== row.id) evictWatchlistIdTx(database, changes, row.id, local?.local_id ?? null);
    database.run(local ? UPDATE : INSERT, [...binds, local?.local_id ?? row.client_id]);

    const moved = local && (local.watchlist_id !== row.watchlist_id || local.item_id !== row.item_id);
    if (moved) changes.touchEntry(String(local.watchlist_id), String(local.item_id), true);
    changes.touchEntry(String(row.watchlist_id), String(row.item_id), !local || moved === true);
  }
  return collided;
}

function bindsOf(row: ServerWatchRow): Value[] {
  const version = { variant: row.variant ?? null, grade: gradeOfWatchColumns(row) };
  return [
    row.watchlist_id,
    row.item_id,
    version.variant,
    ...watchGradeBinds(version.grade),
    watchVersionKey(version),
    row.id,
    Date.parse(row.created_at),
  ];
}
