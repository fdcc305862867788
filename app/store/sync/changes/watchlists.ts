import { replaceWatchlistId as toldWatchlistId, syncUserData } from '@app/actions/collectionActions';
import type { WatchVersion } from '@app/lib/userData/fields';
import {
  editWatchlist,
  recordWatchlistRows,
  replaceWatchlistId,
  setEntries,
  type WatchlistChanges,
} from '@app/lib/userData/writes';
import {
  countLivingItems,
  createWatchlistRpc,
  deleteWatchlistRpc,
  insertWatchlistItems,
  removeWatchlistEntries,
  removeWatchlistItems,
  renameWatchlistRow,
  setDefaultWatchlistRpc,
  setWatchlistPrivateRow,
  toUserDataError,
  updateWatchlistItemVersion,
  type ServerWatchlistRow,
  type ServerWatchRow,
  type WatchEntryInput,
} from '@app/services/userData';
import { store } from '../../handle';
import { containerKey, rowItemKey, watchlistEntryKey } from '../keys';
import { aliasOf, isPending, patchConfirmedRowId, renameContainer, resolveContainerId } from '../pending';
import { changeKind } from './kind';

const errorMessage = 'toasts:watchlist.failed';

interface NewWatchlist {
  watchlistId: string;
  /** Makes sending idempotent: by this id the backend recognises a watchlist that it is sent again. */
  clientId: string;
  name: string;
  isDefault: boolean;
  isPublic: boolean;
}

export const createWatchlist = changeKind<NewWatchlist, ServerWatchlistRow>({
  errorMessage,
  send: ({ clientId, name, isDefault, isPublic }) => createWatchlistRpc(name, isDefault, isPublic, clientId),
  creates: ({ watchlistId }) => watchlistId,
  confirmed: (row, { watchlistId }) => takeServerId(watchlistId, row),
  revert: ({ watchlistId }) => [{ kind: 'removeWatchlist', watchlistId }],
});

/** Replaces the temporary id everywhere in one synchronous step, so that no screen sees the new id before the alias. */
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

export const renameWatchlist = changeKind<{ watchlistId: string; name: string }, ServerWatchlistRow>({
  errorMessage,
  send: async ({ watchlistId, name }) => renameWatchlistRow(await resolveContainerId(watchlistId), name),
  confirmed: ({ id, updated_at }) => void editWatchlist(String(id), { updatedAt: Date.parse(updated_at) }),
});

export const setWatchlistPrivate = changeKind<
  { watchlistId: string; isPrivate: boolean },
  ServerWatchlistRow
>({
  errorMessage,
  send: async ({ watchlistId, isPrivate }) =>
    setWatchlistPrivateRow(await resolveContainerId(watchlistId), isPrivate),
  confirmed: (row) => recordSharing(String(row.id), row, { updatedAt: Date.parse(row.updated_at) }),
});

export const setDefaultWatchlist = changeKind<{ watchlistId: string | null }, void>({
  errorMessage,
  send: async ({ watchlistId }) =>
    setDefaultWatchlistRpc(watchlistId === null ? null : await resolveContainerId(watchlistId)),
});

export const deleteWatchlist = changeKind<{ watchlistId: string }, void>({
  errorMessage,
  async send({ watchlistId }) {
    try {
      await deleteWatchlistRpc(await resolveContainerId(watchlistId));
    } catch (error) {
      if (toUserDataError(error).kind !== 'not_found') throw error;
    }
  },
  confirmed: () => void store.dispatch(syncUserData('container')),
  removes: async ({ watchlistId }) => countLivingItems('watchlist', await resolveContainerId(watchlistId)),
});

type Inserted = Awaited<ReturnType<typeof insertWatchlistItems>>;

export const addEntries = changeKind<{ watchlistId: string; entries: readonly WatchEntryInput[] }, Inserted>({
  errorMessage,
  send: async ({ watchlistId, entries }, { userId }) =>
    insertWatchlistItems(userId, await resolveContainerId(watchlistId), entries),
  confirmed: (answer, { watchlistId }) => recordAddedRows(watchlistId, answer),
  only: ({ watchlistId, entries }, clientIds) => ({
    watchlistId,
    entries: entries.filter(({ clientId }) => clientIds.has(clientId)),
  }),
});

/**
 * Another device was already watching some of these versions, and its entries replace ours. A later rollback must not
 * bring ours back.
 */
function recordAddedRows(tempId: string, { rows, conflicted }: Inserted): void {
  const id = aliasOf(tempId);
  for (const clientId of conflicted) patchConfirmedRowId(watchlistEntryKey(id, clientId), null);
  if (conflicted.length > 0)
    setEntries(id, Object.fromEntries(conflicted.map((clientId) => [clientId, null])));
  recordEntries(rows);
  if (conflicted.length > 0) store.dispatch(syncUserData('conflict'));
}

/**
 * Stores the ids and dates that the backend has given these entries, also in the values that a later rollback would
 * restore.
 */
function recordEntries(rows: readonly ServerWatchRow[]): void {
  for (const row of rows)
    patchConfirmedRowId(rowItemKey('watchlist', row), {
      rowId: String(row.id),
      addedAt: Date.parse(row.created_at),
    });
  recordWatchlistRows(rows);
}

export const setEntryVersion = changeKind<{ clientId: string; version: WatchVersion }, ServerWatchRow>({
  errorMessage,
  conflictMessage: 'toasts:watchlist.versionExists',
  send: ({ clientId, version }) => updateWatchlistItemVersion(clientId, version),
  confirmed: (row) => recordEntries([row]),
});

interface RemovedEntries {
  clientIds: readonly string[];
  /** Removes these cards in every version, also those that this device hasn't heard of. */
  everyVersionOf?: { watchlistId: string; itemIds: readonly string[] };
}

export const removeEntries = changeKind<RemovedEntries>({
  errorMessage,
  send: async ({ clientIds, everyVersionOf }) =>
    everyVersionOf
      ? removeWatchlistItems(
          await resolveContainerId(everyVersionOf.watchlistId),
          everyVersionOf.itemIds.map(Number),
        )
      : removeWatchlistEntries(clientIds),
  // Sent late, it must not take what another device has added since.
  only: ({ clientIds }, wanted) => ({ clientIds: clientIds.filter((id) => wanted.has(id)) }),
});
