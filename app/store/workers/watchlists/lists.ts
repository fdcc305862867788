/** The watchlists themselves. */
import type { SagaIterator } from 'redux-saga';
import { call, put } from 'redux-saga/effects';
import {
  addToWatchlist,
  replaceWatchlistId as toldWatchlistId,
  syncUserData,
  type createWatchlist as createWatchlistCommand,
  type deleteWatchlist,
  type renameWatchlist,
  type setDefaultWatchlist as setDefaultWatchlistCommand,
  type setWatchlistPrivate,
} from '@app/actions/collectionActions';
import { notify } from '@app/lib/notices';
import { getEntries, getWatchlists, type WatchlistRecord } from '@app/lib/userData/reads';
import {
  createWatchlist,
  editWatchlist,
  removeWatchlist,
  replaceWatchlistId,
  setDefaultWatchlist,
  type WatchlistChanges,
} from '@app/lib/userData/writes';
import {
  createWatchlistRpc,
  deleteWatchlistRpc,
  renameWatchlistRow,
  setDefaultWatchlistRpc,
  setWatchlistPrivateRow,
  toUserDataError,
  type ServerWatchlistRow,
} from '@app/services/userData';
import { logWatchlistCreated } from '@app/utils/analytics';
import { store } from '../../handle';
import { containerKey, WATCHLIST_DEFAULT_KEY } from '../../sync/keys';
import {
  aliasOf,
  beginWrite,
  isPending,
  isTempId,
  nextTempId,
  registerTempInsert,
  renameContainer,
  resolveContainerId,
  type WriteEntry,
} from '../../sync/pending';
import { applyOptimistic, performWrite, watchlistFields, writeContext } from '../../sync/pipeline';
import { enqueueWrite } from '../../sync/writeQueue';
import { commitChange, FAILED, findWatchlist, resolveWatchlist } from './commit';
import { clearedEntries } from './entries';

const defaultId = (): string | null =>
  [...getWatchlists().values()].find(({ isDefault }) => isDefault)?.id ?? null;

const holds = (ids: readonly (string | null)[]): WriteEntry[] =>
  ids.flatMap((id) => (id === null ? [] : [{ key: containerKey('w', id), hold: true }]));

export function* createWatchlistWorker({
  tempId,
  name,
  makeDefault,
  isPrivate,
  addItemId,
  notify: tells,
}: ReturnType<typeof createWatchlistCommand>): SagaIterator<void> {
  const ctx = writeContext();
  if (!ctx || !name.trim()) return;
  const now = Date.now();
  const watchlist: WatchlistRecord = {
    id: tempId && isTempId(tempId) ? tempId : nextTempId(),
    name: name.trim(),
    isDefault: makeDefault === true,
    isPrivate: isPrivate === true,
    linkKey: null,
    createdAt: now,
    updatedAt: now,
  };
  const { id, isDefault } = watchlist;
  const former = defaultId();
  const handle = beginWrite([
    { key: containerKey('w', id), after: watchlistFields(watchlist) },
    ...(isDefault ? [{ key: WATCHLIST_DEFAULT_KEY, before: former, after: id }, ...holds([former])] : []),
  ]);
  if (!applyOptimistic(handle, FAILED, () => createWatchlist(watchlist, isDefault))) return;
  logWatchlistCreated();

  const promise = enqueueWrite(ctx.gen, () =>
    createWatchlistRpc(watchlist.name, isDefault, !watchlist.isPrivate),
  );
  registerTempInsert(
    id,
    promise.then((row) => String(row.id)),
  );
  // Sent after the creation, whose id it waits for.
  if (addItemId) yield put(addToWatchlist(id, addItemId, tells));
  yield call(performWrite<ServerWatchlistRow>, {
    ctx,
    handle,
    promise,
    errorMessage: FAILED,
    revert: () => [{ kind: 'removeWatchlist', watchlistId: id }],
    onSuccess: (row) => takeServerId(id, row),
  });
}

/** In one go, as with a list. */
function takeServerId(tempId: string, row: ServerWatchlistRow): void {
  const id = String(row.id);
  const times = [Date.parse(row.created_at), Date.parse(row.updated_at)] as const;
  renameContainer('w', tempId, id);
  replaceWatchlistId(tempId, id, ...times);
  recordSharing(id, row);
  store.dispatch(toldWatchlistId(tempId, id, ...times));
  store.dispatch(syncUserData('container'));
}

/** Takes over what the backend tells of the sharing, unless the user is changing it again. */
function recordSharing(id: string, row: ServerWatchlistRow, changes: WatchlistChanges = {}): void {
  const isKnown = row.is_public !== null && !isPending(containerKey('w', id));
  editWatchlist(id, {
    ...changes,
    ...(isKnown && { isPrivate: !row.is_public }),
    ...(row.link_key && { linkKey: row.link_key }),
  });
}

export function* renameWatchlistWorker({
  watchlistId,
  name,
}: ReturnType<typeof renameWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const changes = { name: name.trim(), updatedAt: Date.now() };
  if (!found || !changes.name || changes.name === found.watchlist.name) return;
  yield call(commitChange<ServerWatchlistRow>, found, {
    ...edit(found.watchlist, changes),
    job: (id) => renameWatchlistRow(id, changes.name),
    onSuccess: (row) => void editWatchlist(String(row.id), { updatedAt: Date.parse(row.updated_at) }),
  });
}

export function* setWatchlistPrivateWorker({
  watchlistId,
  isPrivate: wanted,
  force,
}: ReturnType<typeof setWatchlistPrivate>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const isPrivate = Boolean(wanted);
  if (!found || (found.watchlist.isPrivate === isPrivate && !force)) return;
  yield call(commitChange<ServerWatchlistRow>, found, {
    ...edit(found.watchlist, { isPrivate, updatedAt: Date.now() }),
    job: (id) => setWatchlistPrivateRow(id, isPrivate),
    onSuccess: (row) => recordSharing(String(row.id), row, { updatedAt: Date.parse(row.updated_at) }),
  });
}

const edit = (watchlist: WatchlistRecord, changes: WatchlistChanges) => {
  const before = watchlistFields(watchlist);
  return {
    entries: [{ key: containerKey('w', watchlist.id), before, after: { ...before, ...changes } }],
    local: () => editWatchlist(watchlist.id, changes),
  };
};

/** Null leaves none. */
export function* setDefaultWatchlistWorker({
  watchlistId,
}: ReturnType<typeof setDefaultWatchlistCommand>): SagaIterator<void> {
  const ctx = writeContext();
  const target = watchlistId === null ? null : aliasOf(watchlistId);
  const former = defaultId();
  if (!ctx || target === former || (target !== null && !resolveWatchlist(target))) return;
  const handle = beginWrite([
    { key: WATCHLIST_DEFAULT_KEY, before: former, after: target },
    ...holds([target, former]),
  ]);
  if (!applyOptimistic(handle, FAILED, () => setDefaultWatchlist(target))) return;
  const promise = enqueueWrite(ctx.gen, async () =>
    setDefaultWatchlistRpc(target === null ? null : await resolveContainerId(target)),
  );
  yield call(performWrite<void>, { ctx, handle, promise, errorMessage: FAILED });
}

export function* deleteWatchlistWorker({
  watchlistId,
}: ReturnType<typeof deleteWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  if (!found) return;
  const { id, name, isDefault } = found.watchlist;
  yield call(commitChange<void>, found, {
    entries: [
      { key: containerKey('w', id), before: watchlistFields(found.watchlist), after: null },
      isDefault
        ? { key: WATCHLIST_DEFAULT_KEY, before: id, after: null }
        : { key: WATCHLIST_DEFAULT_KEY, hold: true },
      ...clearedEntries(id, getEntries(id)),
    ],
    local: () => removeWatchlist(id),
    applied: () => void notify({ messageKey: 'toasts:watchlist.deleted', params: { name } }, 'success'),
    job: deleteUnlessGone,
    onSuccess: () => void store.dispatch(syncUserData('container')),
  });
}

async function deleteUnlessGone(id: string): Promise<void> {
  try {
    await deleteWatchlistRpc(id);
  } catch (error) {
    if (toUserDataError(error).kind !== 'not_found') throw error;
  }
}
