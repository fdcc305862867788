/** Adds, changes and removes the entries of a watchlist, each of which watches one version of a card. */
import type { SagaIterator } from 'redux-saga';
import { call } from 'redux-saga/effects';
import {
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
import { setEntries, type EntryWrites } from '@app/lib/userData/writes';
import { logWatchlistAdd } from '@app/utils/analytics';
import { containerKey, parseItemKey, watchlistEntryKey } from '../../sync/keys';
import { pendingItemKeys, type WriteEntry } from '../../sync/pending';
import { newClientId } from '../../sync/collectionRows';
import { commitChanges, type Step } from '../../sync/pipeline';
import { findWatchlist, type Found } from './find';

/** Entries for the versions that the watchlist lacks, each once. */
export function newEntries(watched: EntriesByItem, wanted: readonly WatchEntry[], addedAt: number) {
  // Catches repeats within `wanted`, while isWatched catches what is already stored. If the same
  // card and version is wanted twice, the first adds its key and the second yields nothing.
  const taken = new Set<string>();
  return wanted.flatMap(({ itemId, variant, grade }): WatchlistEntry[] => {
    const version = { variant, grade };
    const key = `${itemId}|${watchVersionKey(version)}`;
    const isWatched = Object.values(watched.get(itemId) ?? {}).some((entry) =>
      sameWatchVersion(entry, version),
    );
    if (taken.has(key) || isWatched) return [];
    taken.add(key);
    // The clientId is made on the device and names the entry in the local store, in the pending
    // write and in what is sent, so an entry can be changed or removed before the backend has
    // confirmed it.
    return [{ clientId: newClientId(), itemId, rowId: '', addedAt, ...version }];
  });
}

/**
 * Empty when the watchlist doesn't have the card, so callers can test the length.
 */
export const versionsOf = (watched: EntriesByItem, itemId: string): WatchlistEntry[] =>
  Object.values(watched.get(itemId) ?? {});

/**
 * Builds the step to send and the local write from the same entries, so both sides agree on the
 * clientIds. Callers spread the result into commitChanges and may add `applied`. It doesn't look
 * for duplicates: the entries should come from newEntries.
 */
export const addingEntries = ({ watchlist: { id } }: Found, entries: readonly WatchlistEntry[]) => ({
  steps: [
    {
      change: {
        kind: 'addEntries',
        sent: {
          watchlistId: id,
          entries: entries.map(({ clientId, itemId, variant, grade }) => {
            // Card ids are strings on the device but are sent as numbers.
            return { clientId, itemId: Number(itemId), variant, grade };
          }),
        },
      },
      entries: entries.map((entry): WriteEntry => {
        return { key: watchlistEntryKey(id, entry.clientId), before: null, after: entry };
      }),
    },
  ] satisfies Step[],
  local: () => setEntries(id, Object.fromEntries(entries.map((entry) => [entry.clientId, entry]))),
});

/**
 * Null in place of an entry stands for its removal.
 */
const removal = (clientIds: readonly string[]): EntryWrites =>
  Object.fromEntries(clientIds.map((clientId) => [clientId, null]));

/** With `itemIds`, removes these cards in every version, also in those that this device hasn't heard of. */
export function removingEntries(
  { watchlist: { id } }: Found,
  entries: readonly WatchlistEntry[],
  itemIds?: readonly string[],
) {
  const clientIds = entries.map(({ clientId }) => clientId);
  // Undefined without `itemIds`, and then the spread below adds nothing: only the listed clientIds
  // are sent.
  const everyVersionOf = itemIds && { watchlistId: id, itemIds };
  return {
    steps: [
      {
        change: { kind: 'removeEntries', sent: { clientIds, ...(everyVersionOf && { everyVersionOf }) } },
        entries: removedKeys(id, entries),
      },
    ] satisfies Step[],
    local: () => setEntries(id, removal(clientIds)),
  };
}

/**
 * The reverse of an addition: the whole entry is the value before, and null the one after.
 */
const removedKeys = (watchlistId: string, entries: readonly WatchlistEntry[]): WriteEntry[] =>
  entries.map((entry) => ({
    key: watchlistEntryKey(watchlistId, entry.clientId),
    before: entry,
    after: null,
  }));

/** Removes all entries of the watchlist, those that the backend hasn't confirmed yet included. */
export function clearedEntries(watchlistId: string, watched: EntriesByItem): WriteEntry[] {
  // The stored entries come first, then the pending keys that aren't among them. With a and b
  // stored, and b and c pending, the result is a, b and c, with b once.
  const stored = removedKeys(watchlistId, [...watched.values()].flatMap(Object.values<WatchlistEntry>));
  const known = new Set(stored.map(({ key }) => key));
  const waiting = pendingItemKeys(containerKey('w', watchlistId)).filter((key) => !known.has(key));
  // These have no stored entry to give as the value before, so both sides are null.
  return [...stored, ...waiting.map((key) => ({ key, before: null, after: null }))];
}

/** Notifies the user that entries were removed, and offers to undo it. */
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
  // The id of the watchlist found, not the one passed in, which may be an alias. The keys and
  // writes below must use it.
  const { id } = found.watchlist;
  // One wanted entry gives one new entry or none. None means that this version is already watched,
  // and the command ends without a write or a notice.
  const [entry] = newEntries(getEntries(id), [{ itemId, ...version }], Date.now());
  if (!entry) return;
  const applied = () => {
    logWatchlistAdd('single', 1);
    if (tells) return notifyWatchlist({ kind: 'added', watchlistId: id, itemId, clientId: entry.clientId });
  };
  yield call(commitChanges, found.ctx, { ...addingEntries(found, [entry]), applied });
}

export function* addWatchlistEntriesWorker({
  watchlistId,
  entries,
}: ReturnType<typeof addWatchlistEntries>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  // All the new entries go out in a single step. Versions already watched are left out, and if
  // none remain nothing is committed.
  const added = found ? newEntries(getEntries(found.watchlist.id), entries, Date.now()) : [];
  if (found && added.length > 0) yield call(commitChanges, found.ctx, addingEntries(found, added));
}

/** The entry, if it is on that watchlist. */
function entryOf({ watchlist }: Found, clientId: string): WatchlistEntry | null {
  // An unknown clientId yields an undefined watchlistId, which equals no id, so the answer is
  // null, as it is for an entry of another watchlist. Taking watchlistId off leaves the entry in
  // the shape in which the watchlist stores it.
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
  // A watchlist holds each version of a card once. The entry itself is among those compared, but
  // it can't match, since the check above has ruled out that it already has this version.
  if (versionsOf(getEntries(id), entry.itemId).some((other) => sameWatchVersion(other, version))) {
    notify({ messageKey: 'toasts:watchlist.versionExists' }, 'error');
    return;
  }
  // The clientId stays the same, so the change keeps its key and replaces the entry in place
  // instead of adding a second one.
  const changed = { ...entry, variant: version.variant, grade: version.grade };
  yield call(commitChanges, found.ctx, {
    steps: [
      {
        change: { kind: 'setEntryVersion', sent: { clientId, version } },
        entries: [{ key: watchlistEntryKey(id, clientId), before: entry, after: changed }],
      },
    ],
    local: () => setEntries(id, { [clientId]: changed }),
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
  // No card ids are passed, so other versions of the same card stay.
  yield call(commitChanges, found.ctx, {
    ...removingEntries(found, [entry]),
    applied: tells ? tellRemoved(found.watchlist.id, entry.itemId, [entry]) : undefined,
  });
}

/** Removes the card in every version. */
export function* removeFromWatchlistWorker({
  watchlistId,
  itemId,
  notify: tells,
}: ReturnType<typeof removeFromWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const removed = found ? versionsOf(getEntries(found.watchlist.id), itemId) : [];
  // The device must know at least one version of the card; otherwise nothing is sent, not even the
  // request to remove every version.
  if (!found || removed.length === 0) return;
  yield call(commitChanges, found.ctx, {
    ...removingEntries(found, removed, [itemId]),
    applied: tells ? tellRemoved(found.watchlist.id, itemId, removed) : undefined,
  });
}

/** Removes only the entries that this device knows, so that those which another device has added since stay. */
export function* clearWatchlistWorker({
  watchlistId,
}: ReturnType<typeof clearWatchlist>): SagaIterator<void> {
  const found = findWatchlist(watchlistId);
  const watched = found && getEntries(found.watchlist.id);
  // Covers both a watchlist that wasn't found and one without stored entries.
  if (!found || !watched?.size) return;
  const { id } = found.watchlist;
  const entries = clearedEntries(id, watched);
  // Taken from the keys, because entries that are only pending have no record here to read a
  // clientId from. The same ids go to the backend and to the local removal.
  const clientIds = clientIdsOf(entries);
  yield call(commitChanges, found.ctx, {
    steps: [{ change: { kind: 'removeEntries', sent: { clientIds } }, entries }],
    local: () => setEntries(id, removal(clientIds)),
    applied: () => void notify({ messageKey: 'toasts:wishlist.cleared' }, 'success'),
  });
}

/**
 * A key that can't be parsed, or has no clientId, is dropped.
 */
const clientIdsOf = (entries: readonly WriteEntry[]): string[] =>
  entries.flatMap(({ key }) => parseItemKey(key)?.clientId ?? []);
