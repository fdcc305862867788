import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import type { editRows } from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getRow, type ListRecord } from '@app/lib/userData/reads';
import { writeRows } from '@app/lib/userData/writes';
import { upsertCollectionItems, type RowInput, type ServerItemRow } from '@app/services/userData';
import { logCardAdded } from '@app/utils/analytics';
import { listTimeKey } from '../sync/keys';
import { beginWrite, isTempId, resolveContainerId } from '../sync/pending';
import {
  applyOptimistic,
  performWrite,
  userDataReadyOrRefuse,
  writeContext,
  type PerformWriteOptions,
  type WriteContext,
} from '../sync/pipeline';
import {
  raisesAny,
  recordRows,
  resolveList,
  rowChange,
  rowEntries,
  rowInputs,
  type RowChange,
} from '../sync/collectionRows';
import { enqueueWrite } from '../sync/writeQueue';

export const ERROR = 'toasts:collection.errorUpdatingList';

/** Adds, changes and removes copies in one list. */
export function* editRowsWorker({ listId, rows, silent }: ReturnType<typeof editRows>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && listId && rows?.length ? resolveList(listId) : undefined;
  if (!ctx || !list) return;
  const change = rowChange(list.id, rows, getRow);
  if (change.writes.length === 0) {
    notify({ messageKey: 'toasts:collection.nothingChanged' });
    return;
  }
  // A list that this device has just made can't be missing anything.
  if (raisesAny(change) && !isTempId(list.id) && !userDataReadyOrRefuse()) return;
  yield call(commitRows, ctx, list, change, silent);
}

function* commitRows(
  ctx: WriteContext,
  list: ListRecord,
  { writes, before, after }: RowChange,
  silent: boolean,
): SagaIterator<void> {
  const now = Date.now();
  const handle = beginWrite([
    ...rowEntries(list.id, before, after),
    { key: listTimeKey(list.id), before: list.updatedAt, after: now },
  ]);
  if (!applyOptimistic(handle, ERROR, () => writeRows(list.id, writes, { updatedAt: now }))) return;
  if (!silent) notify({ messageKey: 'toasts:collection.saved' }, 'success');
  const added = [...after].filter(([clientId, row]) => row && !before.get(clientId)).length;
  if (added > 0) logCardAdded('manual', added);
  const promise = enqueueWrite(ctx.gen, sendingRows(list.id, rowInputs(writes)));
  yield call(performRowWrite, { ctx, handle, promise });
}

/** The inputs are those of the moment, whenever their turn comes. */
export const sendingRows = (listId: string, inputs: readonly RowInput[]) => async () =>
  upsertCollectionItems(await resolveContainerId(listId), inputs);

/** Waits until the backend has rows that the device has written already. */
export const performRowWrite = (
  write: Pick<PerformWriteOptions<ServerItemRow[]>, 'ctx' | 'handle' | 'promise'>,
): SagaIterator<boolean> => performWrite({ ...write, errorMessage: ERROR, onSuccess: recordRows });
