import type { ChangeBuilder } from '@app/lib/userData/changes';
import { COPY } from '@app/lib/userData/details';
import { evictCollectionIdTx, listExistsTx, localRowTx, type LocalRow } from '@app/lib/userData/writes';
import type { ServerItemRow } from '@app/services/userData';
import type { ResidentDatabase, Value } from '@platform/sqlite';
import { rowKey } from '../keys';
import { memoized, type Collided, type IsBlocked } from './types';

const COLUMNS = ['collection_id', 'item_id', ...COPY.columns, 'id'];

const INSERTED = [...COLUMNS, 'created_at', 'updated_at', 'client_id'];

const UPDATE = `UPDATE collection_items SET ${COLUMNS.map((column) => `${column} = ?`).join(', ')},
  created_at = coalesce(?, created_at), updated_at = ? WHERE local_id = ?`;

export function mergeRowsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  rows: readonly ServerItemRow[],
  isBlocked: IsBlocked,
): Collided<'collection_items'>[] {
  const collided: Collided<'collection_items'>[] = [];
  const listExists = memoized((id) => listExistsTx(database, id));
  const known = knownOf(database, rows);
  const inserts: ServerItemRow[] = [];

  for (const row of rows) {
    const isKnown = known.has(row.client_id) || known.has(row.id);
    // The page may hold a row twice.
    if (isKnown) insert(database, changes, inserts.splice(0));
    known.add(row.client_id).add(row.id);
    const local = isKnown ? localRowTx(database, row.client_id) : null;
    const elsewhere = local && local.collection_id !== row.collection_id;
    const key = elsewhere && rowKey(String(local.collection_id), row.client_id);
    if (key && isBlocked(key)) {
      collided.push({ row, key });
      continue;
    }
    if (row.deleted_at !== null) {
      if (local) remove(database, changes, local);
    } else if (listExists(row.collection_id)) {
      if (isKnown && local?.id !== row.id)
        evictCollectionIdTx(database, changes, row.id, local?.local_id ?? null);
      if (local) update(database, changes, local, row);
      else inserts.push(row);
    }
  }
  insert(database, changes, inserts);
  return collided;
}

/**
 * The client ids and backend ids of a page that the device has: in a first sync none, and to look for each in vain
 * costs half of the time.
 */
function knownOf(database: ResidentDatabase, rows: readonly ServerItemRow[]): Set<string | number> {
  const found = database.all<{ known: string | number }>(
    `SELECT client_id AS known FROM collection_items WHERE client_id IN (SELECT value FROM json_each(?))
     UNION ALL SELECT id FROM collection_items WHERE id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(rows.map((row) => row.client_id)), JSON.stringify(rows.map((row) => row.id))],
  );
  return new Set(found.map(({ known }) => known));
}

/**
 * Inserts many rows from one JSON text: binding each value on its own takes longer than all the rest of a first sync.
 * Columns that are null in all rows are left out, since most copies have no more than a printing and a condition, and
 * looking up the others would take half of the time.
 */
function insert(database: ResidentDatabase, changes: ChangeBuilder, rows: readonly ServerItemRow[]): void {
  if (rows.length === 0) return;
  const values = rows.map((row) => [...bindsOf(row), row.created_at, row.updated_at, row.client_id]);
  const filled = [...INSERTED.keys()].filter((place) => values.some((row) => row[place] !== null));
  database.run(
    `INSERT INTO collection_items (${filled.map((place) => INSERTED[place]).join(', ')})
     SELECT ${filled.map((_, at) => `value ->> ${at}`).join(', ')} FROM jsonb_each(?)`,
    [JSON.stringify(values.map((row) => filled.map((place) => row[place])))],
  );
  for (const row of rows) changes.touchCell(String(row.collection_id), String(row.item_id), true);
}

function update(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  local: LocalRow,
  row: ServerItemRow,
): void {
  const binds = bindsOf(row);
  const isDated = local.created_at !== null || row.created_at === null;
  if (isDated && bindsOf(local).every((value, column) => value === binds[column])) return;
  database.run(UPDATE, [...binds, row.created_at, row.updated_at, local.local_id]);
  const moved = local.collection_id !== row.collection_id || local.item_id !== row.item_id;
  if (moved) changes.touchCell(String(local.collection_id), String(local.item_id), true);
  changes.touchCell(String(row.collection_id), String(row.item_id), moved);
}

function remove(database: ResidentDatabase, changes: ChangeBuilder, local: LocalRow): void {
  database.run('DELETE FROM collection_items WHERE local_id = ?', [local.local_id]);
  changes.touchCell(String(local.collection_id), String(local.item_id), true);
}

/** The values of `COLUMNS`, for a row of the backend and one of the device alike. */
const bindsOf = (row: ServerItemRow | LocalRow): Value[] => [
  row.collection_id,
  row.item_id,
  ...COPY.values(COPY.read(row)),
  row.id,
];
