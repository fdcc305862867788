/**
 * Commands that change many cards of a list at once. They answer their caller as soon as the device has the change; a
 * refusal by the backend comes as a notice.
 */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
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
import { getCardsRows, type ListRecord } from '@app/lib/userData/reads';
import { createList, moveRows, removeItems, writeRows } from '@app/lib/userData/writes';
import { logCardAdded, logScanListConfirmed } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';
import { rowKey } from '../sync/keys';
import { nextTempId, type WriteEntry } from '../sync/pending';
import {
  answerOnce,
  commitChanges,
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
  type PlainAdd,
  type RowChange,
} from '../sync/collectionRows';
import { createListStep, upsertChange, upsertStep } from '../sync/steps';
import { buildBulkAddCards, plannedAdds, type BulkAddPlan } from './bulkAddCards';
import { scanListAdds } from './scanListAdds';

/**
 * The part of a command that differs. A plain return from it only ends the work; the caller learns
 * the result through answer.
 */
type Work<Command> = (command: Command, ctx: WriteContext, answer: BulkCallback) => SagaIterator<void>;

/** Wraps a bulk command so that its caller gets exactly one answer, whatever happens. */
const answering = <Command extends { callback?: BulkCallback }>(work: Work<Command>) =>
  function* (command: Command): SagaIterator<void> {
    const answer = answerOnce(command.callback);
    try {
      const ctx = writeContext();
      // Without a context no work starts, and the caller gets the reason as its answer.
      if (!ctx) return answer(contextRefusal());
      yield call(work, command, ctx, answer);
      // Only the first answer counts: a command that has changed something has given it by now.
      answer('Refused');
    } catch (error) {
      // An error thrown after the command has already answered is still reported here, but the
      // caller keeps the first answer.
      recordErrorOnce(error);
      answer('Error');
    }
  };

/** Adds copies to a list that exists, to its own rows where they fit. */
const additionOf = (listId: string, adds: readonly PlainAdd[]): RowChange => {
  // One card can come with several printings, each an add of its own, so its id is asked for once.
  const byItem = getCardsRows(listId, [...new Set(adds.map(({ itemId }) => itemId))]);
  const stored = new Map([...byItem.values()].flat().map((row) => [row.clientId, row]));
  // The last argument finds the stored row behind a write by its client id, and gives undefined
  // for a row that the list doesn't have yet.
  return rowChange(listId, plainAddWrites(byItem, adds), (clientId) => stored.get(clientId));
};

/**
 * Describes one change twice: as a step in the backend's terms, and as the write to the device's
 * database. Both use the same writes, so the two sides can't differ.
 */
const adding = (listId: string, change: RowChange, applied: () => void) => ({
  steps: [upsertStep(listId, change)],
  local: () => writeRows(listId, change.writes),
  applied,
});

/**
 * The plan has one entry per card and adds has one per printing: two cards in two printings each
 * give a plan of size 2 and four adds.
 */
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
  // The quantity is limited in here, so 0 adds one copy and 150 adds 99. Cards left out of the
  // plan get no adds either.
  const plan = buildBulkAddCards(cardIds, variants, printings.variantsById, quantity);
  return { plan, adds: plannedAdds(plan, printings, condition, language) };
}

/**
 * The store's counter grows by items, while analytics gets cards, which differs only for a scan
 * list that holds a card more than once.
 */
const countAdded = (items: number, method: 'bulk' | 'scan', cards = items): void => {
  store.dispatch(incrementCardAddedCount(items));
  logCardAdded(method, cards);
};

export const bulkAddWorker = answering<ReturnType<typeof bulkAddToList>>(function* (command, ctx, answer) {
  const { plan, adds }: Planned = yield call(planAdds, command);
  // Reading the catalogue takes time, in which the session may have changed. The list is therefore
  // looked up only after this check, and not before the wait.
  if (isStale(ctx) || !userDataReadyOrRefuse()) return answer('Refused');
  const list = resolveList(command.listId);
  if (!list) return answer('Error');
  const change = additionOf(list.id, adds);
  // With nothing to write, for instance because the catalogue knows none of the cards, the command
  // succeeds without a commit and without counting.
  if (change.writes.length === 0) return answer('Success');
  const applied = () => {
    countAdded(plan.size, 'bulk');
    answer('Success');
  };
  yield call(commitChanges, ctx, adding(list.id, change, applied));
});

export const bulkAddToNewListWorker = answering<ReturnType<typeof bulkAddToNewList>>(
  function* (command, ctx, answer) {
    // An empty name is turned down before the catalogue is asked.
    if (!command.listName) return answer('Error');
    const { plan, adds }: Planned = yield call(planAdds, command);
    if (isStale(ctx)) return answer('Refused');
    const now = Date.now();
    // The list exists on the device under a temporary id, which its rows, the steps and the
    // selection below all share.
    const list: ListRecord = {
      id: nextTempId(),
      name: command.listName,
      description: '',
      image: '',
      isPrivate: false,
      createdAt: now,
      updatedAt: now,
    };
    // A new list has no rows that an add could join, hence the empty map, and no earlier state of
    // a row, hence null.
    const copies = rowChange(list.id, plainAddWrites(new Map(), adds), () => null);
    const hasCopies = copies.writes.length > 0;
    // The step that creates the list comes before the one that fills it, since the rows refer to
    // it. If no card can be added, the list is still created, empty.
    yield call(commitChanges, ctx, {
      steps: [createListStep(list), ...(hasCopies ? [upsertStep(list.id, copies)] : [])],
      local: () => createList(list, copies.writes),
      applied() {
        store.dispatch(setSelectedListId(list.id));
        countAdded(plan.size, 'bulk');
        answer('Success');
        notify({ messageKey: 'toasts:collection.done' }, 'success');
      },
    });
  },
);

/**
 * Nothing is waited for between taking the context and the commit, so this needs no check for a
 * stale one, unlike the adds.
 */
export const bulkRemoveWorker = answering<ReturnType<typeof bulkRemoveFromList>>(function* (
  { listId, cardIds },
  ctx,
  answer,
) {
  const list = resolveList(listId);
  if (!list) return answer('Error');
  const rows = getCardsRows(list.id, cardIds);
  // Repeated ids count once and cards that the list doesn't hold drop out. If none is left, the
  // wanted state is already there, which is a success.
  const owned = [...new Set(cardIds)].filter((id) => rows.has(id));
  if (owned.length === 0) return answer('Success');
  // The backend gets the removal as an upsert of the rows made here, whereas the device removes
  // the items by their ids.
  const { entries, rows: inputs } = clearedRows(list.id, rows, owned);
  yield call(commitChanges, ctx, {
    steps: [{ change: upsertChange(list.id, inputs), entries }],
    local: () => removeItems(list.id, owned),
    applied: () => answer('Success'),
  });
});

export const bulkMoveWorker = answering<ReturnType<typeof bulkMoveToList>>(function* (
  { sourceListId, targetListId, cardIds },
  ctx,
  answer,
) {
  const [source, target] = [resolveList(sourceListId), resolveList(targetListId)];
  // Moving a list onto itself is an error: the two entries made for each row below would then
  // share one key.
  if (!source || !target || source.id === target.id) return answer('Error');
  const byItem = getCardsRows(source.id, cardIds);
  // Takes all rows of each card, whatever their printing, condition or language. Without the set,
  // an id given twice would list its rows twice.
  const rows = [...new Set(cardIds)].flatMap((id) => byItem.get(id) ?? []);
  if (rows.length === 0) return answer('Success');
  const clientIds = rows.map(({ clientId }) => clientId);
  // Each row gives two entries, its end in the source and its start in the target, under the same
  // client id. Three rows make six entries, but a single step.
  const entries = rows.flatMap((row): WriteEntry[] => [
    { key: rowKey(source.id, row.clientId), before: row, after: null },
    { key: rowKey(target.id, row.clientId), before: null, after: { ...row, listId: target.id } },
  ]);
  yield call(commitChanges, ctx, {
    steps: [{ change: { kind: 'moveRows', sent: { from: source.id, to: target.id, clientIds } }, entries }],
    local: () => moveRows(source.id, target.id, clientIds),
    applied: () => answer('Success'),
  });
});

/** Adds the whole scan list. The catalogue is asked first, since a scan knows little more of a card than its id. */
export const addToListBulk2025 = answering<ReturnType<typeof addScanned>>(function* (
  { listId, scanListData },
  ctx,
  answer,
) {
  const cards = Object.values(scanListData);
  // Ids are turned into strings and made distinct; a scan without an id becomes an empty string,
  // which the filter drops.
  yield call(ensureItems, [...new Set(cards.map((card) => String(card?.cardId ?? '')).filter(Boolean))]);
  if (isStale(ctx) || !userDataReadyOrRefuse()) return answer('Refused');
  const list = resolveList(listId);
  if (!list) return answer('Error');
  const { defaultVariant = DEFAULT_VARIANT_PREF } = store.getState().cardScannerReducer.settings;
  const { adds, added, skipped } = scanListAdds(cards, mapV3VariantSetting(defaultVariant));
  // Counts go to the caller only if some cards were skipped, so an answer without them means that
  // none was.
  const counts = skipped > 0 ? { added, skipped } : undefined;
  const change = additionOf(list.id, adds);
  // Nothing to write is an error if cards were skipped, and a success if there was nothing to
  // skip, as with an empty scan list.
  if (change.writes.length === 0) return counts ? answer('Error', counts) : answer('Success');
  const applied = () => {
    answer('Success', counts);
    logScanListConfirmed(cards.length, list.id);
    // Five scans of two different cards, none skipped, raise the store's counter by 2 and are
    // logged as 5.
    countAdded(new Set(adds.map(({ itemId }) => itemId)).size, 'scan', cards.length);
    store.dispatch(requestReviewPromptCheck('scan_added'));
  };
  yield call(commitChanges, ctx, adding(list.id, change, applied));
});
