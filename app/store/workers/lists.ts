import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import {
  replaceListId as toldListId,
  setSelectedListId,
  syncUserData,
  type createList as createListCommand,
  type editList as editListCommand,
  type removeCardsFromList,
  type removeList as removeListCommand,
} from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getCardsRows, type ListRecord } from '@app/lib/userData/reads';
import { clearList, createList, editList, removeList, replaceListId } from '@app/lib/userData/writes';
import {
  clearCollectionItems,
  createFirstCollection,
  insertCollection,
  softDeleteCollection,
  updateCollection,
  type CollectionFields,
  type ServerCollectionRow,
} from '@app/services/userData';
import { store } from '../handle';
import { containerKey, listTimeKey } from '../sync/keys';
import { settleListImages } from '../sync/listImages';
import {
  beginWrite,
  isTempId,
  nextTempId,
  registerTempInsert,
  renameContainer,
  resolveContainerId,
  type PendingWrite,
  type WriteEntry,
} from '../sync/pending';
import {
  applyOptimistic,
  clearSelectionIf,
  listMeta,
  performWrite,
  writeContext,
  type PerformWriteOptions,
  type WriteContext,
} from '../sync/pipeline';
import { clearedRows, resolveList } from '../sync/collectionRows';
import { enqueueWrite } from '../sync/writeQueue';

const UPDATE_ERROR = 'toasts:collection.errorUpdatingList';
const CREATE_ERROR = 'toasts:collection.errorCreatingList';

/** Waits for the backend, and then clears away the pictures that the list no longer shows. */
function* performListWrite<Answer>(
  options: PerformWriteOptions<Answer>,
  listId: string,
  images: readonly string[],
): SagaIterator<boolean> {
  let failure: unknown;
  const onFailure = (error: unknown) => void (failure = error);
  const done: boolean = yield call(performWrite<Answer>, { ...options, onFailure });
  settleListImages(options.ctx, listId, images, failure);
  return done;
}

export const listCreateEntry = (list: ListRecord): WriteEntry => ({
  key: containerKey('c', list.id),
  after: listMeta(list),
});

/** Changes of the list may be queued from here on: they wait for its id. */
export function startListInsert(
  ctx: WriteContext,
  list: ListRecord,
  isFirst = false,
): Promise<ServerCollectionRow> {
  const { name, description, image, isPrivate } = list;
  const fields = { name, description: description || null, image: image || null, is_public: !isPrivate };
  const promise = enqueueWrite(ctx.gen, () =>
    isFirst ? createFirstCollection(name) : insertCollection(ctx.userId, fields),
  );
  registerTempInsert(
    list.id,
    promise.then(({ id }) => String(id)),
  );
  return promise;
}

export function* finishListInsert(
  ctx: WriteContext,
  list: ListRecord,
  handle: PendingWrite,
  promise: Promise<ServerCollectionRow>,
): SagaIterator<boolean> {
  const options: PerformWriteOptions<ServerCollectionRow> = {
    ctx,
    handle,
    promise,
    errorMessage: CREATE_ERROR,
    revert: () => [{ kind: 'removeList', listId: list.id }],
    onSuccess: (row) => takeServerId(list.id, row),
  };
  return yield call(performListWrite<ServerCollectionRow>, options, list.id, [list.image]);
}

/** In one go: a sheet that is open on the list would close if it saw the new id before it knew whose it is. */
function takeServerId(tempId: string, row: ServerCollectionRow): void {
  const id = String(row.id);
  const times = [Date.parse(row.created_at), Date.parse(row.updated_at)] as const;
  renameContainer('c', tempId, id);
  replaceListId(tempId, id, ...times);
  store.dispatch(toldListId(tempId, id, ...times));
  if (store.getState().listReducer.selectedListId === tempId) store.dispatch(setSelectedListId(id));
  store.dispatch(syncUserData('container'));
}

export function* addListWorker({ data }: ReturnType<typeof createListCommand>): SagaIterator<void> {
  const ctx = writeContext();
  if (!ctx || !data.name) return;
  const now = Date.now();
  const list: ListRecord = {
    id: data.id && isTempId(data.id) ? data.id : nextTempId(),
    name: data.name,
    description: data.description ?? '',
    image: data.image ?? '',
    isPrivate: data.isPrivate === true,
    createdAt: now,
    updatedAt: now,
  };
  const handle = beginWrite([listCreateEntry(list)]);
  if (!applyOptimistic(handle, CREATE_ERROR, () => createList(list))) return;
  if (!data.silent) notify({ messageKey: 'toasts:collection.createdNewList' }, 'success');
  yield call(finishListInsert, ctx, list, handle, startListInsert(ctx, list, data.isFirst));
}

export function* editListWorker({ data }: ReturnType<typeof editListCommand>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && data.name ? resolveList(data.listId) : undefined;
  if (!ctx || !list) return;
  const edited = {
    name: data.name,
    description: data.description ?? '',
    image: data.image ?? '',
    isPrivate: data.isPrivate === true,
    updatedAt: Date.now(),
  };
  const handle = beginWrite([
    { key: containerKey('c', list.id), before: listMeta(list), after: { ...listMeta(list), ...edited } },
    { key: listTimeKey(list.id), before: list.updatedAt, after: edited.updatedAt },
  ]);
  if (!applyOptimistic(handle, UPDATE_ERROR, () => editList(list.id, edited))) return;
  if (!data.silent) notify({ messageKey: 'toasts:collection.edited' }, 'success');

  const patch = listPatch(list, edited);
  const promise = enqueueWrite(ctx.gen, async () =>
    updateCollection(await resolveContainerId(list.id), patch),
  );
  const onSuccess = (row: ServerCollectionRow) =>
    void editList(String(row.id), { updatedAt: Date.parse(row.updated_at) });
  const options = { ctx, handle, promise, errorMessage: UPDATE_ERROR, onSuccess };
  yield call(performListWrite<ServerCollectionRow>, options, list.id, [list.image, edited.image]);
}

/** Never empty, so that the list's time moves on the backend too. */
function listPatch(
  before: ListRecord,
  after: Pick<ListRecord, 'name' | 'description' | 'image' | 'isPrivate'>,
): Partial<CollectionFields> {
  const patch: Partial<CollectionFields> = {};
  if (after.name !== before.name) patch.name = after.name;
  if (after.description !== before.description) patch.description = after.description || null;
  if (after.image !== before.image) patch.image = after.image || null;
  if (after.isPrivate !== before.isPrivate || Object.keys(patch).length === 0)
    patch.is_public = !after.isPrivate;
  return patch;
}

/** The list itself stays. */
export function* removeCardsFromListWorker({
  listId,
}: ReturnType<typeof removeCardsFromList>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && listId ? resolveList(listId) : undefined;
  if (!ctx || !list) return;
  const { entries } = clearedRows(list.id, getCardsRows(list.id));
  if (entries.length === 0) return;
  const now = Date.now();
  const handle = beginWrite([...entries, { key: listTimeKey(list.id), before: list.updatedAt, after: now }]);
  if (!applyOptimistic(handle, UPDATE_ERROR, () => clearList(list.id, now))) return;
  notify({ messageKey: 'toasts:collection.cardsCleared', params: { listName: list.name } }, 'success');

  const promise = enqueueWrite(ctx.gen, async () => clearCollectionItems(await resolveContainerId(list.id)));
  yield call(performWrite<void>, { ctx, handle, promise, errorMessage: UPDATE_ERROR });
}

export function* removeListWorker({ listId }: ReturnType<typeof removeListCommand>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && listId ? resolveList(listId) : undefined;
  if (!ctx || !list) return;
  const handle = beginWrite([
    { key: containerKey('c', list.id), before: listMeta(list), after: null },
    { key: listTimeKey(list.id), hold: true },
    ...clearedRows(list.id, getCardsRows(list.id)).entries,
  ]);
  if (!applyOptimistic(handle, UPDATE_ERROR, () => removeList(list.id))) return;
  clearSelectionIf([list.id]);
  notify({ messageKey: 'toasts:collection.listDeleted', params: { listName: list.name } }, 'success');

  const promise = enqueueWrite(ctx.gen, async () => softDeleteCollection(await resolveContainerId(list.id)));
  const onSuccess = () => void store.dispatch(syncUserData('container'));
  const options = { ctx, handle, promise, errorMessage: UPDATE_ERROR, onSuccess };
  yield call(performListWrite<void>, options, list.id, [list.image]);
}
