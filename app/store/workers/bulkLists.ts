/**
 * Many cards of a list at once. These commands answer their caller as soon as the device has the change; what the
 * backend says comes as a notice.
 */
import type { SagaIterator } from 'redux-saga';
import { call, put } from 'redux-saga/effects';
import {
  incrementCardAddedCount,
  setSelectedListId,
  type addToListBulk2025 as addScanned,
  type BulkCallback,
  type bulkAddToList,
  type bulkAddToNewList,
  type bulkMoveToList,
  type bulkRemoveFromList,
} from '@app/actions/collectionActions';
import { requestReviewPromptCheck } from '@app/actions/tempActions';
import { ensureItems } from '@app/lib/catalog/itemCache';
import { getItemPrintingsByIds, type ItemPrintings } from '@app/lib/catalog/queries';
import { DEFAULT_VARIANT_PREF, mapV3VariantSetting } from '@app/lib/catalog/variantTypes';
import { notify } from '@app/lib/notices';
import { getCardsRows, getRow, type ListRecord } from '@app/lib/userData/reads';
import { createList, moveRows, removeItems, writeRows } from '@app/lib/userData/writes';
import { moveCollectionItems, type ServerItemRow } from '@app/services/userData';
import { logCardAdded, logScanListConfirmed } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';
import { rowKey } from '../sync/keys';
import { beginWrite, nextTempId, resolveContainerId, settleWrite, type WriteEntry } from '../sync/pending';
import {
  answerOnce,
  applyOptimistic,
  contextRefusal,
  isStale,
  userDataReadyOrRefuse,
  writeContext,
  type WriteContext,
} from '../sync/pipeline';
import {
  clearedRows,
  plainAddWrites,
  resolveList,
  rowChange,
  rowEntries,
  rowInputs,
  type PlainAdd,
  type RowChange,
} from '../sync/collectionRows';
import { enqueueWrite } from '../sync/writeQueue';
import { buildBulkAddCards, plannedAdds, type BulkAddPlan } from './bulkAddCards';
import { finishListInsert, listCreateEntry, startListInsert } from './lists';
import { ERROR, performRowWrite, sendingRows } from './rows';
import { scanListAdds } from './scanListAdds';

type Work<Command> = (command: Command, ctx: WriteContext, answer: BulkCallback) => SagaIterator<void>;

/** The frame of all these commands: whatever happens, the caller gets one answer. */
const answering = <Command extends { callback?: BulkCallback }>(work: Work<Command>) =>
  function* (command: Command): SagaIterator<void> {
    const answer = answerOnce(command.callback);
    try {
      const ctx = writeContext();
      if (ctx) yield call(work, command, ctx, answer);
      else answer(contextRefusal());
    } catch (error) {
      recordErrorOnce(error);
      answer('Error');
    }
  };

interface BulkChange {
  entries: WriteEntry[];
  local: () => unknown;
  /** The device has it: the caller is to be told. */
  applied: () => void;
  job: () => Promise<ServerItemRow[]>;
}

function* commit(
  ctx: WriteContext,
  answer: BulkCallback,
  { entries, local, applied, job }: BulkChange,
): SagaIterator<void> {
  const handle = beginWrite(entries);
  if (!applyOptimistic(handle, ERROR, local)) return answer('Refused');
  applied();
  const promise = enqueueWrite(ctx.gen, job);
  yield call(performRowWrite, { ctx, handle, promise });
}

/** Adds copies to a list that exists, to its own rows where they fit. */
const additionOf = (listId: string, adds: readonly PlainAdd[]): RowChange => {
  const itemIds = [...new Set(adds.map(({ itemId }) => itemId))];
  return rowChange(listId, plainAddWrites(getCardsRows(listId, itemIds), adds), getRow);
};

const writing = (listId: string, { writes, before, after }: RowChange) => ({
  entries: rowEntries(listId, before, after),
  local: () => writeRows(listId, writes),
  job: sendingRows(listId, rowInputs(writes)),
});

interface Planned {
  plan: BulkAddPlan;
  adds: PlainAdd[];
}

function* planAdds({
  cardIds,
  variants,
  quantity,
  condition = 'NM',
  language = null,
}: ReturnType<typeof bulkAddToList> | ReturnType<typeof bulkAddToNewList>): SagaIterator<Planned> {
  const printings: ItemPrintings = yield call(getItemPrintingsByIds, cardIds);
  const plan = buildBulkAddCards(cardIds, variants, printings.variantsById, quantity);
  return { plan, adds: plannedAdds(plan, printings, condition, language) };
}

const countAdded = (items: number, method: 'bulk' | 'scan', cards = items): void => {
  store.dispatch(incrementCardAddedCount(items));
  logCardAdded(method, cards);
};

export const bulkAddWorker = answering<ReturnType<typeof bulkAddToList>>(function* (command, ctx, answer) {
  const { plan, adds }: Planned = yield call(planAdds, command);
  if (isStale(ctx) || !userDataReadyOrRefuse()) return answer('Refused');
  const list = resolveList(command.listId);
  if (!list) return answer('Error');
  const change = additionOf(list.id, adds);
  if (change.writes.length === 0) return answer('Success');
  const applied = () => {
    countAdded(plan.size, 'bulk');
    answer('Success');
  };
  yield call(commit, ctx, answer, { ...writing(list.id, change), applied });
});

export const bulkAddToNewListWorker = answering<ReturnType<typeof bulkAddToNewList>>(
  function* (command, ctx, answer) {
    if (!command.listName) return answer('Error');
    const { plan, adds }: Planned = yield call(planAdds, command);
    if (isStale(ctx)) return answer('Refused');
    const now = Date.now();
    const list: ListRecord = {
      id: nextTempId(),
      name: command.listName,
      description: '',
      image: '',
      isPrivate: false,
      createdAt: now,
      updatedAt: now,
    };
    const { writes, before, after } = rowChange(list.id, plainAddWrites(new Map(), adds), () => null);
    const listHandle = beginWrite([listCreateEntry(list)]);
    const rowsHandle = beginWrite(rowEntries(list.id, before, after));
    const createError = 'toasts:collection.errorCreatingList';
    if (!applyOptimistic(listHandle, createError, () => createList(list, writes))) {
      settleWrite(rowsHandle, false);
      return answer('Refused');
    }
    yield put(setSelectedListId(list.id));
    countAdded(plan.size, 'bulk');
    answer('Success');
    notify({ messageKey: 'toasts:collection.done' }, 'success');

    const inserted = startListInsert(ctx, list);
    const promise = writes.length
      ? enqueueWrite(ctx.gen, sendingRows(list.id, rowInputs(writes)))
      : Promise.resolve([]);
    // It is looked at only once the list has been dealt with.
    promise.catch(() => {});
    yield call(finishListInsert, ctx, list, listHandle, inserted);
    yield call(performRowWrite, { ctx, handle: rowsHandle, promise });
  },
);

export const bulkRemoveWorker = answering<ReturnType<typeof bulkRemoveFromList>>(function* (
  { listId, cardIds },
  ctx,
  answer,
) {
  const list = resolveList(listId);
  if (!list) return answer('Error');
  const rows = getCardsRows(list.id, cardIds);
  const owned = [...new Set(cardIds)].filter((id) => rows.has(id));
  if (owned.length === 0) return answer('Success');
  const { entries, rows: inputs } = clearedRows(list.id, rows, owned);
  yield call(commit, ctx, answer, {
    entries,
    local: () => removeItems(list.id, owned),
    applied: () => answer('Success'),
    job: sendingRows(list.id, inputs),
  });
});

export const bulkMoveWorker = answering<ReturnType<typeof bulkMoveToList>>(function* (
  { sourceListId, targetListId, cardIds },
  ctx,
  answer,
) {
  const [source, target] = [resolveList(sourceListId), resolveList(targetListId)];
  if (!source || !target || source.id === target.id) return answer('Error');
  const byItem = getCardsRows(source.id, cardIds);
  const rows = [...new Set(cardIds)].flatMap((id) => byItem.get(id) ?? []);
  if (rows.length === 0) return answer('Success');
  const clientIds = rows.map(({ clientId }) => clientId);
  const entries = rows.flatMap((row): WriteEntry[] => [
    { key: rowKey(source.id, row.clientId), before: row, after: null },
    { key: rowKey(target.id, row.clientId), before: null, after: { ...row, listId: target.id } },
  ]);
  yield call(commit, ctx, answer, {
    entries,
    local: () => moveRows(source.id, target.id, clientIds),
    applied: () => answer('Success'),
    job: async () =>
      moveCollectionItems(
        await resolveContainerId(source.id),
        await resolveContainerId(target.id),
        clientIds,
      ),
  });
});

/** The whole scan list. Its cards are known only to the catalogue, which is asked first. */
export const addToListBulk2025 = answering<ReturnType<typeof addScanned>>(function* (
  { listId, scanListData },
  ctx,
  answer,
) {
  const cards = Object.values(scanListData);
  yield call(ensureItems, [...new Set(cards.map((card) => String(card?.cardId ?? '')).filter(Boolean))]);
  if (isStale(ctx) || !userDataReadyOrRefuse()) return answer('Refused');
  const list = resolveList(listId);
  if (!list) return answer('Error');
  const { defaultVariant = DEFAULT_VARIANT_PREF } = store.getState().cardScannerReducer.settings;
  const { adds, added, skipped } = scanListAdds(cards, mapV3VariantSetting(defaultVariant));
  const counts = skipped > 0 ? { added, skipped } : undefined;
  const change = additionOf(list.id, adds);
  if (change.writes.length === 0) return counts ? answer('Error', counts) : answer('Success');
  const applied = () => {
    answer('Success', counts);
    logScanListConfirmed(cards.length, list.id);
    countAdded(new Set(adds.map(({ itemId }) => itemId)).size, 'scan', cards.length);
    store.dispatch(requestReviewPromptCheck('scan_added'));
  };
  yield call(commit, ctx, answer, { ...writing(list.id, change), applied });
});
