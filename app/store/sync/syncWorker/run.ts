/**
 * One run of the sync: everything that changed on the backend since the last one comes to the device, in small steps
 * between which the app goes on. What an unconfirmed change holds stays as it is, and comes again with the next run.
 */
import type { SagaIterator } from 'redux-saga';
import { call, delay, put } from 'redux-saga/effects';
import { userDataSynced } from '@app/actions/collectionActions';
import { setOffline, setSyncing } from '@app/actions/tempActions';
import { getSyncState, knownContainerIds, type SyncState } from '@app/lib/userData/reads';
import { commitSync, fullSyncRequests } from '@app/lib/userData/writes';
import {
  fetchContainers,
  fetchItemPage,
  toUserDataError,
  type ItemTable,
  type ItemTableRows,
} from '@app/services/userData';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../../handle';
import {
  lastPosition,
  maxServerTs,
  minServerTs,
  OVERLAP_MS,
  PAGE_SIZE,
  sinceFromCursor,
  type KeysetPosition,
} from '../cursor';
import { containerKey, rowContainerId, rowKey, saleKey, watchlistEntryKey } from '../keys';
import { settleImagesAfterSync } from '../listImages';
import { applyContainers, removeUnconfirmed, mergeItemPage } from '../merge';
import {
  blockedContainerKeys,
  getGeneration,
  isBlocked,
  isTempId,
  pruneSettled,
  requestMark,
  stashSkipped,
} from '../pending';
import { resumeOutbox } from '../outbox/resume';
import { clearSelectionIf, isStale, type WriteContext } from '../pipeline';
import { ITEM_TABLES } from '../types';
import { createFirstListIfPending } from './firstList';
import { partitionRows } from './partition';

const MERGE_SLICE = 250;

export interface SyncRunResult {
  /** Rows were dropped because nobody knows their list or watchlist. */
  droppedHeld: boolean;
  /** The data that the run was based on has changed meanwhile, and nothing was committed. */
  superseded?: true;
  tableFailed?: boolean;
  networkFailed?: true;
  /** Something else went wrong, such as an answer that didn't come to its end. */
  failed?: true;
}

/** The signed-in user has changed: the run ends silently. */
class StaleRunError extends Error {}

interface Run {
  readonly ctx: WriteContext;
  readonly startMark: number;
  readonly startedAt: number;
  readonly fullRequests: number;
  /** The sync state when the run began. */
  readonly state: SyncState;
  /** The newest row that was read, and the oldest one that has to be read again. */
  maxSeen: string | null;
  minHeld: string | null;
  /** The newest row that was read of the first table. */
  firstTableSeen: string | null;
  /** When the newest of the copies that were read was changed, by list. */
  readonly copyTimes: Map<string, number>;
  readonly held: { [Table in ItemTable]: ItemTableRows[Table][] };
  readonly failed: Set<ItemTable>;
  droppedHeld: boolean;
}

/** `onCommit` gets the user's id once their data has come completely. */
export function* runSync(onCommit: (userId: string) => void = () => {}): SagaIterator<SyncRunResult> {
  const userId = store.getState().loginReducer.uid;
  const state = getSyncState();
  if (!userId || state.userId !== userId) return { droppedHeld: false };
  const run: Run = {
    ctx: { userId, gen: getGeneration() },
    startMark: requestMark(),
    startedAt: Date.now(),
    fullRequests: fullSyncRequests(),
    state,
    maxSeen: null,
    minHeld: null,
    firstTableSeen: null,
    copyTimes: new Map(),
    held: { collection_items: [], watchlist: [], collection_sales: [] },
    failed: new Set(),
    droppedHeld: false,
  };
  yield put(setSyncing(true));
  try {
    return yield call(pull, run, onCommit);
  } catch (error) {
    return failureOf(run, error);
  } finally {
    pruneSettled(run.startMark);
    yield put(setSyncing(false));
  }
}

function failureOf({ ctx, droppedHeld }: Run, thrown: unknown): SyncRunResult {
  if (thrown instanceof StaleRunError || ctx.gen !== getGeneration()) return { droppedHeld: false };
  const error = toUserDataError(thrown);
  if (error.kind === 'network') return { droppedHeld, networkFailed: true };
  if (error.kind === 'server') recordErrorOnce(thrown);
  return { droppedHeld, failed: true };
}

function* pull(run: Run, onCommit: (userId: string) => void): SagaIterator<SyncRunResult> {
  const isFull = run.state.cursor === null;
  // A row can only be merged when the device has its list.
  if (isFull) yield call(pullContainers, run, false);
  for (const table of ITEM_TABLES) {
    yield call(pullTable, run, table);
    if (table === ITEM_TABLES[0]) run.firstTableSeen = run.maxSeen;
  }
  yield call(pullContainers, run, true);
  yield call(mergeHeld, run, 'collection_items');
  yield call(mergeHeld, run, 'watchlist');

  const { droppedHeld, failed } = run;
  if (isSuperseded(run)) return { droppedHeld, superseded: true };
  if (failed.has('collection_items')) return { droppedHeld, tableFailed: true };
  if (isFull) removeUnconfirmedRows(run);
  commitSync(nextCursor(run), Date.now());
  onCommit(run.ctx.userId);
  resumeOutbox(run.ctx);
  settleImagesAfterSync(run.ctx, run.startMark);
  yield put(userDataSynced());
  if (store.getState().tempReducer.offline) yield put(setOffline(false));
  yield call(createFirstListIfPending, run.ctx.userId);
  return { droppedHeld, tableFailed: failed.size > 0 };
}

function stopIfStale({ ctx }: Run): void {
  if (isStale(ctx)) throw new StaleRunError();
}

function* pullContainers(run: Run, dropAbsent: boolean): SagaIterator<void> {
  const mark = requestMark();
  const { userId } = run.ctx;
  const containers: Awaited<ReturnType<typeof fetchContainers>> = yield call(fetchContainers, userId);
  stopIfStale(run);
  const { droppedListIds } = applyContainers(userId, {
    ...containers,
    ...{ blockedKeys: blockedContainerKeys(mark), dropAbsent, copyTimes: run.copyTimes },
    isBlocked: (key) => isBlocked(key, run.startMark),
  });
  clearSelectionIf(droppedListIds);
}

function* pullTable<Table extends ItemTable>(run: Run, table: Table): SagaIterator<void> {
  const since = run.state.cursor === null ? null : sinceFromCursor(run.state.cursor);
  const ask = (after: KeysetPosition | null) => {
    const mark = requestMark();
    const answer = fetchItemPage(table, run.ctx.userId, since, after, PAGE_SIZE);
    // When the run ends before this page's turn, its error must not count as an unhandled rejection.
    answer.catch(() => {});
    return { mark, answer };
  };
  for (let asked = ask(null); ;) {
    const { mark, answer } = asked;
    let page: ItemTableRows[Table][];
    try {
      page = yield call(() => answer);
    } catch (thrown) {
      const error = toUserDataError(thrown);
      if (error.kind === 'network' || isStale(run.ctx)) throw thrown;
      if (error.kind === 'server') recordErrorOnce(thrown);
      run.failed.add(table);
      return;
    }
    stopIfStale(run);
    const position = lastPosition(page);
    if (!position) return;
    // Prefetches the next page while this one is merged.
    asked = ask(position);
    run.maxSeen = maxServerTs(run.maxSeen, position.updatedAt);
    // The newest come last.
    if (table === 'collection_items')
      for (const row of page) run.copyTimes.set(rowContainerId(row), Date.parse(row.updated_at));
    const held: ItemTableRows[Table][] = yield call(mergeInSlices<Table>, run, table, page, mark);
    (run.held[table] as ItemTableRows[Table][]).push(...held);
  }
}

/** Returns the rows whose list or watchlist isn't on the device yet. `mark` was taken before they were requested. */
function* mergeInSlices<Table extends ItemTable>(
  run: Run,
  table: Table,
  rows: readonly ItemTableRows[Table][],
  mark: number,
): SagaIterator<ItemTableRows[Table][]> {
  const isHeldBack = (key: string) => isBlocked(key, mark);
  const readAgain = (row: ItemTableRows[Table], key?: string) => {
    stashSkipped(table, row, mark, key);
    run.minHeld = minServerTs(run.minHeld, row.updated_at);
  };
  const held: ItemTableRows[Table][] = [];
  for (let start = 0; start < rows.length; start += MERGE_SLICE) {
    if (start > 0) {
      yield delay(0);
      stopIfStale(run);
    }
    const slice = rows.slice(start, start + MERGE_SLICE);
    const { apply, hold, skipped } = partitionRows(table, slice, knownContainerIds(table), isHeldBack);
    for (const row of skipped) readAgain(row);
    held.push(...hold);
    for (const { row, key } of mergeItemPage(run.ctx.userId, table, apply, isHeldBack).collided)
      readAgain(row, key);
  }
  return held;
}

function* mergeHeld(run: Run, table: 'collection_items' | 'watchlist'): SagaIterator<void> {
  if (run.held[table].length === 0) return;
  const left: ItemTableRows[typeof table][] = yield call(
    mergeInSlices<typeof table>,
    run,
    table,
    run.held[table],
    run.startMark,
  );
  const kind = table === 'collection_items' ? 'c' : 'w';
  for (const row of left) {
    if (isBlocked(containerKey(kind, rowContainerId(row)), run.startMark))
      run.minHeld = minServerTs(run.minHeld, row.updated_at);
    else run.droppedHeld = true;
  }
}

function isSuperseded({ ctx, state, fullRequests }: Run): boolean {
  const now = getSyncState();
  return (
    now.userId !== ctx.userId ||
    now.v3MigratedAt !== state.v3MigratedAt ||
    (now.cursor === null && state.cursor !== null) ||
    fullSyncRequests() !== fullRequests
  );
}

function removeUnconfirmedRows({ startMark, failed }: Run): void {
  const isHeldBack = (key: string) => isBlocked(key, startMark);
  const tables = { c: ['collection_items', rowKey], w: ['watchlist', watchlistEntryKey] } as const;
  removeUnconfirmed({
    row(kind, containerId, clientId) {
      const [table, keyOf] = tables[kind];
      // An unconfirmed change of the list itself doesn't protect the rows in it.
      return isTempId(containerId) || failed.has(table) || isHeldBack(keyOf(containerId, clientId));
    },
    sale: (clientId) => failed.has('collection_sales') || isHeldBack(saleKey(clientId)),
  });
}

function nextCursor({ state, failed, maxSeen, minHeld, startedAt, firstTableSeen }: Run): string | null {
  if (failed.size > 0 || maxSeen === null) return state.cursor;
  const seen = minServerTs(maxSeen, minHeld);
  // A phone may sleep in the middle of a run. What other devices then did to the first table lies further back than
  // the next run looks, unless that run begins where the table ended.
  if (Date.now() - startedAt <= OVERLAP_MS) return seen;
  return firstTableSeen === null ? state.cursor : minServerTs(seen, firstTableSeen);
}
