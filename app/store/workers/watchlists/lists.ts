/** Creates, changes and deletes watchlists. What is in them is changed in `entries`. */
import type { SagaIterator } from 'redux-saga';
import { call, fork, put } from 'redux-saga/effects';
import {
  addToWatchlist,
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
  setDefaultWatchlist,
  type WatchlistChanges,
} from '@app/lib/userData/writes';
import { logWatchlistCreated } from '@app/utils/analytics';
import type { Change } from '../../sync/changes';
import { newClientId } from '../../sync/collectionRows';
import { containerKey, WATCHLIST_DEFAULT_KEY } from '../../sync/keys';
import { aliasOf, isTempId, nextTempId, type WriteEntry } from '../../sync/pending';
import { commitChanges, watchlistFields, writeContext } from '../../sync/pipeline';
import { clearedEntries } from './entries';
import { findWatchlist, resolveWatchlist } from './find';

/**
 * Null when no watchlist is the default.
 */
const defaultId = (): string | null =>
  [...getWatchlists().values()].find(({ isDefault }) => isDefault)?.id ?? null;

/**
 * Names watchlists that a change concerns without altering their own fields, hence no values
 * before or after. Null ids drop out: for null and "x" the result is one entry, for "x".
 */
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
  // A name of nothing but spaces creates nothing.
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
  // Read before the change is applied; afterwards it would find the new watchlist if that one
  // becomes the default.
  const former = defaultId();
  // Forked, since the first card is added, and sent, right behind it.
  yield fork(commitChanges, ctx, {
    steps: [
      {
        change: {
          kind: 'createWatchlist',
          sent: {
            watchlistId: id,
            clientId: newClientId(),
            name: watchlist.name,
            isDefault,
            isPublic: !watchlist.isPrivate,
          },
        },
        entries: [
          { key: containerKey('w', id), after: watchlistFields(watchlist) },
          ...(isDefault
            ? [{ key: WATCHLIST_DEFAULT_KEY, before: former, after: id }, ...holds([former])]
            : []),
        ],
      },
    ],
    // Gets the same record, under the same id, that the step above describes.
    local: () => createWatchlist(watchlist, isDefault),
    applied: logWatchlistCreated,
  });
  // Must follow the fork: addToWatchlistWorker looks the watchlist up on the device and gives up
  // without a word if it isn't there yet.
  if (addItemId) yield put(addToWatchlist(id, addItemId, tells));
}

export function* renameWatchlistWorker({
  watchlistId,
  name,
}: ReturnType<typeof renameWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const changes = { name: name.trim(), updatedAt: Date.now() };
  // The trimmed name is compared, so adding a space to the end of the present name sends nothing.
  if (!found || !changes.name || changes.name === found.watchlist.name) return;
  yield call(
    commitChanges,
    found.ctx,
    editing(found.watchlist, changes, {
      kind: 'renameWatchlist',
      sent: { watchlistId: found.watchlist.id, name: changes.name },
    }),
  );
}

export function* setWatchlistPrivateWorker({
  watchlistId,
  isPrivate: wanted,
  force,
}: ReturnType<typeof setWatchlistPrivate>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const isPrivate = Boolean(wanted);
  // With `force`, the setting is sent even if the device already has it.
  if (!found || (found.watchlist.isPrivate === isPrivate && !force)) return;
  yield call(
    commitChanges,
    found.ctx,
    editing(
      found.watchlist,
      { isPrivate, updatedAt: Date.now() },
      { kind: 'setWatchlistPrivate', sent: { watchlistId: found.watchlist.id, isPrivate } },
    ),
  );
}

/**
 * Builds the commit for a change to the watchlist's own fields. The pending entry holds all the
 * fields, with the changes laid over the former ones, while the local write gets just the changes.
 * Both share one updatedAt, as the caller reads the clock once.
 */
const editing = (watchlist: WatchlistRecord, changes: WatchlistChanges, change: Change) => {
  const before = watchlistFields(watchlist);
  const key = containerKey('w', watchlist.id);
  return {
    steps: [{ change, entries: [{ key, before, after: { ...before, ...changes } }] }],
    local: () => editWatchlist(watchlist.id, changes),
  };
};

/** With null, no watchlist is the default any more. */
export function* setDefaultWatchlistWorker({
  watchlistId,
}: ReturnType<typeof setDefaultWatchlistCommand>): SagaIterator<void> {
  const ctx = writeContext();
  // Resolved first, so that an alias of the present default counts as the same watchlist and
  // nothing is written.
  const target = watchlistId === null ? null : aliasOf(watchlistId);
  const former = defaultId();
  // Also ends here when null is asked for and there is no default. Null skips the lookup, since it
  // names no watchlist.
  if (!ctx || target === former || (target !== null && !resolveWatchlist(target))) return;
  // The default is a single value under one key, so replacing it takes the role from the former
  // watchlist and gives it to the target in one write. Both are held along with it.
  yield call(commitChanges, ctx, {
    steps: [
      {
        change: { kind: 'setDefaultWatchlist', sent: { watchlistId: target } },
        entries: [{ key: WATCHLIST_DEFAULT_KEY, before: former, after: target }, ...holds([target, former])],
      },
    ],
    local: () => setDefaultWatchlist(target),
  });
}

export function* deleteWatchlistWorker({
  watchlistId,
}: ReturnType<typeof deleteWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  if (!found) return;
  // Copied out now, because the notice still needs the name when the watchlist is gone.
  const { id, name, isDefault } = found.watchlist;
  // One step covers the watchlist, the default and all its entries, pending ones included.
  // Deleting the default leaves none: no other watchlist takes its place. For any other watchlist
  // the default key is merely held, with its value unchanged.
  yield call(commitChanges, found.ctx, {
    steps: [
      {
        change: { kind: 'deleteWatchlist', sent: { watchlistId: id } },
        entries: [
          { key: containerKey('w', id), before: watchlistFields(found.watchlist), after: null },
          isDefault
            ? { key: WATCHLIST_DEFAULT_KEY, before: id, after: null }
            : { key: WATCHLIST_DEFAULT_KEY, hold: true },
          ...clearedEntries(id, getEntries(id)),
        ],
      },
    ],
    local: () => removeWatchlist(id),
    applied: () => void notify({ messageKey: 'toasts:watchlist.deleted', params: { name } }, 'success'),
  });
}
