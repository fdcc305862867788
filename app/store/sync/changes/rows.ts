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

interface WrittenRows {
  /** By this id the backend recognises what it is sent again. Older versions of the app have stored changes without. */
  id?: string;
  listId: string;
  rows: readonly RowInput[];
  /** Client ids of the rows whose quantity was counted on from the former one: see `RowWrite`. */
  countedOn?: readonly string[];
}

/** Adds, changes and removes copies in one list. */
export const upsertRows = changeKind<WrittenRows, ServerItemRow[]>({
  errorMessage,
  send: async ({ id, listId, rows, countedOn }) =>
    upsertCollectionItems(await resolveContainerId(listId), rows, id, countedOn),
  confirmed: recordRows,
  only: ({ rows, ...sent }, clientIds) => ({
    ...sent,
    rows: rows.filter((row) => clientIds.has(row.client_id)),
  }),
  recognised: ({ id, countedOn = [] }) => (id ? countedOn : []),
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
