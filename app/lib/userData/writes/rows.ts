/** Changes of the copies in a list, to be combined within one write. */
import type { ResidentDatabase, Value } from '@platform/sqlite';
import type { ServerItemRow } from '@app/services/userData';
import type { ChangeBuilder } from '../changes';
import { changedCopies } from '../copies';
import { COPY, type Copies } from '../details';
import type { CollectionRow, RowPatch } from '../records';
import type { StoredRow } from '../storedRows';

/** A row as it is stored, with the number that only this device knows. */
export type LocalRow = Omit<StoredRow, 'client_id'> & { local_id: number };

type RowValues = Copies & Pick<CollectionRow, 'id'>;

const VALUE_COLS = `${COPY.columns.join(', ')}, id`;

export const LOCAL_ROW_COLS = `local_id, collection_id, item_id, ${VALUE_COLS}, created_at, updated_at`;

const places = (columns: string) => columns.replace(/\w+/g, '?');
const excluded = (columns: string) => columns.replace(/\w+/g, '$& = excluded.$&');

const INSERT_ROW = `INSERT INTO collection_items (client_id, collection_id, item_id, ${VALUE_COLS})
  VALUES (?, ?, ?, ${places(VALUE_COLS)})`;

const UPDATE_ROW = `UPDATE collection_items SET ${VALUE_COLS.replace(/\w+/g, '$& = ?')} WHERE local_id = ?`;

// A deleted row is restored with its times; one that still exists keeps its own.
const RESTORE_ROW = `
  INSERT INTO collection_items (client_id, collection_id, item_id, ${VALUE_COLS}, created_at, updated_at)
  VALUES (?, ?, ?, ${places(VALUE_COLS)}, ?, ?)
  ON CONFLICT (client_id) DO UPDATE SET ${excluded(`collection_id, item_id, ${VALUE_COLS}`)},
    created_at = coalesce(created_at, excluded.created_at),
    updated_at = coalesce(updated_at, excluded.updated_at)`;

export const listExistsTx = (database: ResidentDatabase, listId: number): boolean =>
  database.first('SELECT 1 AS x FROM collections WHERE id = ?', [listId]) !== undefined;

export const localRowTx = (database: ResidentDatabase, clientId: string): LocalRow | null =>
  database.first<LocalRow>(`SELECT ${LOCAL_ROW_COLS} FROM collection_items WHERE client_id = ?`, [
    clientId,
  ]) ?? null;

/** Before a row takes a backend id, a stale copy of it under another client id has to go. */
export function evictCollectionIdTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  id: number,
  keptLocalId: number | null,
): void {
  const stale = database.all<LocalRow>(
    `SELECT ${LOCAL_ROW_COLS} FROM collection_items WHERE id = ? AND local_id IS NOT ?`,
    [id, keptLocalId],
  );
  for (const row of stale) deleteRow(database, changes, row);
}

/**
 * Finds the row that each of the writes changes. With one question for all of them a thousand take half as long; but
 * where one write may change the row of another, each has to look by itself.
 */
function storedRowOf(
  database: ResidentDatabase,
  writes: readonly RowPatch[],
): (clientId: string) => LocalRow | null {
  const clientIds = [...new Set(writes.map(({ clientId }) => clientId))];
  const areApart = clientIds.length === writes.length && writes.every(({ id }) => id == null);
  if (writes.length === 1 || !areApart) return (clientId) => localRowTx(database, clientId);
  const rows = database.all<LocalRow & { client_id: string }>(
    `SELECT client_id, ${LOCAL_ROW_COLS} FROM collection_items
     WHERE client_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(clientIds)],
  );
  const byClientId = new Map(rows.map((row) => [row.client_id, row]));
  return (clientId) => byClientId.get(clientId) ?? null;
}

function writeRowTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  listId: number,
  write: RowPatch,
  stored: LocalRow | null,
): void {
  // Another command has moved the row to another list, where this one must not change it.
  if (stored && stored.collection_id !== listId) return;
  if (write.quantity !== undefined && write.quantity <= 0) {
    if (stored) deleteRow(database, changes, stored);
    return;
  }

  const before = stored && { ...COPY.read(stored), id: stored.id };
  const after = { ...changedCopies(before, write), id: write.id ?? before?.id ?? null };
  if (after.id !== null && after.id !== before?.id)
    evictCollectionIdTx(database, changes, after.id, stored?.local_id ?? null);
  if (!before) {
    database.run(INSERT_ROW, [write.clientId, listId, Number(write.itemId), ...binds(after)]);
    changes.touchCell(String(listId), write.itemId, true);
    return;
  }
  const same = binds(before);
  if (binds(after).every((value, column) => value === same[column])) return;
  database.run(UPDATE_ROW, [...binds(after), stored.local_id]);
  changes.touchCell(String(listId), String(stored.item_id), false);
}

/** False when there is no such list. */
export function writeRowsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  listId: string,
  writes: readonly RowPatch[],
): boolean {
  const id = Number(listId);
  if (!listExistsTx(database, id)) return false;
  const storedOf = storedRowOf(database, writes);
  for (const write of writes) writeRowTx(database, changes, id, write, storedOf(write.clientId));
  return true;
}

/** False when the lists are the same or one is missing. */
export function moveRowsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  sourceId: string,
  targetId: string,
  clientIds: readonly string[],
): boolean {
  const [source, target] = [Number(sourceId), Number(targetId)];
  if (source === target || !listExistsTx(database, source) || !listExistsTx(database, target)) return false;
  // The plus keeps SQLite from looking through the whole list in place of looking up the rows.
  const moving = '+collection_id = ? AND client_id IN (SELECT value FROM json_each(?))';
  const ids = JSON.stringify(clientIds);
  const items = itemsWhere(database, moving, [source, ids]);
  if (!items.length) return true;
  database.run(`UPDATE collection_items SET collection_id = ? WHERE ${moving}`, [target, source, ids]);
  touchCells(changes, [source, target], items);
  return true;
}

/** Puts rows back as they were; those of a list that has gone stay away. */
export function restoreRowsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  deletes: readonly string[],
  upserts: readonly CollectionRow[],
): void {
  for (const clientId of deletes) {
    const stored = localRowTx(database, clientId);
    if (stored) deleteRow(database, changes, stored);
  }
  for (const row of upserts) {
    const [listId, itemId] = [Number(row.listId), Number(row.itemId)];
    if (!listExistsTx(database, listId)) continue;
    const stored = localRowTx(database, row.clientId);
    if (row.id !== null && row.id !== stored?.id)
      evictCollectionIdTx(database, changes, row.id, stored?.local_id ?? null);
    database.run(RESTORE_ROW, [row.clientId, listId, itemId, ...binds(row), row.createdAt, row.updatedAt]);

    const moved = stored !== null && stored.collection_id !== listId;
    if (moved) changes.touchCell(String(stored.collection_id), String(stored.item_id), true);
    changes.touchCell(row.listId, row.itemId, moved || !stored);
  }
}

/** Deletes the rows of these items, or all rows of the list with null. */
export function deleteItemsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  listId: number,
  itemIds: readonly string[] | null,
): void {
  const [condition, parameters]: [string, Value[]] = itemIds
    ? [
        'collection_id = ? AND item_id IN (SELECT value FROM json_each(?))',
        [listId, JSON.stringify(itemIds.map(Number))],
      ]
    : ['collection_id = ?', [listId]];
  const items = itemsWhere(database, condition, parameters);
  if (!items.length) return;
  database.run(`DELETE FROM collection_items WHERE ${condition}`, parameters);
  touchCells(changes, [listId], items);
}

/** Gives the rows of a confirmed write the backend's ids and times. Returns those that have another quantity there. */
export function recordCollectionRowsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerItemRow[],
): ServerItemRow[] {
  const countedElsewhere: ServerItemRow[] = [];
  for (const row of rows) {
    const stored = localRowTx(database, row.client_id);
    if (!row.deleted_at && stored?.quantity !== row.quantity) countedElsewhere.push(row);
    // A live row must learn its id, a deleted one must lose it; all others are as they should be.
    if (!stored || (stored.id === row.id) === !row.deleted_at) continue;
    if (row.deleted_at) {
      database.run('UPDATE collection_items SET id = NULL WHERE local_id = ?', [stored.local_id]);
    } else {
      evictCollectionIdTx(database, changes, row.id, stored.local_id);
      database.run(
        'UPDATE collection_items SET id = ?, created_at = coalesce(?, created_at), updated_at = ? WHERE local_id = ?',
        [row.id, row.created_at ?? null, row.updated_at, stored.local_id],
      );
    }
    changes.touchCell(String(stored.collection_id), String(stored.item_id), false);
  }
  return countedElsewhere;
}

export const itemsWhere = (database: ResidentDatabase, condition: string, parameters: Value[]): string[] =>
  database
    .all<{ item_id: number }>(`SELECT DISTINCT item_id FROM collection_items WHERE ${condition}`, parameters)
    .map(({ item_id }) => String(item_id));

/** The items came to these lists or left them. */
export function touchCells(
  changes: ChangeBuilder,
  listIds: readonly number[],
  itemIds: readonly string[],
): void {
  for (const listId of listIds) for (const itemId of itemIds) changes.touchCell(String(listId), itemId, true);
}

function deleteRow(database: ResidentDatabase, changes: ChangeBuilder, row: LocalRow): void {
  database.run('DELETE FROM collection_items WHERE local_id = ?', [row.local_id]);
  changes.touchCell(String(row.collection_id), String(row.item_id), true);
}

const binds = (row: RowValues): Value[] => [...COPY.values(row), row.id];
