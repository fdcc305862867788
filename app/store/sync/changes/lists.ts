import { replaceListId as toldListId, setSelectedListId, syncUserData } from '@app/actions/collectionActions';
import { editList as editLocalList, replaceListId } from '@app/lib/userData/writes';
import {
  countLivingItems,
  createFirstCollection,
  insertCollection,
  softDeleteCollection,
  updateCollection,
  type CollectionFields,
  type ServerCollectionRow,
} from '@app/services/userData';
import { store } from '../../handle';
import { settleListImages } from '../listImages';
import { renameContainer, resolveContainerId } from '../pending';
import type { WriteContext } from '../pipeline/context';
import { changeKind } from './kind';

const errorMessage = 'toasts:collection.errorUpdatingList';

interface OfList {
  listId: string;
  /** Pictures that the list showed before or shows now: those that it no longer shows can go. */
  images: readonly string[];
}

const ended = (ctx: WriteContext, { listId, images }: OfList, failure?: unknown): void =>
  settleListImages(ctx, listId, images, failure);

interface NewList extends OfList {
  /** Makes sending idempotent: by this id the backend recognises a list that it is sent again. */
  clientId: string;
  fields: CollectionFields;
  isFirst: boolean;
}

export const createList = changeKind<NewList, ServerCollectionRow>({
  errorMessage: 'toasts:collection.errorCreatingList',
  send: ({ clientId, fields, isFirst }, { userId }) =>
    isFirst ? createFirstCollection(fields.name) : insertCollection(userId, fields, clientId),
  creates: ({ listId }) => listId,
  confirmed: (row, { listId }) => takeServerId(listId, row),
  revert: ({ listId }) => [{ kind: 'removeList', listId }],
  ended,
});

/**
 * Replaces the temporary id everywhere in one synchronous step: a sheet that is open on the list would close if it saw
 * the new id before the alias.
 */
function takeServerId(tempId: string, row: ServerCollectionRow): void {
  const id = String(row.id);
  const times = [Date.parse(row.created_at), Date.parse(row.updated_at)] as const;
  renameContainer('c', tempId, id);
  replaceListId(tempId, id, ...times);
  store.dispatch(toldListId(tempId, id, ...times));
  if (store.getState().listReducer.selectedListId === tempId) store.dispatch(setSelectedListId(id));
  store.dispatch(syncUserData('container'));
}

export const editList = changeKind<OfList & { patch: Partial<CollectionFields> }, ServerCollectionRow>({
  errorMessage,
  send: async ({ listId, patch }) => updateCollection(await resolveContainerId(listId), patch),
  confirmed: ({ id, updated_at }) => void editLocalList(String(id), { updatedAt: Date.parse(updated_at) }),
  ended,
});

export const deleteList = changeKind<OfList, void>({
  errorMessage,
  send: async ({ listId }) => softDeleteCollection(await resolveContainerId(listId)),
  confirmed: () => void store.dispatch(syncUserData('container')),
  ended,
  removes: async ({ listId }) => countLivingItems('collection_items', await resolveContainerId(listId)),
});
