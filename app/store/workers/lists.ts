/*
 * Creates, edits, empties and deletes lists, on the device and on the backend. Each worker first
 * needs a write context and, except when creating, a list that resolveList finds; without them it
 * ends quietly. It then hands commitChanges the change to send, entries with the state before and
 * after, the matching local write, and a callback for the success notice. The entries and the
 * local write describe the same result, so a change to one usually has to be made in the other
 * too.
 */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import type {
  createList as createListCommand,
  editList as editListCommand,
  removeCardsFromList,
  removeList as removeListCommand,
} from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getCardsRows, type ListRecord } from '@app/lib/userData/reads';
import { clearList, createList, editList, removeList } from '@app/lib/userData/writes';
import type { CollectionFields } from '@app/services/userData';
import { clearedRows, resolveList } from '../sync/collectionRows';
import { containerKey, listTimeKey } from '../sync/keys';
import { isTempId, nextTempId } from '../sync/pending';
import { clearSelectionIf, commitChanges, listMeta, writeContext } from '../sync/pipeline';
import { createListStep, upsertChange } from '../sync/steps';

/**
 * Fills in the defaults of a new list and commits it. A list without a name is not created.
 */
export function* addListWorker({ data }: ReturnType<typeof createListCommand>): SagaIterator<void> {
  const ctx = writeContext();
  if (!ctx || !data.name) return;
  const now = Date.now();
  // A temporary id chosen by the caller is kept, so the caller can already refer to the list. Any
  // other id is replaced with a fresh temporary one.
  const list: ListRecord = {
    id: data.id && isTempId(data.id) ? data.id : nextTempId(),
    name: data.name,
    description: data.description ?? '',
    image: data.image ?? '',
    isPrivate: data.isPrivate === true,
    createdAt: now,
    updatedAt: now,
  };
  yield call(commitChanges, ctx, {
    steps: [createListStep(list, data.isFirst)],
    local: () => createList(list),
    applied: () =>
      data.silent ? undefined : void notify({ messageKey: 'toasts:collection.createdNewList' }, 'success'),
  });
}

/**
 * Treats the command as the full new state of the list and not as a patch: a description or image
 * left out becomes empty, and a missing isPrivate makes the list public.
 */
export function* editListWorker({ data }: ReturnType<typeof editListCommand>): SagaIterator<void> {
  const ctx = writeContext();
  // The id goes through resolveList and only list.id is used from there on, so the code below does
  // not depend on the form in which the caller gave it.
  const list = ctx && data.name ? resolveList(data.listId) : undefined;
  if (!ctx || !list) return;
  const edited = {
    name: data.name,
    description: data.description ?? '',
    image: data.image ?? '',
    isPrivate: data.isPrivate === true,
    updatedAt: Date.now(),
  };
  // Both images are sent along, because the patch holds at most the new one.
  const sent = { listId: list.id, patch: listPatch(list, edited), images: [list.image, edited.image] };
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'editList', sent },
        entries: [
          {
            key: containerKey('c', list.id),
            before: listMeta(list),
            after: { ...listMeta(list), ...edited },
          },
          { key: listTimeKey(list.id), before: list.updatedAt, after: edited.updatedAt },
        ],
      },
    ],
    // Uses the same object as the entries, so the time of change is identical in both.
    local: () => editList(list.id, edited),
    applied: () =>
      data.silent ? undefined : void notify({ messageKey: 'toasts:collection.edited' }, 'success'),
  });
}

/**
 * The changed fields for the backend. They are never empty, so that the list's time of change moves there too. Nothing
 * but a change of it tells who may see the list, or a list that another device has just hidden would be public again.
 */
function listPatch(
  before: ListRecord,
  after: Pick<ListRecord, 'name' | 'description' | 'image' | 'isPrivate'>,
): Partial<CollectionFields> {
  // Example: if only the privacy goes from false to true, the patch is { is_public: false }. If
  // nothing differs, it holds just the unchanged name.
  const patch: Partial<CollectionFields> = {};
  // An emptied text is sent as null, while the device stores it as an empty string.
  if (after.description !== before.description) patch.description = after.description || null;
  if (after.image !== before.image) patch.image = after.image || null;
  if (after.isPrivate !== before.isPrivate) patch.is_public = !after.isPrivate;
  // Must stay last, since it checks whether the fields above have put anything into the patch.
  if (after.name !== before.name || Object.keys(patch).length === 0) patch.name = after.name;
  return patch;
}

/** Removes the cards that this device knows from a list. Those that another device has added since stay. */
export function* removeCardsFromListWorker({
  listId,
}: ReturnType<typeof removeCardsFromList>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && listId ? resolveList(listId) : undefined;
  if (!ctx || !list) return;
  // Built from the rows on this device, which is why the change names single rows and does not ask
  // the backend to empty the list.
  const { entries, rows } = clearedRows(list.id, getCardsRows(list.id));
  // An empty list is left alone: no new time of change and no notice.
  if (entries.length === 0) return;
  const now = Date.now();
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: upsertChange(list.id, rows),
        entries: [...entries, { key: listTimeKey(list.id), before: list.updatedAt, after: now }],
      },
    ],
    // Gets the same time as the entry for the list, so both agree on when it changed.
    local: () => clearList(list.id, now),
    applied: () =>
      void notify(
        { messageKey: 'toasts:collection.cardsCleared', params: { listName: list.name } },
        'success',
      ),
  });
}

/**
 * Deletes a list together with its rows. The entries cover the list's own data and every row known
 * here, while the change that is sent names only the list and its image.
 */
export function* removeListWorker({ listId }: ReturnType<typeof removeListCommand>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && listId ? resolveList(listId) : undefined;
  if (!ctx || !list) return;
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'deleteList', sent: { listId: list.id, images: [list.image] } },
        entries: [
          { key: containerKey('c', list.id), before: listMeta(list), after: null },
          { key: listTimeKey(list.id), hold: true },
          ...clearedRows(list.id, getCardsRows(list.id)).entries,
        ],
      },
    ],
    local: () => removeList(list.id),
    applied() {
      // The deleted list may be the selected one, and a selection must not point to a list that is
      // gone.
      clearSelectionIf([list.id]);
      notify({ messageKey: 'toasts:collection.listDeleted', params: { listName: list.name } }, 'success');
    },
  });
}
