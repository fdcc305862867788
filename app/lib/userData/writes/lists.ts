/** Changes of the user's lists, to be combined within one write. */
import type { ResidentDatabase } from '@platform/sqlite';
import type { ChangeBuilder } from '../changes';
import type { ListRecord } from '../records';
import { deleteItemsTx, itemsWhere, listExistsTx, touchCells } from './rows';
import { publicFlag, renumberRecord, updateRecord } from './sql';

/**
 * An undefined field keeps its stored value. Null for `description` or `image` empties it, as
 * `editListTx` stores null as an empty string.
 */
export interface ListChanges {
  name?: string;
  description?: string | null;
  image?: string | null;
  isPrivate?: boolean;
  createdAt?: number;
  updatedAt?: number;
}

export function upsertListTx(database: ResidentDatabase, changes: ChangeBuilder, list: ListRecord): void {
  // Asked before the insert, because afterwards the record is there either way and a new list
  // could no longer be told from an updated one.
  const isNew = !listExistsTx(database, Number(list.id));
  database.run(
    `INSERT INTO collections (id, name, description, image, is_public, created_at_ms, updated_at_ms)
     VALUES (?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT (id) DO UPDATE SET name = excluded.name, description = excluded.description,
       image = excluded.image, is_public = excluded.is_public, created_at_ms = excluded.created_at_ms,
       updated_at_ms = excluded.updated_at_ms`,
    [
      Number(list.id),
      list.name,
      list.description ?? '',
      list.image ?? '',
      publicFlag(list.isPrivate),
      list.createdAt,
      list.updatedAt,
    ],
  );
  changes.touchList(list.id, isNew);
}

export function editListTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  listId: string,
  edit: ListChanges,
): boolean {
  if (!listExistsTx(database, Number(listId))) return false;
  // `updateRecord` skips undefined values, so `{ description: null, isPrivate: true }` sets the
  // description to '' and `is_public` to 0 and leaves the name, image and times alone.
  updateRecord(database, 'collections', Number(listId), {
    name: edit.name,
    description: edit.description === null ? '' : edit.description,
    image: edit.image === null ? '' : edit.image,
    is_public: edit.isPrivate === undefined ? undefined : publicFlag(edit.isPrivate),
    created_at_ms: edit.createdAt,
    updated_at_ms: edit.updatedAt,
  });
  changes.touchList(listId);
  return true;
}

/**
 * Doesn't look whether the list exists and touches it in any case, so callers check that first.
 */
export function setListTimeTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  listId: number,
  updatedAt: number,
): void {
  database.run('UPDATE collections SET updated_at_ms = ? WHERE id = ?', [updatedAt, listId]);
  changes.touchList(String(listId));
}

/** The list's rows go with it; its sales stay. */
export function removeListTx(database: ResidentDatabase, changes: ChangeBuilder, listId: string): boolean {
  const id = Number(listId);
  if (!listExistsTx(database, id)) return false;
  // Deleting the rows through `deleteItemsTx` touches the cell of each item that was in the list;
  // deleting the record alone would report none of them.
  deleteItemsTx(database, changes, id, null);
  database.run('DELETE FROM collections WHERE id = ?', [id]);
  changes.touchList(listId, true);
  return true;
}

/**
 * True means that the list exists, not that a row was deleted: item ids that aren't in it are
 * passed over.
 */
export function removeItemsTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  listId: string,
  itemIds: readonly string[],
): boolean {
  if (!listExistsTx(database, Number(listId))) return false;
  deleteItemsTx(database, changes, Number(listId), itemIds);
  return true;
}

/**
 * The backend has given a new list its id. When a sync was faster and brought the list already, that one keeps its
 * fields and takes the rows over.
 */
export function replaceListIdTx(
  database: ResidentDatabase,
  changes: ChangeBuilder,
  tempId: string,
  serverId: string,
  createdAt: number | null,
  updatedAt: number | null,
): boolean {
  const [temporary, server] = [Number(tempId), Number(serverId)];
  // Copies may have been sold from it, even if the list itself is gone by now.
  if (database.run('UPDATE sales SET collection_id = ? WHERE collection_id = ?', [server, temporary]))
    changes.touchSales();
  // False can therefore still mean that sales were changed above.
  if (!listExistsTx(database, temporary)) return false;

  // Has to be read before the rows move, since afterwards none is found under the temporary id.
  const items = itemsWhere(database, 'collection_id = ?', [temporary]);
  // With temporary id -3 and server id 42: if 42 is stored already, record -3 is dropped and the
  // given times go unused. Otherwise -3 becomes 42, and a time that is null keeps the stored one.
  if (listExistsTx(database, server)) {
    database.run('DELETE FROM collections WHERE id = ?', [temporary]);
  } else {
    renumberRecord(database, 'collections', temporary, server, createdAt, updatedAt);
  }
  database.run('UPDATE collection_items SET collection_id = ? WHERE collection_id = ?', [server, temporary]);
  changes.touchList(tempId, true);
  changes.touchList(serverId, true);
  // Each moved item has left one list and come to the other, so two items touch four cells.
  touchCells(changes, [temporary, server], items);
  return true;
}
