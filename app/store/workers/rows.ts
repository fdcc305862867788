/*
 * Applies a batch of row edits to one list. The batch is turned into row writes with the states
 * before and after, and these feed both the change to send and the local write. It stops before
 * committing if nothing would change, or if copies would be added while the user's data is not
 * ready.
 */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import type { editRows } from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getRow } from '@app/lib/userData/reads';
import { writeRows } from '@app/lib/userData/writes';
import { logCardAdded } from '@app/utils/analytics';
import { raisesAny, resolveList, rowChange } from '../sync/collectionRows';
import { listTimeKey } from '../sync/keys';
import { isTempId } from '../sync/pending';
import { commitChanges, userDataReadyOrRefuse, writeContext } from '../sync/pipeline';
import { upsertStep } from '../sync/steps';

/** Adds, changes and removes copies in one list. */
export function* editRowsWorker({ listId, rows, silent }: ReturnType<typeof editRows>): SagaIterator<void> {
  const ctx = writeContext();
  const list = ctx && listId && rows?.length ? resolveList(listId) : undefined;
  if (!ctx || !list) return;
  // Reads the present rows through getRow, so the outcome is worked out against what the device
  // holds now.
  const change = rowChange(list.id, rows, getRow);
  const { writes, before, after } = change;
  // Tells the user even for a silent command, since silent only holds back the success notice.
  if (writes.length === 0) {
    notify({ messageKey: 'toasts:collection.nothingChanged' });
    return;
  }
  // A list that this device has just created has no rows on the backend that a sync could still bring.
  if (raisesAny(change) && !isTempId(list.id) && !userDataReadyOrRefuse()) return;

  const now = Date.now();
  // Counts rows that exist afterwards but did not before. Raising a row from 2 copies to 5 adds
  // nothing to it, and neither does a removed row.
  const added = [...after].filter(([clientId, row]) => row && !before.get(clientId)).length;
  yield call(commitChanges, ctx, {
    steps: [upsertStep(list.id, change, { key: listTimeKey(list.id), before: list.updatedAt, after: now })],
    // Shares its time with the list entry above, so the device and the sync record agree.
    local: () => writeRows(list.id, writes, { updatedAt: now }),
    applied() {
      if (!silent) notify({ messageKey: 'toasts:collection.saved' }, 'success');
      if (added > 0) logCardAdded('manual', added);
    },
  });
}
