import {
  moveCollectionItems,
  upsertCollectionItems,
  type RowInput,
  type ServerItemRow,
} from '@app/services/userData';
import { recordRows } from '../collectionRows';
import { resolveContainerId } from '../pending';
import { changeKind } from './kind';

const errorMessage = 'toasts:collection.errorUpdatingList';

/** Adds, changes and removes copies in one list. */
export const upsertRows = changeKind<{ listId: string; rows: readonly RowInput[] }, ServerItemRow[]>({
  errorMessage,
  send: async ({ listId, rows }) => upsertCollectionItems(await resolveContainerId(listId), rows),
  confirmed: recordRows,
  only: ({ listId, rows }, clientIds) => ({
    listId,
    rows: rows.filter((row) => clientIds.has(row.client_id)),
  }),
});

export const moveRows = changeKind<
  { from: string; to: string; clientIds: readonly string[] },
  ServerItemRow[]
>({
  errorMessage,
  send: async ({ from, to, clientIds }) =>
    moveCollectionItems(await resolveContainerId(from), await resolveContainerId(to), clientIds),
  confirmed: recordRows,
  only: (sent, clientIds) => ({ ...sent, clientIds: sent.clientIds.filter((id) => clientIds.has(id)) }),
});
