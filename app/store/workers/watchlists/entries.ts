/** What a watchlist watches: single versions of cards come, change and go. */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import {
  syncUserData,
  type addToWatchlist,
  type addWatchlistEntries,
  type clearWatchlist,
  type removeFromWatchlist,
  type removeWatchlistEntry,
  type setWatchlistEntryVersion,
  type WatchEntry,
} from '@app/actions/collectionActions';
import { notify, notifyWatchlist } from '@app/lib/notices';
import { sameWatchVersion, watchVersionKey } from '@app/lib/userData/fields';
import { getEntries, getEntry, type EntriesByItem, type WatchlistEntry } from '@app/lib/userData/reads';
import { recordWatchlistRows, setEntries, type EntryWrites } from '@app/lib/userData/writes';
import {
  clearWatchlistItems,
  insertWatchlistItems,
  removeWatchlistEntries,
  removeWatchlistItems,
  updateWatchlistItemVersion,
  type ServerWatchRow,
} from '@app/services/userData';
import { logWatchlistAdd } from '@app/utils/analytics';
import { store } from '../../handle';
import { containerKey, rowItemKey, watchlistEntryKey } from '../../sync/keys';
import { aliasOf, patchConfirmedRowId, pendingItemKeys, type WriteEntry } from '../../sync/pending';
import { newClientId } from '../../sync/collectionRows';
import { commitChange, findWatchlist, type Found } from './commit';

/** Entries for the versions that the watchlist lacks, each once. */
export function newEntries(watched: EntriesByItem, wanted: readonly WatchEntry[], addedAt: number) {
  const taken = new Set<string>();
  return wanted.flatMap(({ itemId, variant, grade }): WatchlistEntry[] => {
    const version = { variant, grade };
    const key = `${itemId}|${watchVersionKey(version)}`;
    const isWatched = Object.values(watched.get(itemId) ?? {}).some((entry) =>
      sameWatchVersion(entry, version),
    );
    if (taken.has(key) || isWatched) return [];
    taken.add(key);
    return [{ clientId: newClientId(), itemId, rowId: '', addedAt, ...version }];
  });
}

export const versionsOf = (watched: EntriesByItem, itemId: string): WatchlistEntry[] =>
  Object.values(watched.get(itemId) ?? {});

export const addEntries = ({ ctx, watchlist }: Found, entries: readonly WatchlistEntry[]) => ({
  entries: entries.map((entry): WriteEntry => {
    return { key: watchlistEntryKey(watchlist.id, entry.clientId), before: null, after: entry };
  }),
  local: () => setEntries(watchlist.id, Object.fromEntries(entries.map((entry) => [entry.clientId, entry]))),
  job: (watchlistId: string) =>
    insertWatchlistItems(
      ctx.userId,
      watchlistId,
      entries.map(({ clientId, itemId, variant, grade }) => {
        return { clientId, itemId: Number(itemId), variant, grade };
      }),
    ),
  onSuccess: (answer: Inserted) => recordAddedRows(watchlist.id, answer),
});

export type Inserted = Awaited<ReturnType<typeof insertWatchlistItems>>;

/**
 * Another device had watched some versions already: its entries take the place of ours. No later change that fails may
 * bring ours back.
 */
function recordAddedRows(tempId: string, { rows, conflicted }: Inserted): void {
  const id = aliasOf(tempId);
  for (const clientId of conflicted) patchConfirmedRowId(watchlistEntryKey(id, clientId), null);
  if (conflicted.length > 0) setEntries(id, removal(conflicted));
  recordEntries(rows);
  if (conflicted.length > 0) store.dispatch(syncUserData('conflict'));
}

/** The backend has written these entries: they have ids and dates now, also for a later change that may fail. */
function recordEntries(rows: readonly ServerWatchRow[]): void {
  for (const row of rows)
    patchConfirmedRowId(rowItemKey('watchlist', row), {
      rowId: String(row.id),
      addedAt: Date.parse(row.created_at),
    });
  recordWatchlistRows(rows);
}

const removal = (clientIds: readonly string[]): EntryWrites =>
  Object.fromEntries(clientIds.map((clientId) => [clientId, null]));

export const removeEntries = ({ watchlist }: Found, entries: readonly WatchlistEntry[]) => ({
  entries: removedKeys(watchlist.id, entries),
  local: () => setEntries(watchlist.id, removal(entries.map(({ clientId }) => clientId))),
});

const removedKeys = (watchlistId: string, entries: readonly WatchlistEntry[]): WriteEntry[] =>
  entries.map((entry) => ({
    key: watchlistEntryKey(watchlistId, entry.clientId),
    before: entry,
    after: null,
  }));

/** All that the watchlist has, and all that is still on its way there. */
export function clearedEntries(watchlistId: string, watched: EntriesByItem): WriteEntry[] {
  const stored = removedKeys(watchlistId, [...watched.values()].flatMap(Object.values<WatchlistEntry>));
  const known = new Set(stored.map(({ key }) => key));
  const waiting = pendingItemKeys(containerKey('w', watchlistId)).filter((key) => !known.has(key));
  return [...stored, ...waiting.map((key) => ({ key, before: null, after: null }))];
}

/** Tells of versions that went, and offers them back. */
const tellRemoved = (watchlistId: string, itemId: string, entries: readonly WatchlistEntry[]) => () =>
  notifyWatchlist({
    kind: 'removed',
    watchlistId,
    itemId,
    removed: entries.map(({ variant, grade }) => ({ itemId, variant, grade })),
  });

export function* addToWatchlistWorker({
  watchlistId,
  itemId,
  notify: tells,
  version,
}: ReturnType<typeof addToWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  if (!found) return;
  const { id } = found.watchlist;
  const [entry] = newEntries(getEntries(id), [{ itemId, ...version }], Date.now());
  if (!entry) return;
  const applied = () => {
    logWatchlistAdd('single', 1);
    if (tells) return notifyWatchlist({ kind: 'added', watchlistId: id, itemId, clientId: entry.clientId });
  };
  yield call(commitChange<Inserted>, found, { ...addEntries(found, [entry]), applied });
}

export function* addWatchlistEntriesWorker({
  watchlistId,
  entries,
}: ReturnType<typeof addWatchlistEntries>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const added = found ? newEntries(getEntries(found.watchlist.id), entries, Date.now()) : [];
  if (found && added.length > 0) yield call(commitChange<Inserted>, found, addEntries(found, added));
}

/** The entry, if it is on that watchlist. */
function entryOf({ watchlist }: Found, clientId: string): WatchlistEntry | null {
  const { watchlistId, ...entry } = getEntry(clientId) ?? {};
  return watchlistId === watchlist.id ? (entry as WatchlistEntry) : null;
}

export function* setWatchlistEntryVersionWorker({
  watchlistId,
  clientId,
  version,
}: ReturnType<typeof setWatchlistEntryVersion>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const entry = found && entryOf(found, clientId);
  if (!found || !entry || sameWatchVersion(entry, version)) return;
  const { id } = found.watchlist;
  const conflictMessage = 'toasts:watchlist.versionExists';
  if (versionsOf(getEntries(id), entry.itemId).some((other) => sameWatchVersion(other, version))) {
    notify({ messageKey: conflictMessage }, 'error');
    return;
  }
  const changed = { ...entry, variant: version.variant, grade: version.grade };
  yield call(commitChange<ServerWatchRow>, found, {
    entries: [{ key: watchlistEntryKey(id, clientId), before: entry, after: changed }],
    local: () => setEntries(id, { [clientId]: changed }),
    job: () => updateWatchlistItemVersion(clientId, version),
    onSuccess: (row) => recordEntries([row]),
    conflictMessage,
  });
}

export function* removeWatchlistEntryWorker({
  watchlistId,
  clientId,
  notify: tells,
}: ReturnType<typeof removeWatchlistEntry>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const entry = found && entryOf(found, clientId);
  if (!found || !entry) return;
  yield call(commitChange<unknown>, found, {
    ...removeEntries(found, [entry]),
    applied: tells ? tellRemoved(found.watchlist.id, entry.itemId, [entry]) : undefined,
    job: () => removeWatchlistEntries([clientId]),
  });
}

/** In every version. */
export function* removeFromWatchlistWorker({
  watchlistId,
  itemId,
  notify: tells,
}: ReturnType<typeof removeFromWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const removed = found ? versionsOf(getEntries(found.watchlist.id), itemId) : [];
  if (!found || removed.length === 0) return;
  yield call(commitChange<unknown>, found, {
    ...removeEntries(found, removed),
    applied: tells ? tellRemoved(found.watchlist.id, itemId, removed) : undefined,
    job: (id) => removeWatchlistItems(id, [Number(itemId)]),
  });
}

export function* clearWatchlistWorker({
  watchlistId,
}: ReturnType<typeof clearWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const watched = found && getEntries(found.watchlist.id);
  if (!found || !watched?.size) return;
  const all = [...watched.values()].flatMap(Object.values<WatchlistEntry>);
  yield call(commitChange<void>, found, {
    entries: clearedEntries(found.watchlist.id, watched),
    local: removeEntries(found, all).local,
    applied: () => void notify({ messageKey: 'toasts:wishlist.cleared' }, 'success'),
    job: clearWatchlistItems,
  });
}
