import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import type { editRows } from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getRow, type ListRecord } from '@app/lib/userData/reads';
import { writeRows, type RowWrite } from '@app/lib/userData/writes';
import { upsertCollectionItems, type ServerItemRow } from '@app/services/userData';
import { logCardAdded } from '@app/utils/analytics';
import { listTimeKey } from '../sync/keys';
import { beginWrite, isTempId, resolveContainerId, type PendingWrite } from '../sync/pending';
import {
  applyOptimistic,
  performWrite,
  userDataReadyOrRefuse,
  writeContext,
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
} from '../sync/rowChange';
import { enqueueWrite } from '../sync/writeQueue';

const ERROR = 'toasts:collection.errorUpdatingList';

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
  yield call(sendRows, ctx, list.id, writes, handle);
}

/** Brings rows that the device has written already to the backend. */
export function* sendRows(
  ctx: WriteContext,
  listId: string,
  writes: readonly RowWrite[],
  handle: PendingWrite,
): SagaIterator<void> {
  const inputs = rowInputs(writes);
  const job = async () => upsertCollectionItems(await resolveContainerId(listId), inputs);
  const promise = enqueueWrite(ctx.gen, job);
  yield call(performWrite<ServerItemRow[]>, {
    ctx,
    handle,
    promise,
    errorMessage: ERROR,
    onSuccess: recordRows,
  });
}
